#include "effects/time/time_stop.h"

#include "world/world.h"

namespace effects {

void TimeStop::Play(int frames) {
  Release();
  if (frames <= 0) return;
  left_ = frames;
  hold_ = world_.scene.holds().Take("hit stop");
  // Frames are counted, not milliseconds, and before the world's turn in each of them.
  frames_ = world_.time.frames.EveryFrame([this] {
    if (left_-- == 0) Release();
  });
}

void TimeStop::Release() {
  frames_.Cancel();
  hold_.Cancel();
}

}  // namespace effects
