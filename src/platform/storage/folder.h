// folder.h
// A folder of the device that the program may use. Everything in it is named by a relative path
// ("res/cfg/language.cfg") or by its file address; a path that leads out of the folder, also
// through a link, counts as missing. Safe on all threads.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/text/bytes.h"

namespace platform::storage {

class Folder {
 public:
  static constexpr std::uint64_t kLargestRead = 512 << 20;  // bytes

  // The device's own absolute path. The folder is made by the first write into it.
  explicit Folder(std::string place);

  const std::string& place() const { return place_; }
  // "file:///…", whether something is there or not; "" for a path that leads out.
  std::string Url(std::string_view path) const;

  // The same for what is there; else "".
  std::string Find(std::string_view path) const;
  bool Exists(std::string_view path) const { return !Find(path).empty(); }
  // Bytes of a file, or of all files below a folder; 0 when missing.
  std::uint64_t Size(std::string_view path) const;
  // Sorted names; those of folders end with "/".
  std::vector<std::string> List(std::string_view path = "") const;
  // Null when the file is missing, unreadable or larger than kLargestRead.
  base::Ref<base::Bytes> Read(std::string_view path) const;

  // Makes missing folders. A file is replaced only when the new one is whole and safe on the disk:
  // after a full disk, a crash or a lost battery it holds either the old bytes or the new ones.
  bool Write(std::string_view path, std::span<const std::uint8_t> bytes);
  bool Write(std::string_view path, std::string_view text);
  // False when it is another user's, or nobody may write there, however much room there is.
  bool mayWrite() const;
  // A folder goes with its content. True also when nothing was there.
  bool Remove(std::string_view path);
  // Makes the folder itself. What a killed program had decided is done, what it left unfinished
  // goes. False when nothing can be written here.
  bool Prepare();

 private:
  friend class NewFiles;
  // The device's path, or "" when it leads out.
  std::string Resolve(std::string_view path) const;

  std::string place_;
};

// The device's own absolute paths, for the few who have checked what they open.
// "file:///…" with escapes, and back; "" for anything else.
std::string FileUrl(std::string_view place);
std::string PlaceOfUrl(std::string_view url);
// As `Read` and `Size` above.
base::Ref<base::Bytes> ReadPlace(const std::string& place);
std::uint64_t SizeOfPlace(const std::string& place);

}  // namespace platform::storage
