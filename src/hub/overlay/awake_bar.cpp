/*
 * Shows a percentage as a bar with text. The first call builds the bar and shows the value at
 * once; later calls only set a new goal, which Count approaches frame by frame. Releasing drops it
 * all, so the next call builds anew.
 */
#include "hub/overlay/awake_bar.h"

namespace hub {

void AwakeBar::refreshAwakeSpr(double percent) {
  // NaN, the value without the player's own hero, is shown as 0.
  growPer_ = std::isfinite(percent) ? percent : 0;
  if (!awakeSpr_) {
    Build();
    return Show(growPer_);
  }
  if (!frames_.active()) {
    frames_ = place_.ground().app.time.frames.EveryFrame({this, &AwakeBar::Count});
  }
}

// Below the sleeper.
void AwakeBar::Build() {
  constexpr double kLength = 236, kHeight = 36, kFromBottom = 87;
  constexpr Point kBolt{-30, -14};
  const auto& stage = place_.stage;
  awakeSpr_ = MakeRef<Container>();
  awakeSpr_->touchable = false;
  awakeSpr_->SetPosition(112 * stage.sx, stage.height - kFromBottom * stage.sy);
  awakeSpr_->SetScale(stage.s);
  bar_ = MakeRef<ui::FillBar>(place_.maker, "bar_yellow", false, kLength);
  awakeTxt_ = NewLine(kLength + 2 * ui::FillBar::kMargin, kHeight, 30, "青铃兄弟普通");
  awakeTxt_->SetAlign(HAlign::Centre);
  awakeSpr_->Add(bar_);
  awakeSpr_->Add(place_.NewImage("waken", kBolt.x, kBolt.y));
  awakeSpr_->Add(awakeTxt_);
  place_.top().AddAt(awakeSpr_, 0);
  // Applies what SetShown was told before the bar existed.
  SetShown(isShown_);
}

void AwakeBar::SetShown(bool on) {
  isShown_ = on;
  if (awakeSpr_) awakeSpr_->SetVisible(on);
}

void AwakeBar::Count() {
  // From 12 to 14.5 it shows 13, 14 and 14.5; a lower goal is reached in one step.
  const double next = oldGrowPer_ + 1;
  if (next >= growPer_) frames_.Cancel();
  Show(std::min(next, growPer_));
}

void AwakeBar::Show(double percent) {
  oldGrowPer_ = percent;
  bar_->SetRatio(percent / 100);
  awakeTxt_->SetText(base::NumberToText(percent) + "%");
}

void AwakeBar::releaseAwakeSpr() {
  // Stopped first, because Count uses the bar and the text.
  frames_.Cancel();
  if (awakeSpr_) awakeSpr_->Dispose();
  awakeSpr_.reset();
  bar_.reset();
  awakeTxt_.reset();
}

}  // namespace hub
