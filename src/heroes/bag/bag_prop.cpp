#include "heroes/bag/bag_prop.h"

namespace heroes {

BagProp::BagProp(ui::SLUIMaker& maker)
    : picture_(MakeRef<UrlImage>(maker, Rect{8, 7, 64, 64})),
      lock_(PictureAt(maker, "clock", {23, 14, 34, 41})),
      num_(LineAt({0, 50, 76, 28}, 24, kDigits, 0xFFFFFF, HAlign::Right)) {
  Add(PictureAt(maker, "cell_all", {0, 0, 80, 80}));
  Add(picture_);
  Add(lock_);
  Add(num_);
}

void BagProp::Show(int picture, int count, bool locked) {
  lock_->SetVisible(locked);
  num_->SetVisible(count > 0);
  num_->SetText(std::to_string(count));
  picture_->Show(count > 0 ? PropPicUrl(picture) : "");
}

}  // namespace heroes
