// zip.h
// Zip archives in memory: resource directories and particle packages.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/text/bytes.h"

namespace base {

// Entry names are keys, never paths.
class Zip : public Counted {
 public:
  // Null when the bytes are no archive. At most 256 MiB are unpacked from one.
  static Ref<Zip> Open(const Ref<Bytes>& bytes);
  ~Zip() override;

  // In archive order, folder entries included.
  const std::vector<std::string>& names() const { return names_; }
  // A copy of its own each time; null for a missing, damaged or encrypted entry.
  Ref<Bytes> Read(std::size_t index) const;
  Ref<Bytes> Read(std::string_view name) const;

 private:
  struct Archive;
  explicit Zip(std::unique_ptr<Archive> archive);

  std::unique_ptr<Archive> archive_;
  std::vector<std::string> names_;
};

inline bool IsZip(std::span<const std::uint8_t> bytes) {
  return bytes.size() >= 2 && bytes[0] == 'P' && bytes[1] == 'K';
}

struct ZipEntry {
  std::string name;
  Ref<Bytes> bytes;
};
// Null when it cannot be written; there is no archive without entries.
Ref<Bytes> WriteZip(std::span<const ZipEntry> entries);

}  // namespace base
