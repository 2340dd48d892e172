// lifecycle.h
// The life of the application as others hear it. Dispatches, each without data:
//
//   "activate"       back in front
//   "deactivate"     minimised, or the focus lost for more than 200 ms
//   "exiting"        once, before the end
//   "Keyboard_Back"  Escape or a device's back key
#pragma once

#include "base/events/event.h"
#include "base/time/timers.h"

namespace platform::app {

class Lifecycle : public base::Dispatcher {
 public:
  explicit Lifecycle(base::Timers& timers) : timers_(timers) {}

  bool active() const { return active_; }
  // Says "exiting" and lets the frame end, then the loop is left. A second call does nothing.
  void Exit();
  bool exiting() const { return exiting_; }

  // What the window, or a test, tells.
  void SetMinimised(bool minimised);
  void SetFocus(bool focus);
  void Back() { Dispatch("Keyboard_Back"); }

 private:
  void LoseFocus();
  void Update();

  base::Timers& timers_;
  base::TimerHandle unfocused_;
  bool active_ = true, minimised_ = false, focus_ = true, exiting_ = false;
};

}  // namespace platform::app
