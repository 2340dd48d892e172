// rings.h
// Two rings round a button that is to be touched.
#pragma once

#include "hud/sheet.h"

namespace hud {

// `radius`: of the inner one, in game units, as `middle`.
Ref<Node> MakeRings(const platform::draw2d::Point& middle, double radius);

}  // namespace hud
