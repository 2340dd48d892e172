// budget.h
// What the scripts of one interpreter may use and hold, all together. Passing a bound throws
// LimitError, which ends the run.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>

#include "base/value/value.h"
#include "script/error.h"

namespace script {

struct Limits {
  // Instructions, or as much work on texts and lists: a call without end holds the game for some
  // tenths of a second, once. What was used comes back with the frames, in about three seconds.
  std::int64_t steps = 100'000'000;
  int depth = 1000;                // methods within methods
  std::size_t memory = 512 << 20;  // bytes held at one time
  std::size_t text = 16 << 20;     // bytes of one text
};

class Budget {
 public:
  static constexpr std::size_t kLongestList = 1'000'000;
  static constexpr std::size_t kContainer = 80;  // bytes of a list or a record without members

  // `held`: the bytes that all scripts hold now, which takes a while to find out.
  Budget(const Limits& limits, std::function<std::size_t()> held)
      : limits_(limits), held_(std::move(held)), steps_(limits.steps), memory_(limits.memory) {}

  void Renew() { steps_ = limits_.steps; }
  // A frame has gone by.
  void Rest() {
    constexpr int kFrames = 100;
    steps_ = std::min(limits_.steps, steps_ + std::max<std::int64_t>(limits_.steps / kFrames, 1));
  }
  void Step(std::int64_t steps) {
    if ((steps_ -= steps) < 0) [[unlikely]]
      Fail("the script runs too long");
  }
  void Take(std::size_t bytes) {
    if (bytes > memory_) [[unlikely]]
      LookFor(bytes);
    memory_ -= bytes;
  }
  bool isFull() const { return memory_ < limits_.memory / kShareLeft; }
  // A text of this length, of which `fresh` bytes are newly taken.
  void TakeText(std::size_t bytes, std::size_t fresh) {
    if (bytes > limits_.text) Fail("the script's text is too long");
    Take(fresh);
  }
  void TakeText(std::size_t bytes) { TakeText(bytes, bytes); }
  // More members of a list.
  void TakeItems(std::size_t count) { Take(count * sizeof(base::Value)); }

 private:
  static constexpr int kShareLeft = 4;

  [[noreturn]] static void Fail(const char* text) { throw LimitError(text); }
  // Most of what was taken has been given back long ago. Where little room is left, looking for it
  // again and again would take longer than the scripts.
  void LookFor(std::size_t bytes) {
    memory_ = limits_.memory - std::min(held_(), limits_.memory);
    if (bytes + limits_.memory / kShareLeft > memory_) Fail("the script takes too much memory");
  }

  const Limits limits_;
  const std::function<std::size_t()> held_;
  std::int64_t steps_;
  std::size_t memory_;  // that may be taken before somebody looks
};

}  // namespace script
