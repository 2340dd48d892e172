// fight_effect.h
// A victory, stamped onto the board: a grade on a medal with its percentage, or the word for one
// without a grade.
#pragma once

#include "base/numbers/random.h"
#include "hud/result/result_panel.h"

namespace hud {

class FightEffect : public ResultPanel {
 public:
  FightEffect(Sheet& sheet, int win, const std::string& percent, base::Callback<> done);

 private:
  bool Step(int frame) override;
  void Complete() override;
  void OnRelease() override { sheet_.StopSound(rolling_); }
  bool StepGrade(int frame);
  void ShowMedal(int step);
  void ShowPercent(const std::string& text);
  void ShowStamp(double scale);

  const bool isGrade_;
  const std::string percent_;
  Ref<Image> medal_, stamp_;
  Ref<TextField> percentText_, sign_;
  platform::draw2d::Point place_, corner_;  // of the medal; of the stamp's lower right
  std::string rolling_;                     // the sound's key
  base::Random random_;
};

}  // namespace hud
