// open_file.h
// A file of the device while it is open. For this folder's own use.
#pragma once

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace platform::storage {

class OpenFile {
 public:
  OpenFile(const std::string& place, int flags)
      : handle_(open(place.c_str(), flags | O_CLOEXEC, S_IRUSR | S_IWUSR)) {}
  ~OpenFile() {
    if (handle_ >= 0) close(handle_);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  explicit operator bool() const { return handle_ >= 0; }

  // Bytes of a plain file; nothing for anything else.
  std::optional<std::uint64_t> size() const {
    struct stat facts {};
    if (fstat(handle_, &facts) != 0 || !S_ISREG(facts.st_mode)) return {};
    return facts.st_size;
  }

  bool ReadAll(std::span<std::uint8_t> into) {
    while (!into.empty()) {
      const ssize_t count = read(handle_, into.data(), into.size());
      if (count < 0 && errno == EINTR) continue;
      if (count <= 0) return false;
      into = into.subspan(count);
    }
    return true;
  }

  bool WriteAll(std::span<const std::uint8_t> bytes) {
    while (!bytes.empty()) {
      const ssize_t count = write(handle_, bytes.data(), bytes.size());
      if (count < 0 && errno == EINTR) continue;
      if (count <= 0) return false;
      bytes = bytes.subspan(count);
    }
    return true;
  }

  // Lets the disk begin already while other files are written.
  void BeginSync() {
#ifdef SYNC_FILE_RANGE_WRITE
    sync_file_range(handle_, 0, 0, SYNC_FILE_RANGE_WRITE);
#endif
  }
  // Returns when the disk has it.
  bool Sync() { return fsync(handle_) == 0; }

 private:
  int handle_;
};

}  // namespace platform::storage
