// monster.h
// Enemies, and allies whom nobody's hand steers.
#pragma once

#include "world/objects/scene_object.h"

namespace world {

class Monster : public SceneObject {
 public:
  using SceneObject::SceneObject;

  int repeat = 0;       // how often its placement brings it
  bool isBoss = false;  // it does not lie about when it has fallen

 protected:
  void ParseResourcePlayOK() override;
  void Die() override;
};

}  // namespace world
