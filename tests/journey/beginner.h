// beginner.h
// Plays a fight as somebody does who has just found the keys: runs towards the nearest enemy and
// strikes.
//
//   Beginner beginner(driver, fights.world);
//   while (…) { beginner.Act(); driver.Step(); }
#pragma once

#include <cmath>
#include <map>

#include "platform/app/driver.h"
#include "world/world.h"

class Beginner {
 public:
  Beginner(platform::app::Driver& driver, world::World& world) : driver_(driver), world_(world) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero) return Rest();
    const world::SceneObject* enemy = Opponent(*hero);
    const double x = enemy ? enemy->x() - hero->x() : 500, z = enemy ? enemy->z() - hero->z() : 0;
    Hold('D', x > 90);
    Hold('A', x < -90);
    Hold('W', z > 35);
    Hold('S', z < -35);
    const bool strikes = enemy && std::abs(x) < 170 && std::abs(z) < 60;
    Hold('I', strikes && ++frame_ % 8 < 3);
  }
  void Rest() {
    for (const int key : {'A', 'D', 'W', 'S', 'I'}) Hold(key, false);
  }

 private:
  // The nearest who fights back; coins can wait.
  const world::SceneObject* Opponent(const world::SceneObject& hero) const {
    const world::SceneObject* nearest = nullptr;
    const auto far = [&](const world::SceneObject& other) {
      return std::hypot(other.x() - hero.x(), other.z() - hero.z());
    };
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      const bool fights = other && other->groupID() == "monster" && other->life() > 0;
      if (fights && (!nearest || far(*other) < far(*nearest))) nearest = other;
      return true;
    });
    return nearest;
  }
  void Hold(int key, bool down) {
    if (std::exchange(held_[key], down) == down) return;
    platform::app::KeyEvent event(key, down);
    driver_.app.keys.Send(event);
  }

  platform::app::Driver& driver_;
  world::World& world_;
  std::map<int, bool> held_;
  int frame_ = 0;
};
