#include "core/pictures/shade.h"

#include "platform/draw2d/motion/tween.h"

namespace core {

using namespace platform::draw2d;

bool Shade::ShadeShow(const Ref<Node>& target, Direction direction, int ms,
                      base::Callback<> callBack) {
  if (fade_.active()) return false;
  target->SetAlpha(direction == Out ? 1 : 0);
  const auto tween = MakeRef<Tween>(target, std::max(ms, 1) / 1000.0, Transition::Linear);
  tween->Lead("alpha", direction == Out ? 0 : 1);
  tween->onComplete = std::move(callBack);
  fade_ = tween->Start(AnimationClock::OfApplication());
  return true;
}

}  // namespace core
