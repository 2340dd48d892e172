#include "map/parts/container.h"

#include "ui/pictures/sl_texture_atlas.h"

namespace map {

using platform::draw2d::Image;

namespace {

constexpr double kWide = 640, kTall = 125, kTitleX = 8, kTitleY = 20, kLow = 60;

}  // namespace

container::container(ui::SLUIMaker& maker, Text title)
    : back_(PanelOf(maker, "back_light_all", kWide, kTall)), title_(PictureOf(maker, title)) {
  title_->SetPosition(kTitleX, kTitleY);
  Add(back_);
  Add(title_);
}

void container::setBackH(double height) {
  back_->SetHeight(height);
  title_->SetY(height < kLow ? 0 : kTitleY);
}

Ref<Image> PictureOf(ui::SLUIMaker& maker, Text name) {
  return MakeRef<Image>(maker.atlas.GetTexture(name));
}

}  // namespace map
