#include "core/guide/guide_arrow.h"

#include <cmath>
#include <numbers>

namespace core {

using platform::draw2d::Point;
using platform::draw2d::Rect;

GuideArrow::Side GuideArrow::SideFor(const Rect& rect, Point stage, int gesture, double length) {
  switch (gesture) {  // a swipe begins at the arrow's side
    case kSwipeLeft:
      return kRight;
    case kSwipeRight:
      return kLeft;
    case kSwipeDown:
      return kBelow;
    case kSwipeUp:
      return kAbove;
    default:
      break;
  }
  if (rect.y > length) return kAbove;
  if (stage.x - rect.right() > length) return kRight;
  return stage.y - rect.bottom() > length ? kBelow : kLeft;
}

void GuideArrow::ShowArrow(const Rect& rect, platform::draw2d::Container& ctn, Point stage,
                           int gesture) {
  HideArrow();
  swipes_ = gesture != kTap;
  arrowSp_ = library_.Make(swipes_ ? "arrow_guide_big" : "arrow_guide");
  if (!arrowSp_) return;
  // The picture points to the left; it stands and turns at its tip.
  struct Look {
    double degrees, x, y;  // the edge's middle, as shares of the target
    int away;              // the way from the target
  };
  constexpr Look kLooks[] = {{-90, 0.5, 0, -1}, {0, 1, 0.5, 1}, {90, 0.5, 1, 1}, {180, 0, 0.5, -1}};
  const Side side = SideFor(rect, stage, gesture, arrowSp_->width());
  const Look& look = kLooks[side];
  arrowSp_->SetPivotY(arrowSp_->height() / 2);
  arrowSp_->SetDegrees(look.degrees);
  arrowSp_->SetPosition(rect.x + rect.width * look.x, rect.y + rect.height * look.y);
  arrowSp_->touchable = false;
  across_ = side == kRight || side == kLeft;
  from_ = across_ ? arrowSp_->x() : arrowSp_->y();
  to_ =
      swipes_ ? from_ - look.away * (across_ ? rect.width : rect.height) : from_ + look.away * LEN;
  num_ = 0;
  ctn.Add(arrowSp_);
  arrowSp_->Listen(platform::draw2d::event::kFrame, {this, [this](base::Event&) { Swing(); }});
}

// To and fro for a tap; for a swipe only there, and again from the beginning.
void GuideArrow::Swing() {
  num_ += SPD;
  const int turn = num_ % (swipes_ ? 180 : 360);
  const double swing = (1 - std::cos(turn * std::numbers::pi / 180)) / 2;  // 0 to 1 and back
  const double share = swipes_ ? swing : 1 - swing;
  const double place = from_ + (to_ - from_) * share;
  across_ ? arrowSp_->SetX(place) : arrowSp_->SetY(place);
  if (swipes_ && turn == 0) arrowSp_->Snap();
}

void GuideArrow::HideArrow() {
  if (arrowSp_) arrowSp_->Dispose();
  arrowSp_ = {};
}

}  // namespace core
