// prop_object.h
// Something that the hero picks up by walking over it. It hangs where it was put.
#pragma once

#include "world/objects/scene_object.h"

namespace world {

class PropObject : public SceneObject {
 public:
  explicit PropObject(World& world);
  void Hited(const Blow& blow) override;
};

}  // namespace world
