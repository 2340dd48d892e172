#include "common/maths/collision.h"

#include <cmath>

#include "common/maths/math_ex.h"

namespace common {
namespace {

// Its full width along a direction.
double Extent(const Box& box, Vector along) {
  return std::abs(box.size.x * box.axes[0].Dot(along)) +
         std::abs(box.size.y * box.axes[1].Dot(along)) +
         std::abs(box.size.z * box.axes[2].Dot(along));
}

}  // namespace

Box ReadBox(const base::Value& area) {
  Box box;
  box.center = ReadVector(area);
  box.size = {area["width"].numberOr(0), area["height"].numberOr(0), area["depth"].numberOr(0)};
  box.turned = area["axis1"].toBool();
  if (box.turned) {
    box.axes = {ReadVector(area["axis1"]), ReadVector(area["axis2"]), ReadVector(area["axis3"])};
  } else {
    box.center = box.center + box.size * 0.5;
  }
  return box;
}

Sphere ReadSphere(const base::Value& area) {
  return {ReadVector(area), area["radius"].numberOr(0)};
}

Box BoundZoom3D(Box box, double zoom) {
  box.center = box.center * zoom;
  box.size = box.size * zoom;
  return box;
}

Sphere SphereZoom3D(Sphere sphere, double zoom) {
  sphere.radius *= zoom;
  return sphere;
}

bool AABB3D(const Box& a, const Box& b, Vector placeA, Vector placeB) {
  const Vector between = (a.center + placeA) - (b.center + placeB);
  const Vector sizes = a.size + b.size;
  return 2 * std::abs(between.x) <= sizes.x && 2 * std::abs(between.y) <= sizes.y &&
         2 * std::abs(between.z) <= sizes.z;
}

bool OBB3D(const Box& a, const Box& b, Vector placeA, Vector placeB) {
  if (!a.turned && !b.turned) return AABB3D(a, b, placeA, placeB);
  const Vector between = (a.center + placeA) - (b.center + placeB);
  const auto apart = [&](Vector along) {
    return Extent(a, along) + Extent(b, along) < 2 * std::abs(between.Dot(along));
  };
  for (const Box* box : {&a, &b}) {
    for (const Vector& axis : box->axes) {
      if (apart(axis)) return false;
    }
  }
  for (const Vector& first : a.axes) {
    for (const Vector& second : b.axes) {
      const Vector across = first.Cross(second);
      if (across == Vector()) continue;  // parallel
      if (apart(across * (1 / std::sqrt(across.Dot(across))))) return false;
    }
  }
  return true;
}

bool SphereIntersect(const Sphere& a, const Sphere& b, Vector placeA, Vector placeB) {
  const Vector between = (a.center + placeA) - (b.center + placeB);
  const double reach = a.radius + b.radius;
  return between.Dot(between) <= reach * reach;
}

bool HitPoint2D(double x, double y, double w, double h, double rotation, double px, double py) {
  if (rotation == 0 || std::isnan(rotation)) return px >= x && py >= y && px < x + w && py < y + h;
  const double turn = rotation * ANGLE_TO_RADIAN;
  const Vector right = {std::cos(turn), std::sin(turn)};
  const Vector down = {-right.y, right.x};
  const Box rectangle = {.center = Vector{x, y} + right * (w / 2) + down * (h / 2),
                         .size = {w, h},
                         .axes = {right, down, Vector{0, 0, 1}},
                         .turned = true};
  const Box point = {.center = {px + 0.5, py + 0.5}, .size = {1, 1}};
  return OBB3D(rectangle, point);
}

}  // namespace common
