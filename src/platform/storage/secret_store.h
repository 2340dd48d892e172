// secret_store.h
// Small secrets such as saved passwords, one for each key. They lie encrypted in the storage
// folder; their key lies outside it, readable by the user alone. Never log what comes out of here.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/storage/kept_files.h"

namespace platform::storage {

class SecretStore {
 public:
  // The key file lies in a folder beside the given one, named like it with "-keys" appended.
  explicit SecretStore(const Folder& folder);

  // False when it could not be kept; an older secret then stays.
  bool Set(std::string_view key, std::string_view secret);
  // Nothing when missing, damaged or made on another device.
  std::optional<std::string> Get(std::string_view key);
  // False when something is there and stays.
  bool Remove(std::string_view key);

 private:
  KeptFiles secrets_, keys_;
};

}  // namespace platform::storage
