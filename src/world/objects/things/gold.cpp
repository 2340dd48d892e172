#include "world/objects/things/gold.h"

#include "world/world.h"

namespace world {

void Gold::Hited(const Blow& blow) {
  if (role()) {
    const std::string& name = role()->musicCombit;
    const int count = world.fight.fightConfig()["musicCombit_" + name].toInt();
    const int tone = world.coinChime.Next(world.scene.GetTimer(), world.fight.goldCombitTime(), count);
    world.effects().Play(
        base::Value::List({base::Value::Record(
            {{"id", "sound"}, {"className", name + std::to_string(tone)}})}),
        {}, this);
  }
  PropObject::Hited(blow);
}

}  // namespace world
