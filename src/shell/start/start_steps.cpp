#include "shell/start/start_steps.h"

#include <algorithm>

namespace shell {

StartSteps::StartSteps(std::vector<Step> steps, common::Stopwatch& watch,
                       std::function<void()> failed)
    : steps_(std::move(steps)), watch_(watch), failed_(std::move(failed)) {}

void StartSteps::Begin(int startType) {
  start_ = base::MakeRef<Start>();
  for (Step& step : steps_) {
    const bool runs = std::find(step.funType.begin(), step.funType.end(), startType) !=
                      step.funType.end();
    step.state = runs ? Step::PENDING : Step::DONE;
  }
  Pass();
}

void StartSteps::Finish(std::string_view name) {
  for (Step& step : steps_) {
    if (step.name != name) continue;
    if (step.state == Step::RUNNING) watch_.ShowCostTime(std::string(name), true);
    step.state = Step::DONE;
    return Pass();
  }
}

// A step may end inside its own call, which makes a pass inside this one.
void StartSteps::Pass() {
  for (Step& step : steps_) {
    const bool ready = step.state == Step::PENDING &&
                       std::all_of(step.premise.begin(), step.premise.end(),
                                   [this](std::string_view name) { return isDone(name); });
    if (!ready) continue;
    step.state = Step::RUNNING;
    watch_.ShowCostTime(std::string(step.name));
    Try(step.fun);
  }
}

bool StartSteps::isDone(std::string_view name) const {
  return std::all_of(steps_.begin(), steps_.end(), [&](const Step& step) {
    return step.name != name || step.state == Step::DONE;
  });
}

}  // namespace shell
