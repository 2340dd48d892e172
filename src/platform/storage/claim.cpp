#include "platform/storage/claim.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace platform::storage {

Claim::Claim(const std::string& place) {
  std::error_code ignored;
  std::filesystem::create_directories(place, ignored);
  file_ = open((place + "/.claim").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (file_ >= 0) granted_ = flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

Claim::~Claim() {
  if (file_ >= 0) close(file_);
}

}  // namespace platform::storage
