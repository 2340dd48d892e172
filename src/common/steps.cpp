#include "common/steps.h"

#include <algorithm>

namespace common {

void Steps::Begin(std::vector<Step> steps) {
  heard_.Clear();
  steps_ = std::make_shared<std::vector<Step>>(std::move(steps));
  Pass();
}

void Steps::Leave() { heard_.Cancel(); }

void Steps::Finish(std::string_view name) {
  const auto steps = steps_;  // what ends may begin all anew
  const auto step = std::ranges::find(*steps, name, &Step::name);
  if (step == steps->end() || step->state == Step::Done) return;
  const bool ran = std::exchange(step->state, Step::Done) == Step::Runs;
  if (ran && step->ended) Try(step->ended);
  Pass();
}

// A step may end inside its own call, which makes a pass inside this one, and it may begin all
// anew.
void Steps::Pass() {
  const auto steps = steps_;
  for (Step& step : *steps) {
    if (steps != steps_ || heard_.cancelled()) return;
    const bool ready = step.state == Step::Waits &&
                       std::ranges::all_of(step.after, [this](auto name) { return isDone(name); });
    if (!ready) continue;
    step.state = Step::Runs;
    Try(step.begin);
  }
}

bool Steps::isDone(std::string_view name) const {
  const auto step = std::ranges::find(*steps_, name, &Step::name);
  return step == steps_->end() ? !steps_->empty() : step->state == Step::Done;
}

}  // namespace common
