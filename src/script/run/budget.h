// budget.h
// What one run from outside may use. Passing a bound throws LimitError, which ends the run.
#pragma once

#include <cstdint>

#include "base/value/value.h"
#include "script/error.h"

namespace script {

struct Limits {
  // Instructions, or as much work on texts and lists: a call without end holds the game for some
  // tenths of a second, once.
  std::int64_t steps = 100'000'000;
  int depth = 1000;                  // methods within methods
  std::size_t memory = 512 << 20;    // bytes taken, whether they are kept or not
  std::size_t text = 16 << 20;       // bytes of one text
};

class Budget {
 public:
  static constexpr std::size_t kLongestList = 1'000'000;

  explicit Budget(const Limits& limits) : limits_(limits) { Renew(); }

  void Renew() {
    steps_ = limits_.steps;
    memory_ = limits_.memory;
  }
  void Step(std::int64_t steps) {
    if ((steps_ -= steps) < 0) [[unlikely]]
      Fail("the script runs too long");
  }
  void Take(std::size_t bytes) {
    if (bytes > memory_) Fail("the script takes too much memory");
    memory_ -= bytes;
  }
  // A text of this length, of which `fresh` bytes are newly taken.
  void TakeText(std::size_t bytes, std::size_t fresh) {
    if (bytes > limits_.text) Fail("the script's text is too long");
    Take(fresh);
  }
  void TakeText(std::size_t bytes) { TakeText(bytes, bytes); }
  // More members of a list.
  void TakeItems(std::size_t count) { Take(count * sizeof(base::Value)); }

 private:
  [[noreturn]] static void Fail(const char* text) { throw LimitError(text); }

  Limits limits_;
  std::int64_t steps_ = 0;
  std::size_t memory_ = 0;
};

}  // namespace script
