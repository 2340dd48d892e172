// hand_time.h
// Time that a test drives by hand, and the only way to wait for other threads: real work such as a
// transfer from this device ends when it ends, but no clock moves meanwhile.
//
//   HandTime time;
//   http->Fetch(…);
//   ASSERT_TRUE(time.Until([&] { return answered; }));
#pragma once

#include "base/time/time.h"
#include "tests/support/wake_up.h"

class HandTime : private WakeUp, public base::ManualClock, public base::Time {
 public:
  HandTime() : Time(static_cast<base::ManualClock&>(*this)) {
    workers.onWaiting = [this] { Call(); };
  }
  // What the test dropped may speak to its parts to the end, as in a program.
  ~HandTime() { base::Graveyard::Drain(); }

  // Delivers what other threads report until `done` says so; false when nothing comes any more.
  template <class Done>
  bool Until(Done done) {
    constexpr double kPatience = 20'000;  // real ms
    while (!done()) {
      if (!Sleep(kPatience)) return false;
      RunDue();
    }
    return true;
  }
};
