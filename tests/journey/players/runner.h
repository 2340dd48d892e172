// runner.h
// Plays a race over obstacles: he sees what is to come, jumps over what is low and strikes what is
// too high.
//
//   Runner runner(driver, fights.world);
//   while (…) { runner.Act(); driver.Step(); }
#pragma once

#include "tests/journey/players/scripted_player.h"

class Runner : public ScriptedPlayer {
 public:
  // `reach`: so far ahead is what he acts upon.
  Runner(platform::app::Driver& driver, world::World& world, double reach = 120)
      : ScriptedPlayer(driver, world), reach_(reach) {}

  void Act() {
    const auto hero = world_.master.Lock();
    const world::SceneObject* next = hero ? Next(*hero) : nullptr;
    const bool isLow = next && next->currentData() && next->currentData()->defence_area.empty();
    Hold(' ', next && isLow);
    Hold('I', next && !isLow && ++frame_ % 2 == 0);
  }

 private:
  // What he would run into, as long as it isn't behind him.
  const world::SceneObject* Next(const world::SceneObject& hero) const {
    return Nearest([&](const world::SceneObject& other) {
      const double ahead = other.x() - hero.x();
      return ahead > 0 && ahead < reach_ ? std::optional(ahead) : std::nullopt;
    });
  }

  const double reach_;
  int frame_ = 0;
};
