// timers.h
// Calls after a time. Timers are served every 10 ms, between frames too; those due at the same
// moment run in the order in which they were started. They may be started, stopped and restarted
// from any callback: nothing runs inside the starting call, and a timer started during a pass
// waits for the next one. A timer ends when the object that it calls is gone.
#pragma once

#include <cstdint>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/time/clock.h"

namespace base {

// What an `Every` timer does when it is behind by several runs.
enum class CatchUp { OnePerPass, All, None };

struct Repeat {
  int times = 0;      // 0 = endless
  double first = -1;  // ms until the first run; below 0: as the others
  CatchUp catchUp = CatchUp::OnePerPass;
};

class Timer : public Task {
 public:
  // Ends it; the same as Cancel.
  void Stop() { Cancel(); }
  // Waits its whole time again from now; also from inside its own callback, which keeps a timer
  // going that would end there. A timer that has ended or was stopped stays so.
  virtual void Restart() = 0;
  // While paused the wait stands still.
  virtual void Pause() = 0;
  virtual void Resume() = 0;
};
using TimerHandle = Handle<Timer>;

class Timers : public Beat {
 public:
  static constexpr double kPassMs = 10;

  explicit Timers(Clock& clock);
  ~Timers() override;

  // Once, after `ms`; 0, 1 and negative: in the next pass.
  TimerHandle After(double ms, Callback<> call);
  // Again and again: the next due time is the last due time + `ms`; 0, 1 and negative: every pass.
  TimerHandle Every(double ms, Callback<> call, Repeat repeat = {});

  double nextDue() const override;
  // One pass: serves what is due now. A frame makes one too.
  void Run() override;

  // Timers under way, paused ones too.
  int count() const;

 private:
  class Entry;
  class Queue;
  Clock& clock_;
  Ref<Queue> queue_;
};

}  // namespace base
