// primitives.h
// Simple shapes, all centred on the origin.
//
//   auto shadow = MakeRef<Geometry>(Plane(80, 60));
#pragma once

#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

// On the ground, facing up: w along x, h along z, the top of the picture at +z. Standing it faces
// the viewer (-z), with the top of the picture at +y.
enum class PlaneStands : bool { No, Yes };
Shape Plane(float width, float height, PlaneStands stands = PlaneStands::No);
Shape Box(float width, float height, float depth);
// Axis y.
Shape Sphere(float radius, int around = 16, int poleToPole = 12);
Shape Cylinder(float topRadius, float bottomRadius, float height, int around = 16,
               bool topCap = true, bool bottomCap = true);

// The twelve edges of a box, as thin beams.
Shape Wire(const Bounds& box);

// Joins a net of vertices by triangles: rows from the top down, `columns` + 1 vertices in each from
// left to right, as seen from the front.
void JoinRows(Shape& net, int columns, int rows);

}  // namespace platform::draw3d
