// device_id.h
// What the server knows this device by: its hardware address where the system tells it, else a
// random text that is made once and kept among the secrets. It is all that protects a guest, and
// his only key.
#pragma once

#include <string>

#include "platform/storage/secret_store.h"

namespace device {

class DeviceId {
 public:
  explicit DeviceId(platform::storage::SecretStore& secrets) : secrets_(secrets) {}

  // "" while the device has no room to keep a new one: nobody could come back with it.
  std::string Get(const std::string& hardwareAddress);

 private:
  std::string Kept();

  platform::storage::SecretStore& secrets_;
};

}  // namespace device
