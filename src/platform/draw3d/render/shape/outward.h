// outward.h
// Which way an outline leaves a shape. Normals split where a surface has an edge; the outline must
// not, or it would tear there.
#pragma once

#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

// For each vertex the way to the corner of a line that is 1 unit wide all round.
std::vector<Vec3> OutwardOf(const Shape& shape);

}  // namespace platform::draw3d
