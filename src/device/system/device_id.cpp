#include "device/system/device_id.h"

#include <fmt/format.h>

#include "net/files/server_home.h"
#include "platform/storage/password.h"

namespace device {
namespace {

constexpr std::string_view kHidden = "020000000000";  // newer systems give this to everybody
constexpr std::string_view kSpoiled = "7cbb06693";    // so did an old version

// "ios7:", ten digits and a number from 10 to 99, all of them hexadecimal.
std::string Make() {
  const std::string digits = platform::storage::RandomToken(18);
  const std::uint64_t chance = std::stoull(digits.substr(10), nullptr, 16);
  return fmt::format("ios7:{}{:x}", digits.substr(0, 10), 10 + chance % 90);
}

}  // namespace

std::string DeviceId::Get(const std::string& hardwareAddress) {
  return hardwareAddress.empty() || hardwareAddress == kHidden ? Kept() : hardwareAddress;
}

std::string DeviceId::Kept() {
  const std::string kept = secrets_.Get(net::kGuestKey).value_or("");
  if (!kept.empty() && kept.find(kSpoiled) == kept.npos) return kept;
  const std::string made = Make();
  return secrets_.Set(net::kGuestKey, made) ? made : "";
}

}  // namespace device
