/*
 * Checks a shape against its limits and keeps it, deriving the bounds and dropping the renderer's
 * copy at each change.
 */
#include "platform/draw3d/shape/geometry.h"

#include <stdexcept>

namespace platform::draw3d {

Geometry::Geometry(Shape shape) { SetShape(std::move(shape)); }

Geometry::~Geometry() = default;

void Geometry::SetShape(Shape shape) {
  // Both checks come before any member changes, so a refused shape leaves the old one in place.
  if (shape.vertices.size() > Shape::kMostVertices) {
    throw std::logic_error("a shape has at most 65535 vertices");
  }
  if (shape.subMeshes.size() > Shape::kMostSubMeshes) {
    throw std::logic_error("a shape has at most 16 sub-meshes");
  }
  if (shape.subMeshes.empty()) {
    shape.subMeshes.push_back({.count = static_cast<std::uint32_t>(shape.indices.size())});
  }
  shape_ = std::move(shape);
  bounds_ = {};
  for (const Vertex& vertex : shape_.vertices) bounds_.Add(vertex.position);
  uploaded.reset();
}

}  // namespace platform::draw3d
