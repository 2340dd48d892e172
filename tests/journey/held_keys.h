// held_keys.h
// The keys that a player holds. One that is down is not pressed once more.
#pragma once

#include <map>
#include <utility>

#include "platform/app/driver.h"

class HeldKeys {
 public:
  explicit HeldKeys(platform::app::Driver& driver) : driver_(driver) {}

  void Hold(int key, bool down) {
    if (std::exchange(held_[key], down) == down) return;
    platform::app::KeyEvent event(key, down);
    driver_.app.keys.Send(event);
  }
  void LetGo() {
    for (const auto& [key, down] : held_) Hold(key, false);
  }

 private:
  platform::app::Driver& driver_;
  std::map<int, bool> held_;
};
