#include "ai/role/active_areas.h"

#include <algorithm>

namespace ai {
namespace {

bool Holds(const Area& area, const Point& point) {
  return area.x <= point.x && point.x < area.x + area.width && area.z <= point.z &&
         point.z < area.z + area.depth;
}

}  // namespace

bool RActiveAreas::caseVector3DInAtvAreas(const Point& point) const {
  return std::any_of(areas_.begin(), areas_.end(),
                     [&](const Area& area) { return Holds(area, point); });
}

bool RActiveAreas::caseInvadeDomain(const Point& point, double scale) const {
  const double aside = 500 * scale, deep = 1000 * scale;
  return std::any_of(areas_.begin(), areas_.end(), [&](const Area& area) {
    return Holds({area.x - aside, area.z - deep, area.width + 2 * aside, area.depth + 2 * deep},
                 point);
  });
}

std::optional<Point> RActiveAreas::getVector3DRnd(const Point& place, base::Random& random) const {
  if (areas_.empty()) return std::nullopt;
  const auto own = std::find_if(areas_.begin(), areas_.end(),
                                [&](const Area& area) { return Holds(area, place); });
  const Area& area = own == areas_.end() ? areas_.back() : *own;
  const double x = random.next(), z = random.next();
  return Point{area.x + x * area.width, 0, area.z + z * area.depth};
}

}  // namespace ai
