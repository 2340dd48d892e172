#include "world/objects/monster.h"

#include "world/world.h"

namespace world {

void Monster::ParseResourcePlayOK() {
  if (!valid()) return;
  SetAngle(180);
  SceneObject::ParseResourcePlayOK();
}

void Monster::Die() {
  if (!valid()) return;
  if (!isBoss && HasAction(ACTION_LIE)) {
    DisplayObject::PlayAction(ACTION_LIE);
    const base::Weak<Monster> self(this);
    const auto report = [self] {
      if (const auto monster = self.Lock()) monster->SceneObject::Die();
    };
    if (world.effects().Blink(*this, world.fight.fightConfig()["lieTime"].toNumber(), report)) return;
  }
  SceneObject::Die();
}

}  // namespace world
