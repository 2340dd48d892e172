/*
 * The 32-bit functions first choose a direction of rounding and then pass the result to ToInt32,
 * where NaN and infinities become 0 and larger values wrap.
 */
#include "base/numbers/rounding.h"

#include <cmath>
#include <limits>

namespace base {
namespace {

double HalvesUpward(double x) {
  const double below = std::floor(x);
  // Comparing the fraction avoids adding 0.5 to x, a sum that can itself round up for a number
  // just below one half.
  return x - below >= 0.5 ? below + 1 : below;
}

}  // namespace

std::int32_t ToInt32(double x) {
  if (std::abs(x) <= std::numeric_limits<std::int32_t>::max()) return static_cast<std::int32_t>(x);
  if (!std::isfinite(x)) return 0;
  constexpr double kTurn = 4294967296.0;
  // The remainder keeps the low 32 bits: 4294967301 leaves 5. The step through int64 is needed
  // because casting a negative double straight to unsigned is undefined.
  const double rest = std::fmod(std::trunc(x), kTurn);
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(static_cast<std::int64_t>(rest)));
}

std::int64_t ToInt64(double x) {
  constexpr double kEnd = 9223372036854775808.0;
  if (std::isnan(x)) return 0;
  if (x >= kEnd) return std::numeric_limits<std::int64_t>::max();
  if (x < -kEnd) return std::numeric_limits<std::int64_t>::min();
  return static_cast<std::int64_t>(x);
}

std::int32_t Cut(double x) { return ToInt32(x); }
std::int32_t FloorInt(double x) { return ToInt32(std::floor(x)); }
std::int32_t CeilInt(double x) { return ToInt32(std::ceil(x)); }
std::int32_t RoundInt(double x) { return ToInt32(HalvesUpward(x)); }
std::int32_t Half(double x) { return ToInt32(x) >> 1; }

double RoundTo(double x, int decimals) {
  const double power = std::pow(10, decimals);
  return HalvesUpward(x * power) / power;
}

}  // namespace base
