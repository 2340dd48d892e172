#include "platform/draw3d/model/animator_base.h"

#include <algorithm>

namespace platform::draw3d {
namespace {

// All that run, in the order of their start. One that stops leaves an empty place, which the next
// frame closes.
std::vector<AnimatorBase*>& Running() {
  static std::vector<AnimatorBase*> row;
  return row;
}

}  // namespace

AnimatorBase::~AnimatorBase() { Stop(); }

void AnimatorBase::Start() {
  if (running_) return;
  running_ = justStarted_ = true;
  Running().push_back(this);
  Dispatch("start");
}

void AnimatorBase::Stop() {
  if (!std::exchange(running_, false)) return;
  std::replace(Running().begin(), Running().end(), this, static_cast<AnimatorBase*>(nullptr));
}

void AnimatorBase::AdvanceAll(double ms) {
  std::erase(Running(), nullptr);
  for (std::size_t i = 0; i < Running().size(); ++i) {  // the row may grow meanwhile
    AnimatorBase* animator = Running()[i];
    if (!animator || std::exchange(animator->justStarted_, false)) continue;
    if (animator->automatic) animator->Update(ms * animator->speed);
  }
}

}  // namespace platform::draw3d
