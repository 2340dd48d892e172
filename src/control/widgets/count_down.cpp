#include "control/widgets/count_down.h"

namespace control {

CountDown::CountDown() : digits_(base::MakeRef<DigitTxt>("青铃兄弟蓝白", 100)) {
  touchable = false;
  Add(digits_);
  SetVisible(false);
}

void CountDown::Show(int seconds, bool) {
  SetVisible(true);
  if (digits_->digit() == seconds) return;
  digits_->SetDigit(seconds);
  digits_->SetPivot(digits_->width() / 2, digits_->height() / 2);
}

void CountDown::Hide() { SetVisible(false); }

}  // namespace control
