// forbidden_area.h
// Where on the ground one may stand: the triangles of a scene's stop map. For a step out of them it
// tells which edge was crossed, so that the walker can slide along it.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/value/value.h"

namespace world {

struct GroundPoint {
  double x = 0, z = 0;
};
struct Wall {
  GroundPoint from, to;
};

// Answers to "may I step there?".
struct Step {
  bool can = true;
  std::optional<Wall> wall;  // that was in the way, when it is known
};

class ForbiddenArea {
 public:
  // {triangle1: {vertex0: {x, y}, vertex1, vertex2, nextTo: [keys]}, …}; y is the z of the world.
  void Set(const base::Value& mesh);
  void Clear();
  bool empty() const { return triangles_.empty(); }

  // Each walker is remembered by the triangle in which he stands: that makes the usual step cheap.
  Step IsCanThrough(GroundPoint from, GroundPoint to, const std::string& walker);

 private:
  struct Triangle {
    std::array<GroundPoint, 3> corners;
    std::vector<int> nextTo;
    bool isListed = true;  // else only its neighbours find it
    bool Holds(GroundPoint point) const;
  };
  int Find(int last, GroundPoint point) const;

  std::vector<Triangle> triangles_;
  std::map<std::string, int, std::less<>> last_;  // by walker
};

}  // namespace world
