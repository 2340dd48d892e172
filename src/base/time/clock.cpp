#include "base/time/clock.h"

#include <algorithm>
#include <chrono>

#include "base/time/frames.h"

namespace base {
namespace {

std::int64_t SteadyNanoseconds() {
  return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::nanoseconds(1);
}

}  // namespace

void Clock::Attach(Beat& beat) { beats_.push_back({&beat, round_}); }

void Clock::Detach(Beat& beat) {
  std::erase_if(beats_, [&](const Attached& attached) { return attached.beat == &beat; });
}

double Clock::nextDue() const {
  double due = kNever;
  for (const Attached& attached : beats_) due = std::min(due, attached.beat->nextDue());
  return due;
}

void Clock::RunDue() {
  const int round = ++round_;
  const auto next = [&] {
    Attached* first = nullptr;
    double due = kNever;
    for (Attached& attached : beats_) {
      if (attached.round == round) continue;
      const double wanted = attached.beat->nextDue();
      // The time is taken after the question: an answer that waits is due "now".
      if (wanted >= due || wanted > now()) continue;
      first = &attached;
      due = wanted;
    }
    return first;
  };
  while (Attached* attached = next()) {
    attached->round = round;
    attached->beat->Run();
  }
}

SystemClock::SystemClock() : start_(SteadyNanoseconds()) {}

double SystemClock::now() const { return static_cast<double>(SteadyNanoseconds() - start_) / 1e6; }

std::int64_t SystemClock::epochMs() const {
  return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
}

void ManualClock::Advance(double ms) {
  const double end = now_ + ms;
  for (double due = nextDue(); due <= end; due = nextDue()) {
    now_ = std::max(now_, due);
    RunDue();
  }
  now_ = std::max(now_, end);
}

void ManualClock::Step(int count) {
  for (int i = 0; i < count; ++i) {
    const std::int64_t wanted = frame() + 1;
    const double latest = now_ + 2 * Frames::kFrameMs;  // without frames it ends all the same
    while (frame() < wanted && nextDue() <= latest) Advance(std::max(0.0, nextDue() - now_));
  }
}

}  // namespace base
