// hit_boxes.h
// The boxes of a body as it stands in the scene.
#pragma once

#include "world/resources/role_descriptor.h"

namespace world {

class SceneObject;

struct BodyTurn {
  double x = 0, y = 0, z = 0;  // degrees
};
BodyTurn TurnOf(const SceneObject& object);

// Scaled and turned about the body's place.
common::Box GetArea(const Area& area, double scale, const BodyTurn& turn);

}  // namespace world
