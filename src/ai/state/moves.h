// moves.h
// The ways that fighters take round each other.
#pragma once

#include "ai/role/acd_role.h"

namespace ai {

// Turned by a chance angle to one side or the other: `least` degrees and up to `more`.
Point Aside(FSMAcdRole& role, const Point& way, double least, double more);

// Round the enemy to his front.
Point WayToFront(FSMAcdRole& role);

// Round the enemy: away from him when he is near, closer when he is far.
struct CirclingWalk {
  Point step, target;
};
CirclingWalk WayAround(FSMAcdRole& role);

// Out of the way of somebody who stands in it.
Point WayApart(FSMAcdRole& role, const FSMAcdRole& other);

}  // namespace ai
