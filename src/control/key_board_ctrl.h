// key_board_ctrl.h
// What somebody else presses for a fighter in one tick, as a player would press it: the fight AI
// fills it, the fighter's driver plays it. Directions carry the share of the move on each axis,
// from 0 to 1. What is listed as released is released; a driver keeps what it is not told.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace control {

struct KeyBoardCtrl {
  struct Key {
    bool isPressed = false;
    double value = 0;

    void Set(double newValue) {
      value = newValue;
      isPressed = newValue != 0;
    }
  };
  struct Button {
    std::string name;
    Key key;
  };

  Key up, down, left, right;  // towards +z, -z, -x, +x
  std::vector<Button> buttons;

  // Releases everything. Buttons stay listed, so the driver hears that they were let go.
  void ReleaseAll() {
    up = down = left = right = {};
    for (Button& button : buttons) button.key = {};
  }
  void Press(std::string_view name, double value) {
    for (Button& button : buttons) {
      if (button.name == name) return button.key.Set(value);
    }
    buttons.push_back({std::string(name), {}});
    buttons.back().key.Set(value);
  }
};

}  // namespace control
