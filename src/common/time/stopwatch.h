// stopwatch.h
// Shows how long parts of the start take; silent unless somebody wants to read it.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/time/clock.h"

namespace common {

class Stopwatch {
 public:
  explicit Stopwatch(const base::Clock& clock) : clock_(clock) {}

  // Who reads the lines: the debug tip of a developer's build.
  std::function<void(const std::string& line)> showBaseTipFun;

  // Starts the watch of that name, or shows what it has measured since. It runs on.
  void ShowCostTime(const std::string& name, bool end = false);

 private:
  const base::Clock& clock_;
  std::map<std::string, int> starts_;  // ms since the program started
};

}  // namespace common
