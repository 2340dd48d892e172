// host.h
// Files inside the call, as the world's readers ask for them. The same files as those of
// `platform::storage::Files`, which new code takes itself.
#pragma once

#include <string>
#include <string_view>

#include "base/value/value.h"
#include "platform/storage/files.h"

namespace net {

class Host {
 public:
  explicit Host(platform::storage::Files& files) : files_(files) {}

  // As text ("t") or bytes ("b"); none when missing. A relative path lies in the folder `root`,
  // which is an address, else in the storage folder.
  base::Value GetFileContent(const std::string& path, std::string_view format = "t",
                             const std::string& root = "") const {
    const bool relative = path.find(':') == std::string::npos;
    const std::string place = root.empty() ? files_.storage().Url(path) : root + "/" + path;
    const auto bytes = path.empty() ? nullptr : files_.Read(relative ? place : path);
    if (!bytes) return {};
    if (format == "t") return bytes->view();
    return format == "b" ? base::Value(bytes) : base::Value();
  }

  // Writes a text or bytes into the storage folder; anything else leaves the file empty. The file's
  // address, or none when it could not be written.
  base::Value SetFileContent(const std::string& path, const base::Value& content = {}) {
    const auto bytes = content.bytes();
    if (!files_.storage().Write(path, bytes ? bytes->view() : content.text())) return {};
    return files_.storage().Url(path);
  }

  // Folders too. 1 when done or nothing was there, else 0.
  int DeleteFile(const std::string& path) { return files_.storage().Remove(path); }
  bool IsFileExists(const std::string& path) const { return files_.Exists(path); }
  std::string ResetLocalURL(const std::string& path) const { return files_.Address(path); }

 private:
  platform::storage::Files& files_;
};

}  // namespace net
