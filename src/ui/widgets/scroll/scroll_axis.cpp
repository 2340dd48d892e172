#include "ui/widgets/scroll/scroll_axis.h"

#include <cmath>

namespace ui {

namespace {

constexpr double kHeldBack = 0.5;      // of an overshoot, while a finger holds it
constexpr double kSlowestFlick = 3;    // a slower one counts as none
constexpr double kFriction = 2.208;    // lost in each step
constexpr double kPullBack = 14.72;    // gained in each step towards the end that was passed
constexpr double kFastOvershoot = 20;  // a faster one keeps only one part in `kPullBack`
constexpr double kStill = 0.1;

double Finite(double number) { return std::isfinite(number) ? number : 0; }

}  // namespace

void ScrollAxis::SetContent(double length, double zero) {
  content_ = Finite(length);
  start_ = Finite(zero);
}

void ScrollAxis::SetWindow(double length) { window_ = Finite(length); }

void ScrollAxis::SetPosition(double position) { position_ = Finite(position); }

double ScrollAxis::range() const { return std::abs(content_ - window_); }

double ScrollAxis::overshoot() const {
  if (position_ > start()) return position_ - start();
  if (position_ < end()) return position_ - end();
  return 0;
}

double ScrollAxis::fraction() const { return range() > 0 ? (start() - position_) / range() : 0; }

void ScrollAxis::Press() {
  if (overshoot() > 0) position_ = start();
  pressed_ = position_;
  lastWay_ = formerWay_ = 0;
}

double ScrollAxis::Drag(double way) {
  way -= overshoot() * kHeldBack;
  formerWay_ = lastWay_;
  lastWay_ = pressed_ + way - position_;
  position_ = pressed_ + way;
  return way;
}

void ScrollAxis::Release() {
  speed_ = (lastWay_ + formerWay_) / 2;
  if (std::abs(speed_) < kSlowestFlick) speed_ = 0;
  if (overshoot() != 0) speed_ /= 2;
  flick_ = speed_ > 0 ? 1 : speed_ < 0 ? -1 : 0;
}

bool ScrollAxis::Coast() {
  const double passed = overshoot();
  double loss = kFriction * flick_;
  if (passed != 0) {
    const int side = passed > 0 ? 1 : -1;
    loss = kPullBack * side;
    if (speed_ * side > kFastOvershoot) speed_ /= kPullBack;
  }
  if (loss == 0) speed_ = 0;
  speed_ -= loss;
  position_ += speed_;

  // The next step would carry it back over the end that it had passed.
  if (passed > 0 && flick_ >= 0 && position_ + speed_ < start()) {
    position_ = start();
    return false;
  }
  if (passed < 0 && flick_ <= 0 && position_ + speed_ > end()) {
    position_ = end();
    return false;
  }
  return passed != 0 || speed_ * flick_ > kStill;
}

}  // namespace ui
