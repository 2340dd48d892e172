// start_steps.h
// The steps of a start. Each begins as soon as all steps that it waits for are done, and ends when
// somebody says so: the step itself, or who carries out its work.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "base/events/guarded.h"
#include "base/life/ref.h"
#include "common/time/stopwatch.h"

namespace shell {

class StartSteps {
 public:
  struct Step {
    std::string_view name;
    std::vector<std::string_view> premise;  // the steps that must be done before
    std::vector<int> funType;               // the kinds of start to which it belongs
    std::function<void()> fun;
    enum State { PENDING, RUNNING, DONE } state = DONE;
  };

  // `failed`: an error has ended a step, which stays running.
  StartSteps(std::vector<Step> steps, common::Stopwatch& watch, std::function<void()> failed);

  // A new start of this kind. What the last one still waits for is not heard any more.
  void Begin(int startType);
  // Unknown names are ignored. A step that has not begun will not run in this start.
  void Finish(std::string_view name);
  bool isDone(std::string_view name) const;  // true also for what is no step

  // What a step waits for: heard while this start lasts, and an error in it ends the step.
  template <class F>
  auto Await(F answer) {
    return [this, start = base::Weak<Start>(start_), answer](auto&&... what) -> void {
      if (start) Try([&] { answer(std::forward<decltype(what)>(what)...); });
    };
  }

 private:
  struct Start : base::Counted {};

  template <class Call>
  void Try(Call&& call) {
    if (!base::Guarded("start", std::forward<Call>(call))) failed_();
  }
  void Pass();

  std::vector<Step> steps_;
  common::Stopwatch& watch_;
  std::function<void()> failed_;
  base::Ref<Start> start_;
};

}  // namespace shell
