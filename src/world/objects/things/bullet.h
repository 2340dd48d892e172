// bullet.h
// A projectile: it is gone after the first frame in which it hits, or when nobody sees it any more.
#pragma once

#include "world/objects/scene_object.h"

namespace world {

class Bullet : public SceneObject {
 public:
  using SceneObject::SceneObject;
  void SetHitTimes(int times) override;
  bool Update() override;
};

}  // namespace world
