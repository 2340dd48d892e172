#include "device/system/device_id.h"

#include <fmt/format.h>

#include "base/codec/codec.h"
#include "base/value/value.h"

namespace device {
namespace {

constexpr const char* kKey = "com.oru.tvqe";
constexpr std::string_view kHidden = "020000000000";  // newer systems give this to everybody
constexpr std::string_view kSpoiled = "7cbb06693";    // so did an old version

}  // namespace

std::string DeviceId::Get(const std::string& hardwareAddress) {
  return hardwareAddress.empty() || hardwareAddress == kHidden ? Kept() : hardwareAddress;
}

std::string DeviceId::Kept() {
  const std::string kept = secrets_.Get(kKey).value_or("");
  if (!kept.empty() && kept.find(kSpoiled) == kept.npos) return kept;
  const std::string made = Make();
  secrets_.Set(kKey, made);
  return made;
}

std::string DeviceId::Make() {
  const double now = static_cast<double>(clock_.epochMs()) + random_.next();
  const std::string digits = base::Md5(base::NumberToText(now));
  std::string id = "ios7:";
  for (std::size_t i = 0, at = 0; i < 10; ++i) {
    at = (at + 3 + static_cast<std::size_t>(random_.below(2))) % digits.size();
    id += digits[at];
  }
  return id + fmt::format("{:x}", 10 + random_.below(90));
}

}  // namespace device
