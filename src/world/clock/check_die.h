// check_die.h
// Watches over loading: a step that takes too long ends the stage, in real time and also while the
// world is paused.
#pragma once

#include <string>

#include "base/time/timers.h"

namespace world {

class CheckDie {
 public:
  explicit CheckDie(base::Timers& timers) : timers_(timers) {}
  ~CheckDie() { Stop(); }

  // Filled by whoever can end the stage.
  std::function<void(const std::string& message)> forceQuit;

  void Start(std::string message = "", double seconds = 15) {
    Stop();
    timer_ = timers_.After(seconds * 1000, [this, text = std::move(message)] {
      if (forceQuit) forceQuit(text);
    });
  }
  void Stop() { timer_.Cancel(); }
  bool running() const { return timer_.active(); }

 private:
  base::Timers& timers_;
  base::TimerHandle timer_;
};

}  // namespace world
