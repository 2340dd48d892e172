#include "hud/parts/bar.h"

#include "ui/pictures/sl_texture_atlas.h"

namespace hud {

using platform::draw2d::Rect;

Fill::Fill(const Ref<Texture>& texture, double scaleX)
    : width_(texture ? texture->width() : 0),
      height_(texture ? texture->height() : 0),
      scaleX_(scaleX),
      left_(MakeRef<Image>(texture)),
      right_(MakeRef<Image>(texture)) {
  touchable = false;
  for (const auto& half : {left_, right_}) {
    half->SetScaleX(scaleX);
    Add(half);
  }
  SetLength(1);
}

void Fill::SetLength(double share) {
  const double length = width_ * std::max(share, 0.0), half = length / 2;
  left_->SetClip(Rect{0, 0, half, height_});
  right_->SetClip(Rect{width_ - half, 0, half, height_});
  right_->SetX((length - width_) * scaleX_);
  left_->Snap();
  right_->Snap();
}

Bar::Bar(ui::SLUIMaker& maker, std::string_view picture, double share)
    : share_(share > 0 ? share : 1) {
  constexpr double kInside = 4.5, kBetween = 38.4;
  constexpr int kCuts = 4;
  touchable = false;
  Add(MakeRef<Image>(maker.atlas.GetTexture("pro_touming_201")));
  const auto back = MakeRef<Fill>(maker.atlas.GetTexture("base_bla_201"));
  back->SetLength(share_);
  Add(back);
  bar_ = MakeRef<Fill>(maker.atlas.GetTexture(picture));
  bar_->SetPosition(kInside, kInside);
  Add(bar_);
  const double end = share_ * back->width();
  for (int i = 1; i <= kCuts && i * kBetween < end; ++i) {
    const auto cut = MakeRef<Image>(maker.atlas.GetTexture("cut_line"));
    cut->SetPosition(i * kBetween, kInside);
    Add(cut);
  }
  SetPercent(1);
}

}  // namespace hud
