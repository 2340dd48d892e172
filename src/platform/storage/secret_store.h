// secret_store.h
// Small secrets such as saved passwords, one for each key. They lie encrypted in the storage
// folder; their key lies outside it, readable by the user alone. Never log what comes out of here.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/storage/folder.h"

namespace platform::storage {

class SecretStore {
 public:
  // The key file lies in a folder beside the given one, named like it with "-keys" appended.
  explicit SecretStore(Folder folder);

  // False when it could not be kept; an older secret then stays.
  bool Set(std::string_view key, std::string_view secret);
  // Nothing when missing, damaged or made on another device.
  std::optional<std::string> Get(std::string_view key) const;
  // False when something is there and stays.
  bool Remove(std::string_view key);

 private:
  Folder folder_;
  Folder keys_;
};

}  // namespace platform::storage
