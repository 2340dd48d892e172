#include "common/maths/math_ex.h"

#include <algorithm>
#include <cmath>

#include "base/numbers/rounding.h"

namespace common {
namespace {

constexpr int kMostDecimals = 9;

// The last digits of a number, at least `count`.
std::vector<int> Digits(std::int64_t number, int count) {
  std::vector<int> digits;
  for (; number > 0 || static_cast<int>(digits.size()) < count; number /= 10) {
    digits.push_back(static_cast<int>(number % 10));
  }
  std::reverse(digits.begin(), digits.end());
  return digits;
}

// 12.1 is a little less than its digits say; without help it would show as 12.09.
std::int64_t Decimals(double fraction, int count) {
  const double scale = std::pow(10, count);
  return base::ToInt64(std::min(fraction * scale + 1e-6, scale - 1));
}

}  // namespace

Vector ReadVector(const base::Value& data) {
  return {data["x"].numberOr(0), data["y"].numberOr(0), data["z"].numberOr(0)};
}

base::Value DataOf(const Vector& vector) {
  return base::Value::Record({{"x", vector.x}, {"y", vector.y}, {"z", vector.z}});
}

Vector GetComponent(Vector direction, double length) {
  const double size = std::sqrt(direction.Dot(direction));
  return size == 0 ? direction : direction * (length / size);
}

double CalculateAngle(double dx, double dy) {
  constexpr double kPi = std::numbers::pi;
  if (dx == 0) return dy > 0 ? kPi / 2 : 3 * kPi / 2;
  const double angle = std::atan(dy / dx) + (dx < 0 ? kPi : 0);
  return angle < 0 ? angle + 2 * kPi : angle;
}

double WayAngle(double x, double z) {
  return std::fmod(std::atan2(-z, x) * 180 / std::numbers::pi + 360, 360);
}

Vector Rotation(double x, double y, double angle) {
  const double cos = std::cos(angle * ANGLE_TO_RADIAN);
  const double sin = std::sin(angle * ANGLE_TO_RADIAN);
  return {x * cos - y * sin, x * sin + y * cos};
}

std::vector<int> SplitDigit(double number, DigitStyle style) {
  const double size = std::abs(number);
  const std::int64_t whole = base::ToInt64(size);
  const double fraction = size - std::trunc(size);

  std::vector<int> glyphs = Digits(whole, std::max(style.leastDigits, 1));
  if (number < 0 || style.showPlus) glyphs.insert(glyphs.begin(), number < 0 ? kMinus : kPlus);

  const int count = style.percent ? 2 : std::clamp(style.decimals, 0, kMostDecimals);
  if (count > 0 && (fraction > 0 || style.percent)) {
    if (!style.percent) glyphs.push_back(kPoint);
    const auto decimals = Digits(Decimals(fraction, count), count);
    glyphs.insert(glyphs.end(), decimals.begin(), decimals.end());
  }
  if (style.percent) glyphs.push_back(kPercent);
  return glyphs;
}

}  // namespace common
