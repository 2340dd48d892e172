#include "base/time/frames.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/events/guarded.h"
#include "base/time/timers.h"

namespace base {

class Frames::Listener final : public Task {
 public:
  Listener(int wait, int every, Callback<> call)
      : wait_(wait), every_(every), call_(std::move(call)) {}

  void OnFrame() {
    if (!active() || --wait_ > 0) return;
    wait_ = every_;
    Guarded("frame listener", call_);
    if (every_ == 0 || !call_) Cancel();  // also when its object is gone
  }

 private:
  void OnCancel() override { call_ = {}; }

  int wait_;   // frames until the next call
  int every_;  // 0 = once
  Callback<> call_;
};

Frames::Frames(Clock& clock, Timers& timers) : clock_(clock), timers_(timers), start_(clock.now()) {
  clock_.Attach(*this);
}

Frames::~Frames() {
  clock_.Detach(*this);
  for (const auto& listener : std::exchange(listeners_, {})) listener->Cancel();
}

Handle<> Frames::AfterFrames(int frames, Callback<> call) {
  return Listen(frames, 0, std::move(call));
}

Handle<> Frames::EveryFrames(int frames, Callback<> call) {
  return Listen(frames, std::max(frames, 1), std::move(call));
}

Handle<> Frames::Listen(int wait, int every, Callback<> call) {
  listeners_.push_back(MakeRef<Listener>(wait, every, std::move(call)));
  return Ref<Task>(listeners_.back());
}

double Frames::nextDue() const { return start_ + static_cast<double>(next_) * 1000 / kRate; }

void Frames::Run() {
  if (running_) throw std::logic_error("a frame inside a frame");
  const double late = std::max(0.0, clock_.now() - nextDue());
  const auto missed = static_cast<std::int64_t>(late / kFrameMs);
  next_ += missed + 1;
  running_ = true;
  for (std::int64_t i = std::min<std::int64_t>(missed, kMostMadeUp); i >= 0; --i) RunFrame();
  running_ = false;
}

void Frames::RunFrame() {
  const auto run = [](const char* name, const std::function<void()>& phase) {
    if (phase) Guarded(name, phase);
  };
  ++clock_.frame_;
  run("input", input);
  timers_.Run();
  CallListeners();
  run("world", world);
  run("stages", stages);
  Graveyard::Drain();
}

void Frames::CallListeners() {
  const std::size_t count = listeners_.size();  // who joins meanwhile waits for the next frame
  for (std::size_t i = 0; i < count; ++i) {
    const Ref<Listener> listener = listeners_[i];
    listener->OnFrame();
  }
  std::erase_if(listeners_, [](const auto& listener) { return !listener->active(); });
}

}  // namespace base
