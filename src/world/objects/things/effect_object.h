// effect_object.h
// A model that the effects place in the scene. It has no shadow.
#pragma once

#include "world/objects/display/display_object.h"

namespace world {

class EffectObject : public DisplayObject {
 public:
  explicit EffectObject(World& world) : DisplayObject(world) { SetUseShadow(kNone); }
};

}  // namespace world
