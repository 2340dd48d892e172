/*
 * Moves the time on and dispatches the moments after the old time, up to and including the new
 * one.
 */
#include "platform/draw3d/particles/particle_clock.h"

namespace platform::draw3d {

void ParticleClock::Update(double ms) {
  const double before = now_;
  now_ += ms;
  for (const Moment& moment : moments) {
    if (moment.ms > before && moment.ms <= now_) Dispatch("occur", moment.name);
  }
}

}  // namespace platform::draw3d
