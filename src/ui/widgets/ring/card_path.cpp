#include "ui/widgets/ring/card_path.h"

#include <algorithm>
#include <cmath>

#include "ui/widgets/ring/sl_card_math.h"

namespace ui {

using platform::draw2d::Point;

namespace {

double Distance(Point a, Point b) { return std::hypot(b.x - a.x, b.y - a.y); }

}  // namespace

SLCardShowData SLCardShowData::Between(const SLCardShowData& other, double share) const {
  return {.centre = centre + (other.centre - centre) * share,
          .scale = scale + (other.scale - scale) * share,
          .alpha = alpha + (other.alpha - alpha) * share};
}

void CardPath::Set(std::vector<Slot> slots, Forward forward) {
  slots_ = std::move(slots);
  for (int i = 0; i < count(); ++i) {
    auto& pow = slots_[std::size_t(i)].pow;
    if (!pow) pow = 9999 - i;
  }
  forward_.scale = forward.scale;
  forward_.alpha = forward.alpha;
}

bool CardPath::bends() const {
  return std::ranges::any_of(slots_, [](const Slot& slot) { return !slot.transform.empty(); });
}

Point CardPath::direction() const {
  const Slot &first = slots_.front(), &last = slots_.back();
  return {double(SLCardMath::GetDeriction(first.x, last.x)),
          double(SLCardMath::GetDeriction(first.y, last.y))};
}

void CardPath::SetExit(double cardWidth, double cardHeight) {
  const Point onward = direction();
  forward_.centre = {slots_.front().x - onward.x * cardWidth / 2,
                     slots_.front().y - onward.y * cardHeight / 2};
}

SLCardShowData CardPath::Look(int slot) const {
  const Slot& at = (*this)[slot];
  return {.centre = {at.x, at.y}, .scale = at.scale, .alpha = at.alpha};
}

SLCardShowData CardPath::At(int slot, double phi, bool circle) const {
  const bool leaves = slot == 0 && !circle;
  const SLCardShowData before = leaves ? forward_ : Look(slot > 0 ? slot - 1 : count() - 1);
  SLCardShowData shown = Look(slot).Between(before, phi);
  const Point first = Look(0).centre;
  const double way = Distance(first, Look(count() - 1).centre);
  shown.transformScale = way > 0 ? Distance(first, shown.centre) / way : 0;
  return shown;
}

int CardPath::Neighbour(int slot, int step, bool circle) const {
  const int beside = slot + step;
  if (beside < 0) return circle ? count() - 1 : 0;
  return beside % count();
}

}  // namespace ui
