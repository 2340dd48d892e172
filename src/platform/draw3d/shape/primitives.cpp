/*
 * Builds the vertices and triangles of simple shapes. Boxes and wires are put together from flat
 * faces, while round walls are laid as a net of rows that JoinRows then connects. AddFace and
 * AddCap number their triangles from the vertices already there, but JoinRows counts from vertex
 * 0, so a net has to come first in its shape. Vertices are repeated at hard edges and seams, since
 * each holds one normal and one uv.
 */
#include "platform/draw3d/shape/primitives.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::draw3d {
namespace {

constexpr float kCircle = 2 * std::numbers::pi_v<float>;

// A rectangle round `middle`, whose picture has its right along `right` and its top along `up`.
void AddFace(Shape& shape, Vec3 middle, Vec3 right, Vec3 up) {
  const auto first = static_cast<std::uint16_t>(shape.vertices.size());
  // `right` and `up` reach from the middle to the edges, so they are half the size. With `right`
  // at +x and `up` at +z the normal is +y.
  const Vec3 normal = glm::normalize(glm::cross(up, right));
  shape.vertices.push_back({middle - right + up, normal, {0, 0}});
  shape.vertices.push_back({middle + right + up, normal, {1, 0}});
  shape.vertices.push_back({middle + right - up, normal, {1, 1}});
  shape.vertices.push_back({middle - right - up, normal, {0, 1}});
  for (const int corner : {0, 1, 2, 0, 2, 3}) {
    shape.indices.push_back(static_cast<std::uint16_t>(first + corner));
  }
}

// `half` of its size.
void AddBox(Shape& shape, Vec3 middle, Vec3 half) {
  const Vec3 x(half.x, 0, 0), y(0, half.y, 0), z(0, 0, half.z);
  // Opposite faces differ in the sign of one axis, so that `up` x `right` points out of the box on
  // both.
  AddFace(shape, middle - z, x, y);
  AddFace(shape, middle + z, -x, y);
  AddFace(shape, middle + x, z, y);
  AddFace(shape, middle - x, -z, y);
  AddFace(shape, middle + y, x, z);
  AddFace(shape, middle - y, x, -z);
}

// Seen from outside, the picture runs from left to right.
Vec3 OnCircle(float share) { return {-std::sin(share * kCircle), 0, std::cos(share * kCircle)}; }

// `side` is 1 for a cap that faces up and -1 for one that faces down.
void AddCap(Shape& shape, float radius, float y, float side, int around) {
  const auto middle = static_cast<std::uint16_t>(shape.vertices.size());
  const Vec3 normal(0, side, 0);
  shape.vertices.push_back({{0, y, 0}, normal, {0.5f, 0.5f}});
  for (int i = 0; i <= around; ++i) {
    const Vec3 way = OnCircle(static_cast<float>(i) / static_cast<float>(around));
    // Mirroring x for the lower cap keeps its triangles clockwise, and its picture the right way
    // round, as seen from below.
    shape.vertices.push_back({{way.x * side * radius, y, way.z * radius},
                              normal,
                              {0.5f + way.x * 0.5f, 0.5f - way.z * 0.5f}});
  }
  for (int i = 1; i <= around; ++i) {
    for (const int corner : {0, i + 1, i}) {
      shape.indices.push_back(static_cast<std::uint16_t>(middle + corner));
    }
  }
}

}  // namespace

void JoinRows(Shape& shape, int columns, int rows) {
  const int width = columns + 1;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      // One column and one row give the triangles 0, 1, 3 and 0, 3, 2.
      const int corner = row * width + column;
      for (const int index :
           {corner, corner + 1, corner + width + 1, corner, corner + width + 1, corner + width}) {
        shape.indices.push_back(static_cast<std::uint16_t>(index));
      }
    }
  }
}

Shape Plane(float width, float height, PlaneStands stands) {
  Shape shape;
  const Vec3 up = stands == PlaneStands::Yes ? Vec3(0, height / 2, 0) : Vec3(0, 0, height / 2);
  AddFace(shape, Vec3(0), {width / 2, 0, 0}, up);
  return shape;
}

Shape Box(float width, float height, float depth) {
  Shape shape;
  AddBox(shape, Vec3(0), Vec3(width, height, depth) / 2.0f);
  return shape;
}

Shape Sphere(float radius, int around, int poleToPole) {
  Shape shape;
  // At 250 each way the net has 251 * 251 = 63001 vertices, within the limit of a shape.
  around = std::clamp(around, 3, 250);
  poleToPole = std::clamp(poleToPole, 2, 250);
  for (int row = 0; row <= poleToPole; ++row) {
    const float v = static_cast<float>(row) / static_cast<float>(poleToPole);
    // v = 0 is the top pole, with height 1 and width 0; v = 0.5 is the equator.
    const float height = std::cos(v * kCircle / 2), width = std::sin(v * kCircle / 2);
    // The last column lies on the first but has u = 1 instead of 0, so the picture closes.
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
  // How far the wall's normal rises for each unit outward: radii 0 and 10 over a height of 10 give
  // 1, which is 45 degrees. Height 0 would divide by zero.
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
  JoinRows(shape, around, 1);
  if (topCap) AddCap(shape, topRadius, height / 2, 1, around);
  if (bottomCap) AddCap(shape, bottomRadius, -height / 2, -1, around);
  return shape;
}

Shape Wire(const Bounds& box) {
  constexpr float kThickness = 0.004f;  // of the box's diagonal
  const Vec3 reach = box.size() / 2.0f;
  Shape wire;
  for (int along = 0; along < 3; ++along) {
    // Half a beam's thickness, as `reach` is half the diagonal: a box of 2 x 4 x 4 gives 3 * 0.004
    // = 0.012.
    Vec3 half(glm::length(reach) * kThickness);
    half[along] = reach[along];
    for (const Vec2 side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)}) {
      Vec3 middle = box.center();
      middle[(along + 1) % 3] += side.x * reach[(along + 1) % 3];
      middle[(along + 2) % 3] += side.y * reach[(along + 2) % 3];
      AddBox(wire, middle, half);
    }
  }
  return wire;
}

}  // namespace platform::draw3d
