/*
 * Finds the edges that no neighbouring triangle runs along in the opposite direction, and for each
 * the direction that leads out of its triangle. It needs triangles that are wound alike.
 */
#include "platform/draw3d/render/shape/open_edges.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace platform::draw3d {
namespace {

using Point = std::tuple<float, float, float>;

// Edges are compared by position, not index, so vertices doubled for a seam still join. The match
// is exact.
Point PointOf(const Vertex& vertex) {
  return {vertex.position.x, vertex.position.y, vertex.position.z};
}

}  // namespace

std::vector<OpenEdge> OpenEdgesOf(const Shape& shape, std::span<const std::uint16_t> indices) {
  // An edge inside a surface is run along once in each direction.
  std::set<std::pair<Point, Point>> runs;
  const auto forEachEdge = [&](auto use) {
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
      for (int k = 0; k < 3; ++k) {
        use(indices[i + k], indices[i + (k + 1) % 3], indices[i + (k + 2) % 3]);
      }
    }
  };
  const auto run = [&](std::uint16_t from, std::uint16_t to) {
    return std::pair(PointOf(shape.vertices[from]), PointOf(shape.vertices[to]));
  };
  // All runs must be known before the second pass, as a neighbour may come later in the list.
  forEachEdge([&](auto from, auto to, auto) { runs.insert(run(from, to)); });

  std::vector<OpenEdge> edges;
  forEachEdge([&](auto from, auto to, auto third) {
    if (runs.contains(run(to, from))) return;
    const Vec3 start = shape.vertices[from].position;
    const Vec3 along = shape.vertices[to].position - start;
    const Vec3 inside = shape.vertices[third].position - start;
    const float length = glm::dot(along, along);
    if (length <= 0) return;
    // From the third corner straight to the edge: for an edge (0,0,0) to (4,0,0) and a third
    // corner (1,3,0) it is (0,-3,0). It is zero, and the edge dropped, when all three lie on one
    // line.
    const Vec3 away = along * (glm::dot(inside, along) / length) - inside;
    if (away != Vec3(0)) edges.push_back({from, to, glm::normalize(away)});
  });
  return edges;
}

}  // namespace platform::draw3d
