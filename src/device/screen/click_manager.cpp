/*
 * Turns pointer events into clicks for the registered handlers. `OnPointer` sorts the fingers into
 * `points_`, which are reported, and `resting_`, which are down but left out. `Take` lets a finger
 * in and drops those that rest; `Tell` works out place and distance and calls the handlers.
 */
#include "device/screen/click_manager.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"
#include "base/numbers/rounding.h"

namespace device {

using platform::app::PointerPhase;

void ClickManager::Init() {
  if (listener_.active()) return;
  listener_ =
      pointers_.Listen(platform::app::PointerStep::Classic, {this, &ClickManager::OnPointer});
}

void ClickManager::AddHandler(const Handler& handler) {
  const auto known = std::ranges::find(handlers_, handler, &Entry::handler);
  if (known == handlers_.end()) {
    handlers_.push_back({handler, true});
  } else {
    known->enabled = true;
  }
}

void ClickManager::DltHandler(const Handler& handler) {
  const auto known = std::ranges::find(handlers_, handler, &Entry::handler);
  // Switched off, not erased, so the places in the list hold even while `Tell` walks through it.
  if (known != handlers_.end()) known->enabled = false;
}

bool ClickManager::HasHandler(const Handler& handler) const {
  return std::ranges::find(handlers_, handler, &Entry::handler) != handlers_.end();
}

// How far one has come towards the place of the other.
double ClickManager::Approach(const Point& one, const Point& other) {
  const double x = other.fromX - one.fromX, y = other.fromY - one.fromY;
  const double apart = std::hypot(x, y);
  if (apart == 0) return 0;
  // The part of its way that points at the other's starting place. From (0, 0) to (30, 0), with
  // the other from (100, 0), it is 3000 / 100 = 30; moving away makes it negative.
  return ((one.x - one.fromX) * x + (one.y - one.fromY) * y) / apart;
}

// It begins, or it has rested and moves again.
bool ClickManager::Comes(const platform::app::PointerEvent& event) const {
  if (event.phase == PointerPhase::Began) return true;
  return event.phase == PointerPhase::Moved && resting_.contains(event.id) &&
         !pointers_.rests(event.id);
}

void ClickManager::Take(Point finger) {
  resting_.erase(finger.id);
  // Drops the resting points and any old entry of this finger, which then joins at the end. The
  // order matters, as `Tell` measures between the first two.
  std::erase_if(points_, [&](const Point& point) {
    const bool rests = pointers_.rests(point.id);
    if (rests) resting_.insert(point.id);
    return rests || point.id == finger.id;
  });
  points_.push_back(finger);
  Tell(EvtBegin, finger);
}

void ClickManager::OnPointer(platform::app::PointerEvent& event) {
  const Point at{event.id, base::Cut(event.game.x), base::Cut(event.game.y)};
  if (Comes(event)) return Take(at);
  // A resting finger is not in `points_`, so lifting it ends below without a report.
  if (event.ends()) resting_.erase(at.id);
  const auto known = std::ranges::find(points_, at.id, &Point::id);
  if (known == points_.end()) return;
  if (event.phase == PointerPhase::Moved) {
    known->x = at.x;
    known->y = at.y;
    return Tell(EvtMove, at);
  }
  // Erased before telling, since what is left decides between an end and a new beginning.
  points_.erase(known);
  Tell(points_.empty() ? EvtEnd : EvtBegin, at);
}

void ClickManager::Tell(std::string_view type, Point last) {
  if (type != EvtMove) {
    // A finger came or went, so ways are measured anew: `fromX` and `fromY` are left out here and
    // default to the present place.
    for (Point& point : points_) point = {point.id, point.x, point.y};
  }
  const Point first = points_.empty() ? last : points_[0];
  Click click{type, first.x, first.y, 0};
  if (points_.size() > 1) {
    const Point second = points_[1];
    click.x = (first.x + second.x) / 2;
    click.y = (first.y + second.y) / 2;
    click.distance = std::hypot(second.x - first.x, second.y - first.y);
    // The smaller of the two ways, so both must move: 30 and 0 give 0.
    click.closer = std::min(Approach(first, second), Approach(second, first));
  }
  // Handlers added during the round wait for the next one.
  const std::size_t count = handlers_.size();
  for (std::size_t i = 0; i < count; ++i) {
    // A copy, because a handler that adds another may move the list in memory. Read at its turn,
    // it also shows whether an earlier handler has disabled it.
    const Entry entry = handlers_[i];
    if (entry.enabled) base::Guarded("touch handler", [&] { entry.handler(click); });
  }
}

}  // namespace device
