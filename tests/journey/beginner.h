// beginner.h
// Plays a fight as somebody does who has just found the keys: runs towards the nearest enemy and
// strikes.
//
//   Beginner beginner(driver, fights.world);
//   while (…) { beginner.Act(); driver.Step(); }
#pragma once

#include <cmath>
#include <map>

#include "control/handle_input_base.h"
#include "platform/app/driver.h"
#include "world/world.h"

class Beginner {
 public:
  Beginner(platform::app::Driver& driver, world::World& world) : driver_(driver), world_(world) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero) return Rest();
    const world::SceneObject* enemy = control::NearestEnemy(*hero);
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
