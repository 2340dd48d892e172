// guarded.h
// Runs calls whose errors must not end the program: every callback, timer, answer and phase of a
// frame. What they throw goes to one sink, each distinct text once per run.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace base {

struct Fault {
  std::string where;  // what was being done, such as "timer" or "event changeState"
  std::string text;
};

// Where faults go; the standard error stream until the core sets it. Safe on all threads: the sink
// is called on the thread of the error.
void SetErrorSink(std::function<void(const Fault&)> sink);
void ReportError(std::string_view where, std::string_view text);
// Reports the exception that is being handled. Only inside a catch block.
void ReportCurrentException(std::string_view where);

// True when the call ended without an error.
template <class Call>
bool Guarded(std::string_view where, Call&& call) {
  try {
    std::forward<Call>(call)();
    return true;
  } catch (...) {
    ReportCurrentException(where);
    return false;
  }
}

}  // namespace base
