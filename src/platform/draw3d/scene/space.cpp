/*
 * Turns placements into matrices and back, and carries points, directions and boxes through them.
 * Matrices act on column vectors, so the one on the left acts last; the Append functions rely on
 * this. TransformOf is the one place where scale, turn, pivot and position are put together, and
 * SetTransform takes such a matrix apart again.
 */
#include "platform/draw3d/scene/space.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

namespace platform::draw3d {
namespace {

// Of a matrix that only turns.
Vec3 DegreesOfAxes(const glm::mat3& axes) {
  // Rounding can push the value just past 1, where asin has no answer.
  const float sinY = std::clamp(-axes[0][2], -1.0f, 1.0f);
  // Turned by 90 about y, x and z turn about the same axis: all of it goes to x.
  constexpr float kUpright = 0.999999f;
  const bool upright = std::abs(sinY) > kUpright;
  const float x =
      upright ? std::atan2(-axes[2][1], axes[1][1]) : std::atan2(axes[1][2], axes[2][2]);
  const float z = upright ? 0 : std::atan2(axes[0][1], axes[0][0]);
  const Vec3 turn = glm::degrees(Vec3(x, std::asin(sinY), z));
  // The same turn the other way round about all three axes. The shorter one says what is meant: a
  // camera that looks back has turned about y and not rolled.
  const auto back = [](float degrees) { return std::copysign(180.0f, degrees); };
  // For (180, 10, 180) this is (0, 170, 0). The sums are 370 and 170, so the second is returned.
  const Vec3 other(turn.x - back(turn.x), back(turn.y) - turn.y, turn.z - back(turn.z));
  const auto size = [](Vec3 degrees) { return glm::dot(glm::abs(degrees), Vec3(1)); };
  return size(turn) <= size(other) ? turn : other;
}

}  // namespace

void Placement::SetPosition(Vec3 position) {
  x = position.x;
  y = position.y;
  z = position.z;
}

void Placement::SetRotation(Vec3 degrees) {
  rotationX = degrees.x;
  rotationY = degrees.y;
  rotationZ = degrees.z;
}

void Placement::SetScale(Vec3 scale) {
  scaleX = scale.x;
  scaleY = scale.y;
  scaleZ = scale.z;
}

Mat4 Placement::transform() const {
  return TransformOf(position(), TurnOf(rotation()), scale(), pivot);
}

void Placement::SetTransform(const Mat4& transform) {
  const glm::mat3 axes(transform);
  Vec3 size(glm::length(axes[0]), glm::length(axes[1]), glm::length(axes[2]));
  // A negative determinant means a mirrored space, which no turn can express. The mirroring goes
  // to x, whichever axis it came from; dividing by the negative size below leaves a pure turn.
  if (glm::determinant(axes) < 0) size.x = -size.x;
  glm::mat3 turn(1);
  for (int i = 0; i < 3; ++i) {
    // An axis scaled to 0 has lost its direction and keeps the default one instead of dividing by
    // 0.
    if (size[i] != 0) turn[i] = axes[i] / size[i];
  }
  SetPosition(Vec3(transform[3]));
  SetRotation(DegreesOfAxes(turn));
  SetScale(size);
  // The matrix's translation already contains the pivot's share; keeping the pivot would count it
  // twice.
  pivot = Vec3(0);
}

Mat4 TransformOf(Vec3 position, const Quat& turn, Vec3 scale, Vec3 pivot) {
  glm::mat3 axes = glm::mat3_cast(turn);
  for (int i = 0; i < 3; ++i) axes[i] *= scale[i];
  Mat4 matrix(axes);
  // Makes the pivot stay put: with scale 2 and pivot x = 10 the translation is 10 - 20 = -10, and
  // the point 10 goes to 20 - 10 = 10.
  matrix[3] = Vec4(position + pivot - axes * pivot, 1);
  return matrix;
}

Mat4 AppendRotation(const Mat4& matrix, float degrees, Vec3 axis, Vec3 pivot) {
  // An axis of length 0 cannot be normalized.
  if (axis == Vec3(0)) return matrix;
  const Quat turn = glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
  return TransformOf(Vec3(0), turn, Vec3(1), pivot) * matrix;
}

Mat4 AppendScale(const Mat4& matrix, Vec3 scale) { return glm::scale(Mat4(1), scale) * matrix; }

Mat4 AppendTranslation(const Mat4& matrix, Vec3 way) {
  return glm::translate(Mat4(1), way) * matrix;
}

Vec3 TransformPoint(const Mat4& matrix, Vec3 point) { return Vec3(matrix * Vec4(point, 1)); }

Vec3 TransformDirection(const Mat4& matrix, Vec3 direction) {
  return Vec3(matrix * Vec4(direction, 0));
}

Vec3 Turn(const Quat& unit, Vec3 vector) { return unit * vector; }

Quat TurnOf(Vec3 degrees) { return Quat(glm::radians(degrees)); }

Vec3 DegreesOf(const Quat& turn) { return DegreesOfAxes(glm::mat3_cast(turn)); }

void Bounds::Add(Vec3 point) {
  min = glm::min(min, point);
  max = glm::max(max, point);
}

Bounds Bounds::Transformed(const Mat4& matrix) const {
  // An empty box has a negative size, which would spoil the reach below.
  if (empty()) return {};
  const Vec3 half = size() * 0.5f;
  const Vec3 middle = TransformPoint(matrix, center());
  // Absolute values add up the farthest any corner gets along each scene axis. A box with halves
  // 1, 1, 0 turned by 45 degrees about z reaches about 1.41 in x and y.
  const Vec3 reach = glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y +
                     glm::abs(Vec3(matrix[2])) * half.z;
  return {middle - reach, middle + reach};
}

}  // namespace platform::draw3d
