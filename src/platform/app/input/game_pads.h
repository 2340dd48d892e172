// game_pads.h
// Game pads, which come and go. Dispatches "change" as a `PadEvent`.
//
//   BUTTON_4 to 7    the four face buttons: down, right, left, up
//   BUTTON_8 to 15   shoulders, triggers, back, start, stick presses
//   BUTTON_16 to 19  cross up, down, left, right; the left stick beyond 0.5 acts as the cross
#pragma once

#include <array>
#include <string>

#include "base/events/event.h"

namespace platform::app {

struct PadEvent : base::Event {
  PadEvent(std::string control, double value)
      : Event("change"), control(std::move(control)), value(value) {}

  std::string control;  // "BUTTON_4"
  double value;         // 0 or 1, triggers 0 to 1
};

class GamePads : public base::Dispatcher {
 public:
  // What the window, or a test, tells. `control` is the number behind "BUTTON_".
  void SetButton(int control, double value);
  void SetStick(double x, double y);
  // A pad was unplugged: everything it held is let go.
  void Clear();

 private:
  void Change(int control, double value);
  static constexpr int kControls = 20;
  std::array<double, kControls> values_{};
  std::array<bool, 4> cross_{}, stick_{};
};

}  // namespace platform::app
