// timers.h
// The time that is left, under the pause button, and the big seconds before a fight begins. Both
// count ticks of the world.
#pragma once

#include <optional>

#include "hud/sheet.h"
#include "world/def_res_obj.h"

namespace hud {

class StageTimer : public Container {
 public:
  // Its right edge stands at `right`.
  StageTimer(ui::SLUIMaker& maker, const world::DefResObj& constants, double right, double top);

  void Show(double time);  // written frames
  void Hide() { SetVisible(false); }
  // Answers how many ticks that is, for the level's own timers.
  int AddTime(double time);
  void Tick();

 private:
  void Refresh();

  ui::SLUIMaker& maker_;
  const world::DefResObj& constants_;
  const double right_;
  const Ref<DigitTxt> timerShow_;
  std::optional<double> countDownTime_;
};

class StartTimer : public Container {
 public:
  StartTimer(const world::DefResObj& constants, double x, double y);

  void Show(double time);
  void Tick();

 private:
  void Refresh();

  const world::DefResObj& constants_;
  const Ref<DigitTxt> startTimer_;
  double startCountDownTime_ = 0;
  int frameFps_ = 0;
};

}  // namespace hud
