// board.h
// What the parts of the overlay share: their place, and the areas in which they are touched.
#pragma once

#include "hub/overlay/hit_areas.h"
#include "hub/site.h"

namespace hub {

struct Board : Site {
  HitAreas areas = {};
};

}  // namespace hub
