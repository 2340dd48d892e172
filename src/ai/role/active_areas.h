// active_areas.h
// The ground on which a fighter is meant to act, and the wider one that he guards.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "ai/out_interface.h"
#include "base/numbers/random.h"

namespace ai {

class RActiveAreas {
 public:
  void reset(std::span<const Area> areas) { areas_.assign(areas.begin(), areas.end()); }

  bool caseVector3DInAtvAreas(const Point& point) const;
  // How far the guarded ground reaches beyond the areas grows with `scale`.
  bool caseInvadeDomain(const Point& point, double scale) const;
  // In the area that holds `place`, else in the last one; nothing without areas.
  std::optional<Point> getVector3DRnd(const Point& place, base::Random& random) const;

 private:
  std::vector<Area> areas_;
};

}  // namespace ai
