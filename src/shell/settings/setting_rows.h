// setting_rows.h
// The seven settings of the game: where each stands on the settings page, which values it has, and
// where it is kept. Values count from 0.
#pragma once

#include <span>

namespace core {
class GameManager;
}

namespace shell {

struct SettingRow {
  enum Kind { kSteps, kSlider, kSwitch };  // three steps, five levels, off and on

  const char *frame, *text;  // items of the page: the row itself, and the picture of its value
  Kind kind;
  std::span<const char* const> names;  // pictures of the values
  int (*Get)(core::GameManager& game);
  void (*Set)(core::GameManager& game, int value);
};

// Of a device that is too weak for what was chosen, the player is warned.
inline constexpr int kQualityRow = 0, kButtonAlphaRow = 4;
std::span<const SettingRow> SettingRows();

}  // namespace shell
