// clock.h
// The one clock that feeds timers, frames and everything that waits. The program runs on a
// SystemClock; a test drives a ManualClock by hand and never sleeps.
#pragma once

#include <cstdint>
#include <limits>
#include <vector>

namespace base {

inline constexpr double kNever = std::numeric_limits<double>::infinity();

// Something that falls due on a clock, such as the timers or the frames.
class Beat {
 public:
  virtual ~Beat() = default;
  // The moment at which `Run` is wanted, in ms of the clock; kNever when nothing waits.
  virtual double nextDue() const = 0;
  virtual void Run() = 0;
};

class Clock {
 public:
  virtual ~Clock() = default;
  Clock(const Clock&) = delete;
  Clock& operator=(const Clock&) = delete;

  // Milliseconds since the start, with fractions; never goes back.
  virtual double now() const = 0;
  // Milliseconds since 1970 as the device's calendar has them.
  virtual std::int64_t epochMs() const = 0;
  // Number of the current frame, counted from the start.
  std::int64_t frame() const { return frame_; }

  // Beats run in the order in which they fall due; at the same moment, in that of attaching.
  void Attach(Beat& beat);
  void Detach(Beat& beat);
  double nextDue() const;
  // Runs every beat that is due now, once.
  void RunDue();

 protected:
  Clock() = default;

 private:
  friend class Frames;
  struct Attached {
    Beat* beat;
    int round;  // of its last run
  };
  std::int64_t frame_ = 0;
  int round_ = 0;
  std::vector<Attached> beats_;
};

class SystemClock : public Clock {
 public:
  SystemClock();
  double now() const override;
  std::int64_t epochMs() const override;

 private:
  std::int64_t start_;  // steady nanoseconds
};

class ManualClock : public Clock {
 public:
  // Starts at 2026-01-01 00:00:00 UTC when not told otherwise.
  explicit ManualClock(std::int64_t epochMs = 1'767'225'600'000) : epoch_(epochMs) {}
  double now() const override { return now_; }
  std::int64_t epochMs() const override { return epoch_ + static_cast<std::int64_t>(now_); }

  // Lets time pass: timers and frames run in the order in which they fall due.
  void Advance(double ms);
  // Lets time pass as if the program hung: what fell due meanwhile waits for the next Advance.
  void Stall(double ms) { now_ += ms; }
  // Up to the end of the next frame, `count` times.
  void Step(int count = 1);

 private:
  double now_ = 0;
  std::int64_t epoch_;
};

}  // namespace base
