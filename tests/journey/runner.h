// runner.h
// Plays a race over obstacles: he sees what is to come, jumps over what is low and strikes what is
// too high.
//
//   Runner runner(driver, fights.world);
//   while (…) { runner.Act(); driver.Step(); }
#pragma once

#include "tests/journey/held_keys.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

class Runner {
 public:
  // `reach`: so far ahead is what he acts upon.
  Runner(platform::app::Driver& driver, world::World& world, double reach = 120)
      : keys_(driver), world_(world), reach_(reach) {}

  void Act() {
    const auto hero = world_.master.Lock();
    const world::SceneObject* next = hero ? Next(*hero) : nullptr;
    const bool isLow = next && next->currentData() && next->currentData()->defence_area.empty();
    keys_.Hold(' ', next && isLow);
    keys_.Hold('I', next && !isLow && ++frame_ % 2 == 0);
  }
  void Rest() { keys_.LetGo(); }

 private:
  // What he would run into, as long as it isn't behind him.
  const world::SceneObject* Next(const world::SceneObject& hero) const {
    const world::SceneObject* nearest = nullptr;
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      const bool isInTheWay = other && other->groupID() == "monster" && other->life() > 0 &&
                              other->x() > hero.x() && other->x() < hero.x() + reach_;
      if (isInTheWay && (!nearest || other->x() < nearest->x())) nearest = other;
      return true;
    });
    return nearest;
  }

  HeldKeys keys_;
  world::World& world_;
  const double reach_;
  int frame_ = 0;
};
