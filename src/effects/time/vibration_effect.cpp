#include "effects/time/vibration_effect.h"

namespace effects {

VibrationEffect::VibrationEffect(world::World& world, std::function<void(double ms)> vibrate,
                                 int ticks, int times, int interval)
    : StageEffect(world),
      vibrate_(std::move(vibrate)),
      ticks_(ticks),
      times_(times),
      interval_(interval) {
  Run();
}

void VibrationEffect::Tick() {
  if (++count_ <= made_ * interval_) return;
  vibrate_(std::trunc(ticks_ * world_.constants.framePeriod));
  if (++made_ >= times_) End();
}

}  // namespace effects
