// gunner.h
// Plays a chase as its line says: holds the attack button and steers to the side on which the
// nearest opponent ahead stands.
//
//   Gunner gunner(driver, fights.world);
//   while (…) { gunner.Act(); driver.Step(); }
#pragma once

#include <cmath>

#include "tests/journey/held_keys.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

class Gunner {
 public:
  Gunner(platform::app::Driver& driver, world::World& world) : keys_(driver), world_(world) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero) return Rest();
    keys_.Hold('I', true);
    constexpr double kNear = 30;
    const world::SceneObject* enemy = Opponent(*hero);
    const double aside = enemy ? enemy->x() - hero->x() : 0;
    keys_.Hold('D', aside > kNear);
    keys_.Hold('A', aside < -kNear);
  }
  void Rest() { keys_.LetGo(); }

 private:
  const world::SceneObject* Opponent(const world::SceneObject& hero) const {
    const world::SceneObject* nearest = nullptr;
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      const bool counts =
          other && other->groupID() == "monster" && other->life() > 0 && other->z() > hero.z();
      if (counts && (!nearest || other->z() < nearest->z())) nearest = other;
      return true;
    });
    return nearest;
  }

  HeldKeys keys_;
  world::World& world_;
};
