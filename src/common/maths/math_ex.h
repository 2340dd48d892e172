// math_ex.h
// Angles, directions and the digits of numbers that are shown with pictures. Whole numbers come
// from base/numbers/rounding.h, chance from base/numbers/random.h.
#pragma once

#include <numbers>
#include <vector>

#include "common/maths/collision.h"

namespace common {

inline constexpr double RADIAN_TO_ANGLE = 180 / std::numbers::pi;
inline constexpr double ANGLE_TO_RADIAN = std::numbers::pi / 180;

// {x, y, z}, as data writes places and directions; what is missing is 0.
Vector ReadVector(const base::Value& data);
base::Value DataOf(const Vector& vector);

// The direction scaled to a length; no direction stays none.
Vector GetComponent(Vector direction, double length);

// The angle of a vector in radians, from 0 up to 2π; 3π/2 for no direction.
double CalculateAngle(double dx, double dy);

// The angle of a way on the ground, in degrees from 0 up to 360: 0 leads right, 90 towards −z.
double WayAngle(double x, double z);

// The point turned about the origin, in degrees.
Vector Rotation(double x, double y, double angle);

// Pictures of a digit font, most significant first: 0 to 9, and the signs.
enum Glyph { kPoint = 10, kPlus = 11, kMinus = 12, kPercent = 13 };
struct DigitStyle {
  int leastDigits = 0;  // before the point
  int decimals = 2;     // cut, not rounded; a whole number shows none
  bool showPlus = false;
  bool percent = false;  // 0.25 is 0 2 5 %
};
std::vector<int> SplitDigit(double number, DigitStyle style = {});

}  // namespace common
