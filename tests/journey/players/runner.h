// runner.h
// Plays a race over obstacles: he sees what is to come, jumps over what is low and strikes what is
// too high.
//
//   Runner runner(driver, fights.world, {.press = 3, .byFingers = true});
//   while (…) { runner.Act(); driver.Step(); }
#pragma once

#include "control/game_user_input_device.h"
#include "tests/journey/players/scripted_player.h"

class Runner : public ScriptedPlayer {
 public:
  struct Habit {
    double reach = 120;  // so far ahead is what he acts upon
    int press = 7;       // frames that he holds the jump
    bool byFingers = false;
  };
  Runner(platform::app::Driver& driver, world::World& world) : Runner(driver, world, {}) {}
  Runner(platform::app::Driver& driver, world::World& world, const Habit& habit)
      : ScriptedPlayer(driver, world), habit_(habit) {}

  void Act() {
    const auto hero = world_.master.Lock();
    const world::SceneObject* next = hero ? Next(*hero) : nullptr;
    const bool isLow = next && next->currentData() && next->currentData()->defence_area.empty();
    if (isLow && std::exchange(jumpsOver_, next) != next) jumpLeft_ = habit_.press;
    Touch("jump", ' ', jumpLeft_-- > 0);
    Touch("attack", 'I', next && !isLow && ++frame_ % 2 == 0);
  }

 private:
  // What he would run into, as long as it isn't behind him.
  const world::SceneObject* Next(const world::SceneObject& hero) const {
    return Nearest([&](const world::SceneObject& other) {
      const double ahead = other.x() - hero.x();
      return ahead > 0 && ahead < habit_.reach ? std::optional(ahead) : std::nullopt;
    });
  }
  // One finger is enough for a button: it presses anew wherever it comes down.
  void Touch(std::string_view button, int key, bool down) {
    if (!habit_.byFingers) return Hold(key, down);
    const auto hero = world_.master.Lock();
    const auto device = hero ? hero->input().as<control::GameUserInputDevice>() : nullptr;
    if (!device || std::exchange(fingers_[key], down) == down) return;
    const auto middle = device->AreaOf(button).center();
    down ? driver_.Press({middle.x, middle.y}, key) : driver_.Release({middle.x, middle.y}, key);
  }

  const Habit habit_;
  const world::SceneObject* jumpsOver_ = nullptr;
  int jumpLeft_ = 0, frame_ = 0;
  std::map<int, bool> fingers_;  // by the key of their button
};
