/*
 * Two countdowns that hold their remaining time in ticks: Show turns the given time into ticks
 * with frameRateScale, and each Tick takes one off and redraws. StageTimer stops at 0 and stays in
 * view, while StartTimer hides itself once it falls below 0.
 */
#include "hud/parts/timers.h"

#include <cmath>

#include "core/game_manager.h"

namespace hud {

StageTimer::StageTimer(ui::SLUIMaker& maker, const world::DefResObj& constants, double right,
                       double top)
    : maker_(maker),
      constants_(constants),
      right_(right),
      timerShow_(MakeRef<DigitTxt>(
          "青铃兄T黑白", 45, 0xFFFFFF,
          control::DigitTxtStyle{.pointAlign = 2, .pointScale = 0.6})) {
  touchable = false;
  Add(timerShow_);
  SetY(top);
  Hide();
}

void StageTimer::Show(double time) {
  countDownTime_ = time * constants_.frameRateScale;
  Refresh();
  SetVisible(true);
}

int StageTimer::AddTime(double time) {
  // Whole ticks only. They are answered even if the timer was never shown; a negative time can
  // take the countdown down to 0 but not below.
  const int ticks = static_cast<int>(time * constants_.frameRateScale);
  if (countDownTime_) countDownTime_ = std::max(*countDownTime_ + ticks, 0.0);
  return ticks;
}

void StageTimer::Tick() {
  if (!visible() || countDownTime_.value_or(0) == 0) return;
  constexpr int kAlarm = 3;  // seconds, each with a tick
  // Rounded up, so a sound comes as a new second begins: with a frameTime of 30, going from 91
  // ticks to 90 turns 4 into 3 and sounds.
  const auto seconds = [this] { return std::ceil(*countDownTime_ / constants_.frameTime); };
  const double before = seconds();
  countDownTime_ = std::max(*countDownTime_ - 1, 0.0);
  if (*countDownTime_ == 0) {
    maker_.game.PlaySound("res/sound/timeShow_L.mp3");
  } else if (seconds() < before && seconds() <= kAlarm) {
    maker_.game.PlaySound("res/sound/timeShow_S.mp3");
  }
  Refresh();
}

void StageTimer::Refresh() {
  // Cut, not rounded, to two decimals: a product of 12345 becomes 1234 and shows as 12.34.
  timerShow_->SetDigit(std::trunc(*countDownTime_ * constants_.framePeriod * 0.1) * 0.01);
  SetX(right_ - timerShow_->width());
  Snap();
}

StartTimer::StartTimer(const world::DefResObj& constants, double x, double y)
    : constants_(constants),
      startTimer_(MakeRef<DigitTxt>("青铃兄弟蓝白", 100)) {
  touchable = false;
  Add(startTimer_);
  SetPosition(x, y);
  SetVisible(false);
}

void StartTimer::Show(double time) {
  startCountDownTime_ = time * constants_.frameRateScale;
  SetVisible(true);
  Refresh();
}

void StartTimer::Refresh() {
  const double seconds = std::trunc(startCountDownTime_ * constants_.framePeriod * 0.001);
  // The running second counts as a whole one: a product of 2500 shows 3, and the last second shows
  // 1.
  startTimer_->SetDigit(seconds + 1);
  startTimer_->SetPosition(-startTimer_->width() / 2, -startTimer_->height() / 2);
}

// Each second it swells as it appears, stands, and shrinks as it fades.
void StartTimer::Tick() {
  if (!visible()) return;
  startCountDownTime_ -= 1;
  if (startCountDownTime_ < 0) return SetVisible(false);
  Refresh();
  constexpr int kIn = 5, kStay = 10, kOut = 20;
  const int frame = ++frameFps_;
  // From the reset below, five steps of 0.2 take the scale from 1 to 2 and alpha from 0 to 1; ten
  // of -0.1 in frames 11 to 20 take both back.
  const double step = frame <= kIn ? 0.2 : frame > kStay && frame <= kOut ? -0.1 : 0;
  SetScale(scaleX() + step);
  SetAlpha(alpha() + step);
  if (frame <= constants_.frameTime) return;
  frameFps_ = 0;
  SetScale(1);
  SetAlpha(0);
}

}  // namespace hud
