// Where one may step.
#include <algorithm>
#include <cmath>

#include "world/scene/map.h"

namespace world {

int Map::AddHeightArea(const GroundArea& area, int height) {
  // Ids are counted on, and deleting an area does not set the count back.
  areas_.push_back({++lastArea_, area, height});
  return lastArea_;
}

void Map::MoveHeightArea(int id, double x, double z) {
  for (HeightArea& one : areas_) {
    if (one.id != id) continue;
    one.area.x = x;
    one.area.z = z;
    return;
  }
}

void Map::DelHeightArea(int id) {
  std::erase_if(areas_, [&](const HeightArea& one) { return one.id == id; });
}

Map::Step Map::IsArrived(double x, double z, double fromX, double fromZ, int area,
                         const std::string& walker) {
  // Only entering a rectangle from outside matters; `area` itself is left out, and ALL_AREAS skips
  // them all. The first one entered decides: height 0 lets the walker in without asking the
  // triangles, any other height stops him at a side.
  for (const HeightArea& one : areas_) {
    if (area == ALL_AREAS) break;
    const GroundArea& a = one.area;
    if (one.id == area || a.Holds(fromX, fromZ) || !a.Holds(x, z)) continue;
    if (one.height == 0) return {};
    const double right = a.x + a.width, far = a.z + a.depth;
    // The x sides are asked first: who comes diagonally past a corner meets the x side.
    if (fromX < a.x) return {false, Wall{{a.x, a.z}, {a.x, far}}};
    if (fromX > right) return {false, Wall{{right, a.z}, {right, far}}};
    if (fromZ < a.z) return {false, Wall{{a.x, a.z}, {right, a.z}}};
    return {false, Wall{{a.x, far}, {right, far}}};
  }
  return forbidden_.IsCanThrough({fromX, fromZ}, {x, z}, walker);
}

Vector Map::CoordAvaible(const Vector& from, const Vector& to, int area,
                         const std::string& walker) {
  constexpr double kStep = 5, kNear = 0.1;
  const double distance = std::hypot(to.x - from.x, to.z - from.z);
  // Written as a negation so that NaN also ends here.
  if (!(distance >= kNear)) return from;
  const Vector step{kStep * (to.x - from.x) / distance, 0, kStep * (to.z - from.z) / distance};
  const auto can = [&](const Vector& a, const Vector& b) {
    return IsArrived(b.x, b.z, a.x, a.z, area, walker).can;
  };
  const Vector end{to.x, from.y, to.z};
  if (distance <= kStep) return can(from, end) ? end : from;
  // Whole steps before the end: a distance of 12 gives 2, tried at 5 and 10, then the end itself.
  // If a probe fails, the walker stays at the last point that was free. Allowed probes that reach
  // the triangles also move his remembered one.
  const int last = static_cast<int>(std::ceil(distance / kStep)) - 1;
  Vector now = from;
  for (int i = 1; i <= last; ++i) {
    const Vector next = from + step * i;
    if (!can(now, next)) return now;
    if (i == last) return can(now, end) ? end : next;
    now = next;
  }
  return now;
}

}  // namespace world
