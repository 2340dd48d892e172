// collision.h
// Overlap of boxes and spheres; touching counts as overlap. Rectangles need no functions of their
// own: they are boxes without depth.
#pragma once

#include <array>

#include "base/value/value.h"

namespace common {

struct Vector {
  double x = 0, y = 0, z = 0;

  Vector operator+(Vector other) const { return {x + other.x, y + other.y, z + other.z}; }
  Vector operator-(Vector other) const { return {x - other.x, y - other.y, z - other.z}; }
  Vector operator*(double factor) const { return {x * factor, y * factor, z * factor}; }
  double Dot(Vector other) const { return x * other.x + y * other.y + z * other.z; }
  Vector Cross(Vector o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
  bool operator==(const Vector&) const = default;
};

struct Box {
  Vector center;
  Vector size;  // full lengths along the three axes
  std::array<Vector, 3> axes = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  bool turned = false;  // the axes are not those of the world
};

struct Sphere {
  Vector center;
  double radius = 0;
};

// Areas as data writes them: {x, y, z, width, height, depth} from the lowest corner or, with
// `axis1` to `axis3`, from the centre; and {x, y, z, radius}.
Box ReadBox(const base::Value& area);
Sphere ReadSphere(const base::Value& area);

// The areas of an object that is shown larger or smaller. A sphere keeps its centre.
Box BoundZoom3D(Box box, double zoom);
Sphere SphereZoom3D(Sphere sphere, double zoom);

// Each area is moved by the place of the object that owns it.
bool AABB3D(const Box& a, const Box& b, Vector placeA = {}, Vector placeB = {});  // axes unread
bool OBB3D(const Box& a, const Box& b, Vector placeA = {}, Vector placeB = {});
bool SphereIntersect(const Sphere& a, const Sphere& b, Vector placeA = {}, Vector placeB = {});

// Whether a point lies in a rectangle that is turned about its corner (x, y), in degrees. In a
// turned one the point counts as a square of 1 x 1 to its right and below it.
bool HitPoint2D(double x, double y, double w, double h, double rotation, double px, double py);

}  // namespace common
