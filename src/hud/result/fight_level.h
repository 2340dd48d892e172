// fight_level.h
// The hero has reached a new level: old and new one side by side, and what he gains by it.
#pragma once

#include <array>

#include "hud/result/result_panel.h"

namespace hud {

class FightLevel : public ResultPanel {
 public:
  // {curLevel, nextLevel, curAttack, nextAttack, …Defense, …Crit, …Blood}; levels count from 0.
  FightLevel(Sheet& sheet, const Value& levelUp, base::Callback<> done);

 private:
  static constexpr int kLines = 4;
  bool Step(int frame) override;
  void Complete() override;
  void ShowGains(int lines, int rising);  // the last one at so many fifths

  Ref<Container> levels_;
  Ref<TextField> attributes_, gainText_;
  std::array<int, kLines> gains_{};
  double fullWidth_, width_ = 0;  // of what is revealed
  bool hasSounded_ = false;
  int counted_ = 0;  // frames
};

}  // namespace hud
