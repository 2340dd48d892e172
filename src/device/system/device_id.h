// device_id.h
// What the server knows this device by: its hardware address where the system tells it, else a
// random text that is made once and kept among the secrets.
#pragma once

#include <string>

#include "base/numbers/random.h"
#include "base/time/clock.h"
#include "platform/storage/secret_store.h"

namespace device {

class DeviceId {
 public:
  DeviceId(platform::storage::SecretStore& secrets, const base::Clock& clock, base::Random& random)
      : secrets_(secrets), clock_(clock), random_(random) {}

  std::string Get(const std::string& hardwareAddress);

 private:
  std::string Kept();
  std::string Make();

  platform::storage::SecretStore& secrets_;
  const base::Clock& clock_;
  base::Random& random_;
};

}  // namespace device
