// gunner.h
// Plays a chase as its line says: holds the attack button and steers to the side on which the
// nearest opponent ahead stands.
//
//   Gunner gunner(driver, fights.world);
//   while (…) { gunner.Act(); driver.Step(); }
#pragma once

#include "tests/journey/players/scripted_player.h"

class Gunner : public ScriptedPlayer {
 public:
  using ScriptedPlayer::ScriptedPlayer;

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero) return Rest();
    const world::SceneObject* enemy = Nearest([&](const world::SceneObject& other) {
      return other.z() > hero->z() ? std::optional(other.z()) : std::nullopt;
    });
    constexpr double kNear = 30;
    const double aside = enemy ? enemy->x() - hero->x() : 0;
    Hold('I', true);
    Hold('D', aside > kNear);
    Hold('A', aside < -kNear);
  }
};
