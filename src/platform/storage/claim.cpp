#include "platform/storage/claim.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace platform::storage {

Claim::Claim(const std::string& place) {
  std::error_code ignored;
  std::filesystem::create_directories(place, ignored);
  folder_ = open(place.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder_ >= 0) granted_ = flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

Claim::~Claim() {
  if (folder_ >= 0) close(folder_);
}

}  // namespace platform::storage
