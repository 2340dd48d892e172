// frames.h
// The application advances 30 times a second, whatever the display does. `Frames` runs one fixed
// row of phases and is the only place that orders a frame:
//
//   input, due timers, frame listeners, world, stages, end (released objects are destroyed)
#pragma once

#include <functional>
#include <vector>

#include "base/events/callback.h"
#include "base/life/ref.h"
#include "base/life/scope.h"
#include "base/time/clock.h"

namespace base {

class Timers;

class Frames : public Beat {
 public:
  static constexpr int kRate = 30;  // frames a second
  static constexpr double kFrameMs = 1000.0 / kRate;
  static constexpr int kMostMadeUp = 3;  // late frames after a stall; the rest is dropped

  Frames(Clock& clock, Timers& timers);
  ~Frames() override;

  // The phases that other rooms fill; an empty one is skipped. Each is guarded.
  std::function<void()> input;
  std::function<void()> world;   // the fight world's clock ticks here
  std::function<void()> stages;  // frame events of nodes and their animation clocks

  // Frame listeners, all in one row in order of registration. 0 and 1 frames: the next frame.
  Handle<> AfterFrames(int frames, Callback<> call);
  Handle<> EveryFrame(Callback<> call) { return EveryFrames(1, std::move(call)); }
  Handle<> EveryFrames(int frames, Callback<> call);

  double nextDue() const override;
  // Runs the frame that is due, after those that are made up.
  void Run() override;

 private:
  class Listener;
  Handle<> Listen(int wait, int every, Callback<> call);
  void RunFrame();
  void CallListeners();

  Clock& clock_;
  Timers& timers_;
  Graveyard::Keeper keeper_;
  double start_;
  std::int64_t next_ = 1;  // number of the next frame since the start, dropped ones counted too
  bool running_ = false;
  std::vector<Ref<Listener>> listeners_;
};

}  // namespace base
