#include "world/fight/hit_boxes.h"

#include <cmath>
#include <numbers>

#include "world/objects/scene_object.h"

namespace world {

namespace {

struct Angle {
  explicit Angle(double degrees)
      : cos(std::cos(degrees * std::numbers::pi / 180)),
        sin(std::sin(degrees * std::numbers::pi / 180)) {}
  double cos, sin;
};

}  // namespace

BodyTurn TurnOf(const SceneObject& object) {
  return {object.pointer->rotationX, object.actionAngle(), object.pointer->rotationZ};
}

common::Box GetArea(const Area& area, double scale, const BodyTurn& turn) {
  common::Box box = common::BoundZoom3D(area.box, scale);
  const auto each = [&](auto change) {
    change(box.center);
    for (Vector& axis : box.axes) change(axis);
    box.turned = true;
  };
  if (turn.y != 0) {
    const Angle a(turn.y);
    each([&](Vector& v) { v = {v.x * a.cos + v.z * a.sin, v.y, -v.x * a.sin + v.z * a.cos}; });
  }
  if (turn.x != 0) {
    const Angle a(turn.x);
    each([&](Vector& v) { v = {v.x, v.y * a.cos - v.z * a.sin, v.y * a.sin + v.z * a.cos}; });
  }
  if (turn.z != 0) {
    const Angle a(turn.z);
    each([&](Vector& v) { v = {v.x * a.cos - v.y * a.sin, v.x * a.sin + v.y * a.cos, v.z}; });
  }
  return box;
}

}  // namespace world
