// gunner.h
// Plays a chase as its line says: holds the attack button and steers to the side on which the
// nearest opponent ahead stands. One who doesn't steer only shoots.
//
//   Gunner gunner(driver, fights.world);
//   while (…) { gunner.Act(); driver.Step(); }
#pragma once

#include "tests/journey/players/scripted_player.h"

class Gunner : public ScriptedPlayer {
 public:
  Gunner(platform::app::Driver& driver, world::World& world, bool steers = true)
      : ScriptedPlayer(driver, world), steers_(steers) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero) return Rest();
    const world::SceneObject* enemy = Nearest([&](const world::SceneObject& other) {
      return other.z() > hero->z() ? std::optional(other.z()) : std::nullopt;
    });
    constexpr double kNear = 30;
    const double aside = enemy && steers_ ? enemy->x() - hero->x() : 0;
    Hold('I', true);
    Hold('D', aside > kNear);
    Hold('A', aside < -kNear);
  }

 private:
  const bool steers_;
};
