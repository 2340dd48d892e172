/*
 * Shows a number on a plate that ends at `right`; each Set centres the digits on x = 90 again,
 * since their width depends on the number.
 */
#include "hud/parts/left_count.h"

#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

LeftCount::LeftCount(ui::SLUIMaker& maker, double right, double top)
    : number_(MakeRef<DigitTxt>("青铃兄T黑白", 45)) {
  touchable = false;
  const auto back = MakeRef<Image>(maker.atlas.GetTexture("left_back"));
  Add(back);
  Add(number_);
  SetPosition(right - back->width(), top);
}

void LeftCount::Set(int left) {
  constexpr double kMiddle = 90, kTop = 8;  // on its plate
  number_->SetDigit(left);
  number_->SetPosition(kMiddle - number_->width() / 2, kTop);
  number_->Snap();
}

}  // namespace hud
