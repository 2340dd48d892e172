// open_edges.h
// Where a surface ends in the open, as a sole or a hem does. An outline needs a rim of its own
// there.
#pragma once

#include <span>

#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

struct OpenEdge {
  std::uint16_t from, to;  // vertices
  Vec3 away;               // out of the surface, in its direction
};

// Of the triangles that `indices` make.
std::vector<OpenEdge> OpenEdgesOf(const Shape& shape, std::span<const std::uint16_t> indices);

}  // namespace platform::draw3d
