/*
 * Sorts devices into tiers, by memory on Android, by drawing method and cores on desktops and by
 * model on iOS. Android and iOS share `Place`, which compares a number with three rising
 * thresholds.
 */
#include "device/screen/performance_tier.h"

#include <array>
#include <cctype>

#include "base/value/value.h"

namespace device {
namespace {

using Thresholds = std::array<double, 3>;

// Up to the first one a device is not supported; each further one begins a tier.
int Place(double value, const Thresholds& thresholds) {
  // The first threshold itself is still unsupported, while the others belong to the tier they
  // begin. With 768, 1536 and 2560, 768 is unsupported, 1000 low, 1536 normal and 2560 high.
  if (value <= thresholds[0]) return DEVICE_NONSUPPORT;
  if (value >= thresholds[2]) return DEVICE_HIGH;
  return value >= thresholds[1] ? DEVICE_NOMAL : DEVICE_LOW;
}

struct Family {
  std::string_view name;
  Thresholds models;
};
constexpr Family kFamilies[] = {{"iPhone", {3, 4, 5}}, {"iPod", {4, 5, 6}}, {"iPad", {1, 2, 5}}};

}  // namespace

int TierOfAndroid(double totalMemory) { return Place(totalMemory, {768, 1536, 2560}); }

int TierOfDesktop(bool drawsOnProcessor, unsigned cores) {
  constexpr unsigned kMany = 8;
  return drawsOnProcessor && cores < kMany ? DEVICE_NOMAL : DEVICE_HIGH;
}

int MostPixelsOfPlay(int tier) {
  constexpr int kWidth = 1136, kHeight = 640;
  // Three quarters of each side, worked from left to right in whole numbers: 852 * 480 = 408960
  // instead of 727040.
  return tier == DEVICE_HIGH ? kWidth * kHeight : kWidth * 3 / 4 * kHeight * 3 / 4;
}

int TierOfIos(std::string_view platformName) {
  // The family may stand anywhere in the name, but a digit must follow it directly; otherwise the
  // search goes on. "iPhone4" gives 4, which is normal among 3, 4 and 5.
  for (std::size_t at = 0; at < platformName.size(); ++at) {
    for (const Family& family : kFamilies) {
      if (!platformName.substr(at).starts_with(family.name)) continue;
      const std::string_view number = platformName.substr(at + family.name.size());
      if (number.empty() || !std::isdigit(static_cast<unsigned char>(number[0]))) continue;
      return Place(base::ParseInt(number, 10), family.models);
    }
  }
  return DEVICE_NOMAL;
}

}  // namespace device
