/*
 * Turns ground vectors into degrees and back into turned vectors, and brings angles into one range
 * so that they can be compared.
 */
#include "ai/angles.h"

#include <numbers>

namespace ai {
namespace {

constexpr double kDegrees = 180 / std::numbers::pi;

}  // namespace

double getResizeAngle(double angle) {
  if (angle < 0) angle += 360 * std::ceil(-angle / 360);
  // 725 loses two turns and gives 5; 720 loses only one and stays 360.
  if (angle > 360) angle -= 360 * std::ceil((angle - 360) / 360);
  return angle;
}

double getDirect(double x, double z) {
  if (x == 0) return z < 0 ? 90 : 270;
  const double angle = std::atan(-z / x) * kDegrees;
  // The arctangent covers only the half with positive x; the other half lies 180 further.
  return getResizeAngle(x < 0 ? angle + 180 : angle);
}

Point rotateVector3D(const Point& vector, double degrees) {
  const double whole = std::floor(degrees - 360 * std::floor(degrees / 360));
  const double cosine = std::cos(whole / kDegrees), sine = std::sin(whole / kDegrees);
  return {vector.x * cosine + vector.z * sine, vector.y, vector.z * cosine - vector.x * sine};
}

double AngleBetween(double a, double b) {
  // 350 and 10 differ by 340, which is 20 the short way round.
  const double difference = std::fmod(std::abs(a - b), 360);
  return difference > 180 ? 360 - difference : difference;
}

}  // namespace ai
