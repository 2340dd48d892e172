// pack_file.h
// What lies in a resource pack. A pack begins with its own length in 4 bytes, big-endian; then
// comes one object: the list of its files. They go below "res/" and nowhere else: the player's own
// records lie beside it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/text/bytes.h"
#include "platform/storage/folder.h"

namespace net {

struct PackFile {
  std::string path;              // in the storage folder
  base::Ref<base::Bytes> bytes;  // compressed by `zip`, when that is not empty
  std::string zip;
  std::optional<std::int64_t> size;  // what it must have; nothing: any; all these unpack to 64 MB
};

// Whether a pack that is saved there is one file, with its length in front, and no list of files.
bool IsOneFile(const std::string& savePath);

// The files in a pack; nothing when it has not come whole or is not what its path says.
std::optional<std::vector<PackFile>> ReadPack(const base::Bytes& pack,
                                              const std::string& savePath = "");

// Unpacks and writes the files in their order, up to the first that is not what it must be; those
// before it stay. "" when all are written, else what went wrong.
std::string WritePack(platform::storage::Folder& storage, std::vector<PackFile> files);

}  // namespace net
