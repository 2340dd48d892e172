#include "hub/overlay/awake_bar.h"

namespace hub {

void AwakeBar::refreshAwakeSpr(double percent) {
  growPer_ = std::isfinite(percent) ? percent : 0;
  if (!awakeSpr_) {
    Build();
    return Show(growPer_);
  }
  if (!frames_.active()) {
    frames_ = place_.ground().app.time.frames.EveryFrame({this, &AwakeBar::Count});
  }
}

void AwakeBar::Build() {
  const auto& stage = place_.stage;
  awakeSpr_ = MakeRef<Container>();
  awakeSpr_->touchable = false;
  awakeSpr_->SetPosition(100 * stage.sx, stage.height - 140 * stage.sy);
  awakeSpr_->SetScale(stage.s);
  const auto back = place_.NewImage("back_128", 72, 20);
  back->SetWidth(162);
  back->SetHeight(33);
  const auto frame = place_.NewImage("kuang_b_106", 0, 10);
  awakeTxt_ = NewLine(126, 40, 28, "青铃兄弟普通");
  awakeTxt_->SetPosition(frame->width(), 16);
  awakeSpr_->Add(back);
  awakeSpr_->Add(frame);
  awakeSpr_->Add(place_.NewImage("waken", 10, 0));
  awakeSpr_->Add(awakeTxt_);
  place_.top().Add(awakeSpr_);
}

void AwakeBar::Count() {
  const double next = oldGrowPer_ + 1;
  if (next >= growPer_) frames_.Cancel();
  Show(std::min(next, growPer_));
}

void AwakeBar::Show(double percent) {
  oldGrowPer_ = percent;
  awakeTxt_->SetText(base::NumberToText(percent) + "%");
}

void AwakeBar::releaseAwakeSpr() {
  frames_.Cancel();
  if (awakeSpr_) awakeSpr_->Dispose();
  awakeSpr_.reset();
  awakeTxt_.reset();
}

}  // namespace hub
