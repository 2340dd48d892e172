#include "platform/app/input/pointer.h"

#include <cmath>

namespace platform::app {
namespace {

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

void Pointers::Press(int id, SurfacePoint at) {
  down_[id] = at;
  Send(PointerPhase::Began, id, at);
}

void Pointers::Move(int id, SurfacePoint at) {
  const auto pressed = down_.find(id);
  if (pressed == down_.end()) return Send(PointerPhase::Hover, id, at);
  pressed->second = at;
  Send(PointerPhase::Moved, id, at);
}

void Pointers::Release(int id, SurfacePoint at) {
  if (!down_.erase(id)) return;
  Send(PointerPhase::Ended, id, at);
  claimed_.erase(id);
}

void Pointers::ReleaseAll() {
  while (!down_.empty()) {
    const auto [id, at] = *down_.begin();
    Release(id, at);
  }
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
