#include "map/stage/bubble.h"

#include <algorithm>

namespace map {

using platform::draw2d::Tween, platform::draw2d::Transition;

Bubble::Bubble(baseMap& panel, const char* key)
    : panel_(panel), key_(key), back_(PictureOf(panel.maker(), "bubble_level")) {
  Add(back_);
}

Ref<Bubble> Bubble::Make(baseMap& panel, const char* key, bool touches) {
  const auto bubble = MakeRef<Bubble>(panel, key);
  panel.AddItem(bubble, key,
                Value::Record({{"event", touches}, {"stopEvent", touches}, {"evtPow", 10}}));
  panel.SetShown({key}, false);
  return bubble;
}

Bubble::~Bubble() {
  if (fade_) fade_->Stop();
}

void Bubble::Say(const Ref<Node>& what) {
  if (what_) what_->RemoveFromParent();
  what_ = what;
  constexpr double kTail = 24;  // below what it says
  what->SetPosition((back_->width() - what->width()) / 2,
                    (back_->height() - kTail - what->height()) / 2);
  Add(what);
}

void Bubble::ShowOver(const imageIcon& icon, int column) {
  constexpr double kRight = 28, kAbove = 2, kTop = 5, kMirrored = 150;
  constexpr int kLastColumn = 3;
  const bool mirrored = column == kLastColumn;
  const Point corner = parent()->ToLocal(icon.ToStage({0, 0}));
  back_->SetScaleX(mirrored ? -1 : 1);
  back_->SetX(mirrored ? back_->width() : 0);
  ShowAt(corner.x + kRight - (mirrored ? kMirrored : 0),
         std::max(corner.y - back_->height() - kAbove, kTop));
}

void Bubble::ShowBehind(const imageIcon& last) {
  constexpr double kAside = 16, kRightmost = 440;  // in the section
  const double x = std::min(last.x() + last.frame().width + kAside, kRightmost);
  const Point at = parent()->ToLocal(last.parent()->ToStage({x, last.y()}));
  ShowAt(at.x, at.y);
}

void Bubble::ShowAt(double x, double y) {
  panel_.Set(key_, {{"x", x}, {"y", y}, {"noResetBase", true}, {"visible", true}});
  Snap();
  SetAlpha(1);
  if (fade_) fade_->Stop();
  fade_ = MakeRef<Tween>(Ref<Node>(this), 0.5, Transition::Linear);
  fade_->delay = 2;
  fade_->Lead("alpha", 0);
  fade_->onComplete = {this, &Bubble::Hide};  // or it would keep touches from what lies below
  fade_->Start(platform::draw2d::AnimationClock::OfApplication());
}

void Bubble::Hide() {
  if (fade_) fade_->Stop();
  panel_.SetShown({key_}, false);
}

}  // namespace map
