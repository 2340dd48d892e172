#include "world/objects/things/bullet.h"

#include "world/world.h"

namespace world {

void Bullet::SetHitTimes(int times) {
  SceneObject::SetHitTimes(times);
  if (valid()) world.scene.RemoveObject(std::string(id));
}

bool Bullet::Update() {
  if (!SceneObject::Update()) return false;
  if (valid() && !isInFrustum()) world.scene.RemoveObject(std::string(id));
  return true;
}

}  // namespace world
