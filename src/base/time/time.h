// time.h
// The program's sense of time on one clock. Whatever waits, counts frames or works beside them
// takes a `Time&`.
//
//   ManualClock clock;
//   Time time(clock);
//   time.timers.After(500, ring);
//   clock.Advance(500);
#pragma once

#include "base/time/clock.h"
#include "base/time/frames.h"
#include "base/time/timers.h"
#include "base/time/workers.h"

namespace base {

struct Time {
  explicit Time(Clock& clock)
      : clock(clock), timers(clock), frames(clock, timers), workers(clock) {}

  Clock& clock;
  Timers timers;
  Frames frames;
  Workers workers;
};

}  // namespace base
