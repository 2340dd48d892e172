/*
 * Relates points of the scene to places in a camera's picture. Everything rests on Lens::slopes:
 * multiplied by a depth they give half the width and height seen there, which Project divides by,
 * Unproject multiplies by, and Corners and PlanesOf turn into the bounds of the view.
 */
#include "platform/draw3d/view/camera.h"

#include <cmath>

namespace platform::draw3d {
namespace {

// No depth is nearer to 0 than this, so that nothing divides by zero.
constexpr float kLeastDepth = 0.001f;

// Keeps the sign, so a point just behind the camera stays behind: -0.0002 becomes -0.001.
float SafeDepth(float depth) {
  return std::abs(depth) < kLeastDepth ? std::copysign(kLeastDepth, depth) : depth;
}

}  // namespace

Vec2 Lens::slopes(float aspect) const {
  // The field of view spans both halves, hence / 2: 60 degrees give tan 30 = 0.577 upward.
  const float up = std::tan(glm::radians(fieldOfView) / 2);
  return {up * aspect, up};
}

void Camera::LookAt(Vec3 point, Vec3 up) {
  // Position and rotation are relative to the parent, so the target and `up` must be brought into
  // its space first.
  if (parent()) {
    const Mat4 fromScene = glm::inverse(parent()->SceneTransform());
    point = TransformPoint(fromScene, point);
    up = TransformDirection(fromScene, up);
  }
  const Vec3 way = point - position();
  if (way == Vec3(0)) return;
  const Vec3 ahead = glm::normalize(way);
  Vec3 right = glm::cross(up, ahead);
  constexpr float kAlongUp = 1e-5f;
  // Compared with the length of `up`, which need not be 1. When both directions coincide, the
  // present x axis, less its part along `ahead`, takes over.
  if (glm::length(right) < kAlongUp * glm::length(up)) {
    const Vec3 last = Turn(TurnOf(rotation()), {1, 0, 0});
    right = last - ahead * glm::dot(last, ahead);
  }
  right = glm::normalize(right);
  SetRotation(DegreesOf(glm::quat_cast(glm::mat3(right, glm::cross(ahead, right), ahead))));
}

Projected Camera::Project(Vec3 point) const {
  const Vec3 seen = TransformPoint(glm::inverse(SceneTransform()), point);
  const float depth = SafeDepth(seen.z);
  // At depth 100 and 60 degrees the upper edge lies 57.7 up, so a point there gets y = -1.
  const Vec2 edge = lens.slopes(aspect) * depth;
  return {seen.x / edge.x, -seen.y / edge.y, depth};
}

Vec3 Camera::Unproject(Projected place) const {
  const float depth = SafeDepth(place.depth);
  const Vec2 edge = lens.slopes(aspect) * depth;
  return TransformPoint(SceneTransform(), {place.x * edge.x, -place.y * edge.y, depth});
}

std::array<Vec3, 8> Camera::Corners() const {
  std::array<Vec3, 8> corners;
  const Vec2 slopes = lens.slopes(aspect);
  for (int i = 0; i < 8; ++i) {
    const float depth = i < 4 ? lens.near : lens.far;
    const float x = i % 4 < 2 ? -1 : 1;
    const float y = i % 4 == 1 || i % 4 == 2 ? 1 : -1;
    corners[i] = Vec3(x * slopes.x, y * slopes.y, 1) * depth;
  }
  return corners;
}

Planes PlanesOf(const Mat4& camera, const Lens& lens, float aspect) {
  const Vec2 slopes = lens.slopes(aspect);
  // Normals inward in camera space, and how far along them the plane lies.
  const Planes own = {Vec4(0, 0, 1, lens.near), Vec4(0, 0, -1, -lens.far),
                      Vec4(1, 0, slopes.x, 0),  Vec4(-1, 0, slopes.x, 0),
                      Vec4(0, 1, slopes.y, 0),  Vec4(0, -1, slopes.y, 0)};
  Planes planes;
  for (std::size_t i = 0; i < own.size(); ++i) {
    // Only the near and far planes have a distance of their own, and their normals have length 1
    // already, so normalizing the others leaves own[i].w valid.
    const Vec3 normal = glm::normalize(TransformDirection(camera, Vec3(own[i])));
    planes[i] = Vec4(normal, own[i].w + glm::dot(normal, Vec3(camera[3])));
  }
  return planes;
}

bool Reaches(const Planes& planes, const Bounds& box) {
  if (box.empty()) return false;
  const Vec3 middle = box.center(), half = box.size() / 2.0f;
  for (const Vec4& plane : planes) {
    const Vec3 normal(plane);
    // The second term is how far the box reaches along the normal. For a plane at 20, a middle at
    // 15 with reach 3 gives 18, outside; reach 6 gives 21. A box beside a corner of the view may
    // still pass.
    if (glm::dot(normal, middle) + glm::dot(glm::abs(normal), half) < plane.w) return false;
  }
  return true;
}

Lens Camera::ShownLens(float blend) const {
  // lastLens_ holds default values until Remember first runs, so blending from it could show a
  // zoom that never took place.
  if (fresh()) return lens;
  return {glm::mix(lastLens_.fieldOfView, lens.fieldOfView, blend),
          glm::mix(lastLens_.near, lens.near, blend), glm::mix(lastLens_.far, lens.far, blend)};
}

Ref<Node> Camera::CloneSelf() const {
  auto copy = base::MakeRef<Camera>();
  CopyTo(*copy);
  copy->lens = lens;
  copy->aspect = aspect;
  return copy;
}

}  // namespace platform::draw3d
