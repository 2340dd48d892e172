#include "world/objects/things/prop_object.h"

namespace world {

PropObject::PropObject(World& world) : SceneObject(world) {
  maxLifeOrg = 1;
  SetMaxLife(1);
  SetLife(1);
  fly = true;
}

void PropObject::Hited(const Blow& blow) {
  SceneObject::Hited(blow);
  if (life() == 0 && score() != 0 && blow.attacker) {
    blow.attacker->SetPropScore(blow.attacker->propScore() + propScore());
  }
}

}  // namespace world
