// space.h
// Points, turns and matrices of the 3D world. It is left-handed: +x right, +y up, +z away from the
// viewer. Angles are degrees. Turning by a about y takes (x, y, z) to
// (x cos a + z sin a, y, -x sin a + z cos a), so the ground angle 90 points to -z.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace platform::draw3d {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;  // column by column

// Where something stands in the space around it: first scaled, then turned about x, y and z in this
// order, then moved. `pivot` is the point that scale and turns leave in place.
struct Placement {
  float x = 0, y = 0, z = 0;
  float rotationX = 0, rotationY = 0, rotationZ = 0;
  float scaleX = 1, scaleY = 1, scaleZ = 1;
  Vec3 pivot{0};

  Vec3 position() const { return {x, y, z}; }
  void SetPosition(Vec3 position);
  Vec3 rotation() const { return {rotationX, rotationY, rotationZ}; }
  void SetRotation(Vec3 degrees);
  Vec3 scale() const { return {scaleX, scaleY, scaleZ}; }
  void SetScale(Vec3 scale);
  void SetScale(float all) { SetScale(Vec3(all)); }

  Mat4 transform() const;
  // Reads position, rotation and scale out of a matrix; the pivot becomes 0.
  void SetTransform(const Mat4& transform);

  bool operator==(const Placement&) const = default;
};

// Scaled and turned about the pivot, then moved.
Mat4 TransformOf(Vec3 position, const Quat& turn, Vec3 scale = Vec3(1), Vec3 pivot = Vec3(0));

// The matrix, and then one more step.
Mat4 AppendRotation(const Mat4& matrix, float degrees, Vec3 axis, Vec3 pivot = Vec3(0));
Mat4 AppendScale(const Mat4& matrix, Vec3 scale);
Mat4 AppendTranslation(const Mat4& matrix, Vec3 way);

Vec3 TransformPoint(const Mat4& matrix, Vec3 point);
Vec3 TransformDirection(const Mat4& matrix, Vec3 direction);  // without the translation
Vec3 Turn(const Quat& unit, Vec3 vector);

// Turns about x, y and z in this order.
Quat TurnOf(Vec3 degrees);
Vec3 DegreesOf(const Quat& turn);

// An upright box, for example round all vertices of a mesh. Empty until something is added.
struct Bounds {
  Vec3 min{1e30f}, max{-1e30f};

  bool empty() const { return min.x > max.x; }
  Vec3 center() const { return (min + max) * 0.5f; }
  Vec3 size() const { return max - min; }
  void Add(Vec3 point);
  // The upright box round this one after a transform.
  Bounds Transformed(const Mat4& matrix) const;
  bool operator==(const Bounds&) const = default;
};

struct BoundingSphere {
  Vec3 center{0};
  float radius = 0;
};

}  // namespace platform::draw3d
