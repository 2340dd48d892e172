#include "platform/app/input/pointer.h"

#include <cmath>

#include "platform/app/device.h"

namespace platform::app {
namespace {

constexpr double kRestMs = 500;
constexpr double kTrembleMm = 5, kInchMm = 25.4;

constexpr int kStepPriorities = 1'000'000;  // room for the priorities inside one step

SurfacePoint Whole(SurfacePoint point) { return {std::trunc(point.x), std::trunc(point.y)}; }
GamePoint Whole(GamePoint point) { return {std::trunc(point.x), std::trunc(point.y)}; }

}  // namespace

base::Handle<> Pointers::Listen(PointerStep step, base::Callback<PointerEvent&> listener,
                                int priority) {
  const bool claimable = step >= PointerStep::MainStage;
  const auto call = [listener, claimable](base::Event& event) {
    auto& pointer = static_cast<PointerEvent&>(event);
    if (!(claimable && pointer.claimed)) listener(pointer);
  };
  return Listen("pointer", call, priority - static_cast<int>(step) * kStepPriorities);
}

GamePoint Pointers::gamePosition() const { return Whole(surface_.ToGame(position_)); }

bool Pointers::rests(int id) const {
  const auto finger = down_.find(id);
  return finger != down_.end() && clock_.now() - finger->second.since >= kRestMs;
}

void Pointers::Press(int id, SurfacePoint at) {
  down_[id] = {at, at, clock_.now()};
  Send(PointerPhase::Began, id, at);
}

void Pointers::Move(int id, SurfacePoint at) {
  const auto pressed = down_.find(id);
  if (pressed == down_.end()) return Send(PointerPhase::Hover, id, at);
  Finger& finger = pressed->second;
  finger.at = at;
  const double way = std::hypot(at.x - finger.still.x, at.y - finger.still.y);
  if (way >= facts_.dpi / kInchMm * kTrembleMm) finger = {at, at, clock_.now()};
  Send(PointerPhase::Moved, id, at);
}

void Pointers::Release(int id, SurfacePoint at) { End(PointerPhase::Ended, id, at); }

void Pointers::CancelAll() {
  while (!down_.empty()) {
    const auto [id, finger] = *down_.begin();
    End(PointerPhase::Cancelled, id, finger.at);
  }
}

void Pointers::End(PointerPhase phase, int id, SurfacePoint at) {
  if (!down_.erase(id)) return;
  Send(phase, id, at);
  claimed_.erase(id);
}

void Pointers::Leave() {
  if (down_.empty()) Dispatch("left");
}

void Pointers::Wheel(double notches) { Dispatch("wheel", notches); }

void Pointers::Send(PointerPhase phase, int id, SurfacePoint at) {
  position_ = Whole(at);
  PointerEvent event(phase, id);
  event.surface = position_;
  event.game = gamePosition();
  event.time = clock_.now();
  event.claimed = claimed_.contains(id);
  Dispatch(event);
  if (event.claimed) claimed_.insert(id);
}

}  // namespace platform::app
