#include "effects/time/time_slow.h"

#include <cmath>

#include "world/world.h"

namespace effects {

void TimeSlow::Play(double frameRate, double duration) {
  if (ignore_ || !(frameRate > 0)) return;
  Release();
  const double share = frameRate / world_.constants.frameTime;
  world_.globalFrameRate = share;
  if (changed) changed(share);
  end_ = world_.delay.DelayCall(std::trunc(duration / share), [this] { Release(); });
}

void TimeSlow::Release() {
  if (end_ == 0) return;
  world_.delay.DeleteDelayAction(std::exchange(end_, 0));
  world_.globalFrameRate = world_.constants.realFrameRate;
  if (changed) changed(1);
}

void TimeSlow::SetIgnore(bool ignore) {
  if (ignore) Release();
  ignore_ = ignore;
}

}  // namespace effects
