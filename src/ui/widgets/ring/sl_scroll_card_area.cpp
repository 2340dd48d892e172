#include "ui/widgets/ring/sl_scroll_card_area.h"

#include <algorithm>
#include <cmath>

#include "base/numbers/rounding.h"
#include "platform/draw2d/tree/stage.h"

namespace ui {

using platform::draw2d::Touch;
using platform::draw2d::TouchEvent;
using platform::draw2d::TouchPhase;
namespace event = platform::draw2d::event;

namespace {

constexpr double kMostCards = 1;     // of one drag, and of a frame that turns the ring
constexpr double kTapTime = 50;      // ms: a shorter touch taps, however far it moves
constexpr int kMomentumFrames = 15;  // until it is used up
constexpr double kLeastSpeed = 0.05, kMostSpeed = 1;  // cards a frame

double Length(Point way) { return std::hypot(way.x, way.y); }

}  // namespace

void SLScrollCardArea::Init(double cardWidth, double cardHeight, int slots, bool autoFit) {
  CardRing::Init(cardWidth, cardHeight, slots);
  autoFit_ = autoFit;
  Listen(event::kFrame, {this, [this](base::Event&) { OnFrame(); }});
}

void SLScrollCardArea::OnAdded() {
  touches_.Own(stage()->root->Listen(event::kTouch, {this, &SLScrollCardArea::OnTouches}));
}

void SLScrollCardArea::OnRemoved() {
  touches_.Clear();
  finger_.reset();
}

void SLScrollCardArea::Dispose() {
  finger_.reset();
  momentum_.reset();
  turn_.reset();
  startMoveCall = {};
  moveEndCall = clickCardcall = {};
  noDirectionCall = {};
  CardRing::Dispose();
}

// ---- Touches

void SLScrollCardArea::SetEventState(bool on) {
  takesTouches_ = on;
  if (!on && finger_) Lose();
}

void SLScrollCardArea::OnTouches(base::Event& event) {
  for (const Touch& touch : TouchEvent::Of(event).touches) OnTouch(touch);
}

void SLScrollCardArea::OnTouch(const Touch& touch) {
  if (!takesTouches_ || turn_) return;
  if (touch.phase == TouchPhase::Began && !finger_) return Begin(touch);
  if (!finger_ || finger_->id != touch.id) return;
  finger_->now = touch.position;
  if (touch.phase == TouchPhase::Moved) Drag();
  if (touch.phase == TouchPhase::Ended) LetGo(touch.time);
  if (touch.phase == TouchPhase::Cancelled) Lose();
}

void SLScrollCardArea::Begin(const Touch& touch) {
  if (eventArea && !eventArea->Contains(touch.position)) return;
  const auto display = DisplayAt(ToLocal(touch.position));
  finger_ = {.id = touch.id,
             .start = touch.position,
             .now = touch.position,
             .began = touch.time,
             .index = firstCardIndex(),
             .slot = display ? display->slot : resetFirstIndex};
  momentum_.reset();
  startTold_ = false;
  if (careDirection == -1 && !path().empty()) {
    careDirection = GetDirection(startX, startY, endX, endY);
  }
}

Point SLScrollCardArea::Moved() const { return ToLocal(finger_->now) - ToLocal(finger_->start); }

void SLScrollCardArea::Drag() {
  const Point moved = Moved();
  if (Length(moved) < toleranceNum || path().empty()) return;
  const bool across = careDirection == HORIZONTAL;
  if (!finger_->direction) {
    finger_->direction = GetDirection(0, 0, moved.x, moved.y);
    if (finger_->direction != careDirection)
      noDirectionCall((across ? moved.y : moved.x) < 0 ? -1 : 1);
  }
  if (!finger_ || finger_->direction != careDirection) return;
  const double way = across ? moved.x : moved.y;
  if (finger_->oneCard < 0) finger_->oneCard = WayOfOneCard(way < 0);
  owesEnd_ = true;
  TellStart();
  if (!finger_ || finger_->oneCard == 0) return;
  const Point along = path().direction();
  const double cards = -way * (across ? along.x : along.y) / finger_->oneCard;
  SetFirstCardIndex(finger_->index + std::clamp(cards, -kMostCards, kMostCards));
  RefreshShowCards();
}

// To the slot on that side, from the one that the finger has come down on; where a row ends, to the
// slot on the other side.
double SLScrollCardArea::WayOfOneCard(bool back) const {
  const auto way = [this](int step) {
    const int slot = std::clamp(finger_->slot, 0, path().count() - 1);
    const int beside = path().Neighbour(slot, step, circle);
    const Point from = path().At(slot, phi(), circle).centre;
    const Point to = path().At(beside, phi(), circle).centre;
    return std::abs(careDirection == HORIZONTAL ? to.x - from.x : to.y - from.y);
  };
  const double there = way(back ? -1 : 1);
  return there > 0 ? there : way(back ? 1 : -1);
}

void SLScrollCardArea::LetGo(double time) {
  const bool taps = time - finger_->began < kTapTime || Length(Moved()) < toleranceNum;
  const Point at = ToLocal(finger_->now);
  SetMomentum();
  finger_.reset();
  Rest();
  if (taps) Tap(at);
}

void SLScrollCardArea::Lose() {
  finger_.reset();
  Rest();
}

void SLScrollCardArea::Tap(Point own) {
  const auto display = DisplayAt(own);
  if (!display) return;
  if (display != at(count() - 1)) {
    return MoveNowshowToValue(base::Cut(firstCardIndex()) + display->slot - resetFirstIndex);
  }
  if (const auto card = SelectedCard()) card->Callback();
}

// Nothing holds the cards and they do not coast any more.
void SLScrollCardArea::Rest() {
  if (momentum_) return;
  const double index = firstCardIndex();
  if (index != std::floor(index)) {
    if (autoFit_) MoveNowshowToValue(base::RoundInt(index));
  } else if (owesEnd_) {
    TellEnd();
  }
}

// ---- Motion

void SLScrollCardArea::OnFrame() {
  if (finger_) Sample();
  if (momentum_) Coast();
  if (turn_) TurnOn();
}

void SLScrollCardArea::Sample() {
  if (finger_->direction != careDirection) return;
  finger_->formerSample = finger_->sample;
  finger_->sample = ToLocal(finger_->now);
}

void SLScrollCardArea::SetMomentum() {
  if (moveOnceOneCard || !finger_->formerSample || finger_->oneCard <= 0) return;
  const Point moved = *finger_->sample - *finger_->formerSample, along = path().direction();
  const double way = careDirection == HORIZONTAL ? moved.x * along.x : moved.y * along.y;
  if (way == 0) return;
  const double speed =
      std::clamp(Length(moved) / (path().count() * finger_->oneCard), kLeastSpeed, kMostSpeed);
  momentum_ = {.start = speed, .speed = speed, .direction = way > 0 ? -1 : 1};
}

void SLScrollCardArea::Coast() {
  auto& [start, speed, frame, direction] = *momentum_;
  if (speed <= kLeastSpeed) {
    momentum_.reset();
    return Rest();
  }
  const double share = double(frame) / kMomentumFrames;
  speed = start * (1 - share * share);
  ++frame;
  SetFirstCardIndex(firstCardIndex() + direction * speed);
  if (firstCardIndex() <= 0 || firstCardIndex() >= cards() - 1) speed = 0;
  RefreshShowCards();
}

void SLScrollCardArea::MoveNowshowToValue(int target, bool animated, int direction) {
  TellStart();
  if (!cards()) return;
  target = std::max(target, -resetFirstIndex);
  if (!circle) target = std::min(target, cards() - resetFirstIndex - 1);
  finger_.reset();
  momentum_.reset();
  turn_.reset();
  const double from = firstCardIndex();
  if (!animated) {
    SetLastFirstIndex(target);
    SetFirstCardIndex(target);
    RefreshShowCards();
    return TellEnd();
  }
  if (circle && (target - from) * direction < 0) target += direction * cards();
  turn_ = {.at = from, .target = target, .direction = target > from ? 1 : -1};
}

void SLScrollCardArea::TurnOn() {
  constexpr double kClose = 1e-6;
  auto& [at, target, direction] = *turn_;
  const bool tooFast = MoveStartSpeed > kMostCards;
  if (!tooFast) at += MoveStartSpeed * direction;
  if (tooFast || (target - at) * direction < kClose) {
    SetFirstCardIndex(base::RoundInt(at));
    turn_.reset();
    RefreshShowCards();
    if (autoFit_) TellEnd();
  } else {
    SetFirstCardIndex(at);
    RefreshShowCards();
  }
}

// ---- What others hear and ask

void SLScrollCardArea::TellStart() {
  if (!std::exchange(startTold_, true)) startMoveCall();
}

void SLScrollCardArea::TellEnd() {
  owesEnd_ = false;
  if (const auto card = SelectedCard()) moveEndCall(card->name);
}

std::optional<Rect> SLScrollCardArea::GetCardArea() const {
  const auto card = SelectedCard();
  if (turn_ || !card) return {};
  const auto display = DisplayOf(card);
  const Rect own =
      display ? Rect{display->x(), display->y(), display->width(), display->height()} : Rect();
  return MatrixTo().Extent(own);
}

int SLScrollCardArea::GetDirection(double x1, double y1, double x2, double y2) {
  return x1 == x2 || std::abs(y2 - y1) >= std::abs(x2 - x1) ? VERTICAL : HORIZONTAL;
}

}  // namespace ui
