// server_clock.h
// The server's time, which screens show and count down by.
#pragma once

#include <cstdint>

#include "base/time/clock.h"
#include "core/mvc/facade.h"

namespace core {

class ServerClock {
 public:
  ServerClock(const base::Clock& clock, Facade& facade) : clock_(clock), facade_(facade) {}

  // Milliseconds since 1970, as the heartbeat's reply has them. 0 is the device's own time; none
  // keeps what is known. Tells "shell" + "timeChange".
  void SetTimestamp(const base::Value& serverTime);

  // Milliseconds since 1970; `base::UtcFields` makes a date of them.
  std::int64_t GetTime() const { return clock_.epochMs() + offset_; }

 private:
  const base::Clock& clock_;
  Facade& facade_;
  std::int64_t offset_ = 0;
};

}  // namespace core
