/*
 * Builds shapes as vertices with normals and texture places, plus 16-bit indices. Plane and Box
 * are put together from single faces; Sphere and Cylinder lay out rows of vertices that JoinRows
 * ties together, and caps are added behind them. Triangles run clockwise seen from the side their
 * normal points to, and new shapes must keep to that.
 */
#include "platform/draw3d/scene/primitives.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::draw3d {
namespace {

constexpr float kCircle = 2 * std::numbers::pi_v<float>;

// A rectangle round `middle`, whose picture has its right along `right` and its top along `up`.
void AddFace(Shape& shape, Vec3 middle, Vec3 right, Vec3 up) {
  const auto first = static_cast<std::uint16_t>(shape.vertices.size());
  // The order of the product matters in this left-handed world: up +y and right +x give -z,
  // towards the viewer.
  const Vec3 normal = glm::normalize(glm::cross(up, right));
  shape.vertices.push_back({middle - right + up, normal, {0, 0}});
  shape.vertices.push_back({middle + right + up, normal, {1, 0}});
  shape.vertices.push_back({middle + right - up, normal, {1, 1}});
  shape.vertices.push_back({middle - right - up, normal, {0, 1}});
  for (const int corner : {0, 1, 2, 0, 2, 3}) {
    shape.indices.push_back(static_cast<std::uint16_t>(first + corner));
  }
}

// Seen from outside, the picture runs from left to right.
Vec3 OnCircle(float share) { return {-std::sin(share * kCircle), 0, std::cos(share * kCircle)}; }

// `side` is 1 for a cap that faces up and -1 for one that faces down.
void AddCap(Shape& shape, float radius, float y, float side, int around) {
  // Corners count from here, so a cap can follow vertices that are already in the shape.
  const auto middle = static_cast<std::uint16_t>(shape.vertices.size());
  const Vec3 normal(0, side, 0);
  shape.vertices.push_back({{0, y, 0}, normal, {0.5f, 0.5f}});
  // The last rim vertex repeats the place of the first, so no index has to wrap round.
  for (int i = 0; i <= around; ++i) {
    const Vec3 way = OnCircle(static_cast<float>(i) / static_cast<float>(around));
    // `side` mirrors x for the lower cap, which lets the same order of corners face down.
    shape.vertices.push_back({{way.x * side * radius, y, way.z * radius},
                              normal,
                              {0.5f + way.x * 0.5f, 0.5f - way.z * 0.5f}});
  }
  for (int i = 1; i <= around; ++i) {
    // 0 is the middle, and rim vertex k has number k + 1. So i = 1 joins the middle with rim
    // vertices 1 and 0.
    for (const int corner : {0, i + 1, i}) {
      shape.indices.push_back(static_cast<std::uint16_t>(middle + corner));
    }
  }
}

}  // namespace

// Indices start at 0, so the grid must be the first thing in the shape. With 2 columns a row has 3
// vertices, and the cell at row 0, column 1 gives the triangles 1, 2, 5 and 1, 5, 4.
void JoinRows(Shape& shape, int columns, int rows) {
  const int width = columns + 1;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const int corner = row * width + column;
      for (const int index :
           {corner, corner + 1, corner + width + 1, corner, corner + width + 1, corner + width}) {
        shape.indices.push_back(static_cast<std::uint16_t>(index));
      }
    }
  }
}

// Standing, it faces -z; lying, it faces +y.
Shape Plane(float width, float height, PlaneStands stands) {
  Shape shape;
  const Vec3 up = stands == PlaneStands::Yes ? Vec3(0, height / 2, 0) : Vec3(0, 0, height / 2);
  AddFace(shape, Vec3(0), {width / 2, 0, 0}, up);
  return shape;
}

Shape Box(float width, float height, float depth) {
  Shape shape;
  const float x = width / 2, y = height / 2, z = depth / 2;
  // Each face has four vertices of its own, 24 in all, because corners shared between faces could
  // not keep flat normals. `right` is picked per face so that the normal points outward.
  AddFace(shape, {0, 0, -z}, {x, 0, 0}, {0, y, 0});
  AddFace(shape, {0, 0, z}, {-x, 0, 0}, {0, y, 0});
  AddFace(shape, {x, 0, 0}, {0, 0, z}, {0, y, 0});
  AddFace(shape, {-x, 0, 0}, {0, 0, -z}, {0, y, 0});
  AddFace(shape, {0, y, 0}, {x, 0, 0}, {0, 0, z});
  AddFace(shape, {0, -y, 0}, {x, 0, 0}, {0, 0, -z});
  return shape;
}

Shape Sphere(float radius, int around, int poleToPole) {
  Shape shape;
  // At most 251 * 251 = 63001 vertices, which 16-bit indices can still count.
  around = std::clamp(around, 3, 250);
  poleToPole = std::clamp(poleToPole, 2, 250);
  for (int row = 0; row <= poleToPole; ++row) {
    const float v = static_cast<float>(row) / static_cast<float>(poleToPole);
    // v runs from the top pole to the bottom one over half a circle. At a pole the width is about
    // 0 and the whole row falls on one point, yet each vertex keeps its own u.
    const float height = std::cos(v * kCircle / 2), width = std::sin(v * kCircle / 2);
    for (int column = 0; column <= around; ++column) {
      const float u = static_cast<float>(column) / static_cast<float>(around);
      const Vec3 normal = OnCircle(u) * width + Vec3(0, height, 0);
      shape.vertices.push_back({normal * radius, normal, {u, v}});
    }
  }
  JoinRows(shape, around, poleToPole);
  return shape;
}

Shape Cylinder(float topRadius, float bottomRadius, float height, int around, bool topCap,
               bool bottomCap) {
  Shape shape;
  around = std::clamp(around, 3, 1000);
  // How far the side's normal tips upward: a cone with radius 0 above, 100 below and height 100
  // gives 1, so 45 degrees. Equal radii give 0.
  const float lean = height == 0 ? 0 : (bottomRadius - topRadius) / height;
  for (const float v : {0.0f, 1.0f}) {
    for (int column = 0; column <= around; ++column) {
      const float u = static_cast<float>(column) / static_cast<float>(around);
      const Vec3 way = OnCircle(u);
      const Vec3 place =
          way * glm::mix(topRadius, bottomRadius, v) + Vec3(0, (0.5f - v) * height, 0);
      shape.vertices.push_back({place, glm::normalize(way + Vec3(0, lean, 0)), {u, v}});
    }
  }
  // Before the caps in the index list; the grid's two rows are vertices 0 to 2 * around + 1.
  JoinRows(shape, around, 1);
  if (topCap) AddCap(shape, topRadius, height / 2, 1, around);
  if (bottomCap) AddCap(shape, bottomRadius, -height / 2, -1, around);
  return shape;
}

}  // namespace platform::draw3d
