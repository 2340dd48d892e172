/*
 * Decides whether a step may end at a point by looking for a triangle that holds it, first around
 * the walker's last one, then among the listed ones. A step that succeeds moves the walker's
 * remembered triangle; one that fails leaves it, and its edges then tell which wall was met.
 * Without triangles every step is allowed.
 */
#include "world/scene/forbidden_area.h"

namespace world {

namespace {

double Cross(GroundPoint a, GroundPoint b, GroundPoint c) {
  // Positive or negative by the side of the line a-b on which c lies, 0 on the line: (0,0), (1,0),
  // (0,1) gives 1.
  return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x);
}

bool IsSameSide(GroundPoint a, GroundPoint b, GroundPoint c, GroundPoint d) {
  return Cross(a, b, c) * Cross(a, b, d) > 0;
}

bool Intersect(GroundPoint a, GroundPoint b, GroundPoint c, GroundPoint d) {
  // A product of 0 is not the same side, so merely touching an edge counts as meeting it.
  return !IsSameSide(a, b, c, d) && !IsSameSide(c, d, a, b);
}

GroundPoint PointOf(const base::Value& data) { return {data["x"].toNumber(), data["y"].toNumber()}; }

}  // namespace

// On an edge is outside.
bool ForbiddenArea::Triangle::Holds(GroundPoint p) const {
  const double ab = Cross(p, corners[0], corners[1]), bc = Cross(p, corners[1], corners[2]),
               ca = Cross(p, corners[2], corners[0]);
  // Either sign will do, so corners may be listed in both directions.
  return (ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0);
}

void ForbiddenArea::Set(const base::Value& mesh) {
  Clear();
  std::map<std::string, int, std::less<>> numbers;
  for (const auto& [key, data] : mesh.entries()) {
    numbers.emplace(std::string(key), static_cast<int>(triangles_.size()));
    triangles_.push_back({.corners = {PointOf(data["vertex0"]), PointOf(data["vertex1"]),
                                      PointOf(data["vertex2"])},
                          .isListed = key.find("triangle") != key.npos});
  }
  // A second pass, as nextTo may name a triangle that comes later. Unknown keys are passed over.
  for (const auto& [key, data] : mesh.entries()) {
    for (const base::Value& other : data["nextTo"].items()) {
      const auto number = numbers.find(other.text());
      if (number != numbers.end()) {
        triangles_[numbers.find(key)->second].nextTo.push_back(number->second);
      }
    }
  }
}

void ForbiddenArea::Clear() {
  triangles_.clear();
  last_.clear();
}

int ForbiddenArea::Find(int last, GroundPoint point) const {
  // -1: not yet known where he stands.
  if (last >= 0) {
    if (triangles_[last].Holds(point)) return last;
    for (int next : triangles_[last].nextTo) {
      if (triangles_[next].Holds(point)) return next;
    }
  }
  for (int i = 0; i < static_cast<int>(triangles_.size()); ++i) {
    if (triangles_[i].isListed && triangles_[i].Holds(point)) return i;
  }
  return -1;
}

Step ForbiddenArea::IsCanThrough(GroundPoint from, GroundPoint to, const std::string& walker) {
  if (triangles_.empty()) return {};
  auto known = last_.find(walker);
  if (known == last_.end()) known = last_.emplace(walker, -1).first;
  int& last = known->second;
  const int found = Find(last, to);
  if (found >= 0) {
    last = found;
    return {};
  }
  if (last >= 0) {
    const auto& corners = triangles_[last].corners;
    for (int i = 0; i < 3; ++i) {
      const Wall edge{corners[i], corners[(i + 1) % 3]};
      if (Intersect(edge.from, edge.to, from, to)) return {false, edge};
    }
  }
  // No wall to name: the walker was never inside, or his way met none of the three edges.
  return {false, std::nullopt};
}

}  // namespace world
