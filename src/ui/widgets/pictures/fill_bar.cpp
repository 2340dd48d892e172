/*
 * Draws a bar from a rounded ground and a fill that lies inside it by a margin. The constructor
 * only places the two; SetRatio gives them their sizes.
 */
#include "ui/widgets/pictures/fill_bar.h"

#include <algorithm>

#include "ui/pictures/sl_texture_atlas.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

constexpr double kHigh = 28, kRadius = 14;

base::Ref<GridImage> Rounded(SLUIMaker& maker, std::string_view name, double margin) {
  // The ground's corners grow with its margin, so the middle part is kLong - 28 wide for both
  // pictures.
  const double radius = kRadius + margin;
  const platform::draw2d::Rect middle{radius, 0, FillBar::kLong + 2 * margin - 2 * radius,
                                      kHigh + 2 * margin};
  return base::MakeRef<GridImage>(maker.atlas.GetTexture(name), middle);
}

}  // namespace

FillBar::FillBar(SLUIMaker& maker, std::string_view fill, bool groundFollows, double length)
    : ground_(Rounded(maker, "bar_back", kMargin)),
      fill_(Rounded(maker, fill, 0)),
      groundFollows_(groundFollows),
      length_(length) {
  fill_->SetPosition(kMargin, kMargin);
  Add(ground_);
  Add(fill_);
}

void FillBar::SetRatio(double ratio) {
  ratio = std::clamp(ratio, 0.0, 1.0);
  // Both round ends need room: at length 200 and ratio 0.05 the fill would be 10 wide and gets 28.
  const double filled = std::max(length_ * ratio, 2 * kRadius);
  fill_->SetVisible(ratio > 0);
  fill_->Resize(filled, kHigh);
  ground_->Resize((groundFollows_ ? filled : length_) + 2 * kMargin, kHigh + 2 * kMargin);
}

double FillBar::end() const { return fill_->x() + (fill_->visible() ? fill_->width() : 0); }

}  // namespace ui
