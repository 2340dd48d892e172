#include "heroes/role/role_bar.h"

#include <algorithm>

#include "common/record_tree.h"

namespace heroes {

namespace {

constexpr double kLong = 432, kHigh = 28, kRadius = 14, kMargin = 4;
constexpr int kCounting = 30;  // frames

Ref<ui::GridImage> Rounded(ui::SLUIMaker& maker, Text name, double margin) {
  const double radius = kRadius + margin;
  const Rect middle{radius, 0, kLong + 2 * margin - 2 * radius, kHigh + 2 * margin};
  return MakeRef<ui::GridImage>(maker.atlas.GetTexture(name), middle);
}

}  // namespace

FillBar::FillBar(ui::SLUIMaker& maker, Text fill, bool groundFollows)
    : ground_(Rounded(maker, "bar_back", kMargin)),
      fill_(Rounded(maker, fill, 0)),
      groundFollows_(groundFollows) {
  fill_->SetPosition(kMargin, kMargin);
  Add(ground_);
  Add(fill_);
}

void FillBar::SetRatio(double ratio) {
  ratio = std::clamp(ratio, 0.0, 1.0);
  const double length = std::max(kLong * ratio, 2 * kRadius);
  fill_->SetVisible(ratio > 0);
  fill_->Resize(length, kHigh);
  ground_->Resize((groundFollows_ ? length : kLong) + 2 * kMargin, kHigh + 2 * kMargin);
}

RoleBar::RoleBar(ui::SLUIMaker& maker, Text fill, Text icon)
    : bar_(MakeRef<FillBar>(maker, fill, true)),
      value_(LineAt({30, 0, 90, 36}, 30, kDigits, 0xFFFFFF, HAlign::Left)),
      bonus_(LineAt({90, 2, 90, 34}, 25, kDigits, 0xDCFF9E, HAlign::Left)) {
  Add(bar_);
  Add(PictureAt(maker, icon, {-34, -8, 52, 52}));
  Add(value_);
  Add(bonus_);
}

void RoleBar::Show(const Worth& worth, double start, double top) {
  frames_.Cancel();
  shown_ = worth;
  start_ = start;
  top_ = top;
  Draw();
}

void RoleBar::CountTo(const Worth& worth, double start, double top) {
  from_ = shown_;
  to_ = worth;
  start_ = start;
  top_ = top;
  frame_ = 0;
  if (!frames_.active()) {
    frames_ = Listen(platform::draw2d::event::kFrame, {this, &RoleBar::OnFrame});
  }
}

void RoleBar::OnFrame(base::Event&) {
  const double part = double(++frame_) / kCounting;
  shown_ = {from_.value + (to_.value - from_.value) * part,
            from_.bonus + (to_.bonus - from_.bonus) * part};
  if (frame_ >= kCounting) frames_.Cancel();
  Draw();
}

void RoleBar::Draw() {
  constexpr double kGap = 8;
  value_->SetText(std::to_string(int(shown_.value)));
  bonus_->SetText(int(shown_.bonus) != 0 ? "+" + std::to_string(int(shown_.bonus)) : "");
  bonus_->SetX(value_->x() + value_->textWidth() + kGap);
  const double ratio = top_ > 0 ? (shown_.value + shown_.bonus - start_) / top_ : 0;
  bar_->SetRatio(common::recalculateRatioVal(ratio));
}

}  // namespace heroes
