// geometry.h
// The triangles of a mesh, shared by any number of meshes. Front faces run clockwise as seen from
// the front; texture coordinate v = 0 is the top row of the picture.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/life/ref.h"
#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {

using base::Ref;

// As it goes to the graphics card.
struct Vertex {
  Vec3 position{0};
  Vec3 normal{0};
  Vec2 uv{0};
  std::array<std::uint8_t, 4> joints{};   // of the skeleton; only when `jointsPerVertex` > 0
  std::array<std::uint8_t, 4> weights{};  // falling, sum 255
};

// A run of triangles that may have a material of its own.
struct SubMesh {
  std::string name;         // for the author
  std::uint32_t first = 0;  // of the indices
  std::uint32_t count = 0;
};

struct Shape {
  static constexpr std::size_t kMostVertices = 65535;
  static constexpr std::size_t kMostSubMeshes = 16;

  std::vector<Vertex> vertices;
  std::vector<std::uint16_t> indices;  // three a triangle
  std::vector<SubMesh> subMeshes;      // none = all triangles in one
  int jointsPerVertex = 0;             // 0 to 4; 0 = rigid
};

class Geometry : public base::Counted {
 public:
  // Throws std::logic_error for a shape beyond the limits above.
  explicit Geometry(Shape shape);
  ~Geometry() override;

  const Shape& shape() const { return shape_; }
  void SetShape(Shape shape);
  const Bounds& bounds() const { return bounds_; }  // of all vertices, as they are stored
  bool skinned() const { return shape_.jointsPerVertex > 0; }

  // The renderer's copy on the graphics card; empty until the first draw and after a new shape.
  mutable Ref<base::Counted> uploaded;

 private:
  Shape shape_;
  Bounds bounds_;
};

}  // namespace platform::draw3d
