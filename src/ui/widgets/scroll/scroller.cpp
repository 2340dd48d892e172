#include "ui/widgets/scroll/scroller.h"

#include <algorithm>
#include <stdexcept>

namespace ui {

using platform::draw2d::Point;

void Scroller::SetType(int type) {
  if (type < 1 || type > 3) {
    throw std::invalid_argument("Type must be 1, 2, or 1 | 2 (eg. 3)");
  }
  type_ = type;
}

void Scroller::Press(Point finger) {
  if (coasts()) {
    x.SetPosition(shown_.x);
    y.SetPosition(shown_.y);
  }
  Stop();
  x.Press();
  y.Press();
  pressed_ = finger;
}

void Scroller::Drag(Point finger) {
  if (scrolls(VERTICAL)) onMove(y.Drag(finger.y - pressed_.y));
  if (scrolls(HORIZONTAL)) onMove(x.Drag(finger.x - pressed_.x));
}

void Scroller::Release() {
  x.Release();
  y.Release();
  xCoasts_ = scrolls(HORIZONTAL);
  yCoasts_ = scrolls(VERTICAL);
  stepAt_ = time_.clock.now();
  steps_ = time_.timers.Every(ScrollAxis::kTickMs, {this, [this] { Step(); }});
}

void Scroller::Stop() {
  steps_.Cancel();
  xCoasts_ = yCoasts_ = false;
}

void Scroller::Step() {
  stepAt_ += ScrollAxis::kTickMs;
  Step(y, yCoasts_);
  Step(x, xCoasts_);
  if (!xCoasts_ && !yCoasts_) steps_.Cancel();
}

// Whoever hears of it may stop the list, or set it going again.
void Scroller::Step(ScrollAxis& axis, bool& coasts) {
  if (!coasts) return;
  const auto run = steps_.task();
  const bool goesOn = axis.Coast();
  onMove(axis.speed());
  if (goesOn || steps_.task() != run) return;
  coasts = false;
  onEnd();
}

Point Scroller::Show() { return shown_ = {PlaceOf(x, xCoasts_), PlaceOf(y, yCoasts_)}; }

// On the way to the next step. Timers may come a little late: then it goes on beyond it.
double Scroller::PlaceOf(const ScrollAxis& axis, bool coasts) const {
  if (!coasts) return axis.position();
  ScrollAxis next = axis;
  const double latest = next.Coast() ? 1 + base::Timers::kPassMs / ScrollAxis::kTickMs : 1;
  const double share = (time_.clock.now() - stepAt_) / ScrollAxis::kTickMs;
  return axis.position() + (next.position() - axis.position()) * std::clamp(share, 0.0, latest);
}

}  // namespace ui
