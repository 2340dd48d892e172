/*
 * Sets the camera at the start on construction, then moves position and aim by one shared curve
 * until the ticks are used up.
 */
#include "camera/effects/camera_over_look.h"

#include <algorithm>
#include <cmath>

namespace camera {

CameraOverLook::CameraOverLook(Camera& camera, const Vector& lookStart, const Vector& lookEnd,
                               const Vector& start, const Vector& end, double ticks)
    : RunningEffect(camera),
      lookWay_(lookEnd - lookStart),
      lookEnd_(lookEnd),
      way_(end - start),
      end_(end),
      ticks_(std::max(ticks, 1.0)) {
  Enter();
  PlaceAt(0);
  camera.camera3D().Snap();
}

void CameraOverLook::OnTick() {
  PlaceAt(++tick_);
  if (tick_ >= ticks_) Release();
}

// Fastest at the start, and evenly slower until it rests.
void CameraOverLook::PlaceAt(int tick) {
  // Of 20 ticks, tick 10 leaves 0.5, squared 0.25, so three quarters of the way are done; tick 20
  // leaves 0, exactly the end.
  const double left = std::max(std::trunc(ticks_ - tick), 0.0) / ticks_;
  Place(end_ - way_ * (left * left), lookEnd_ - lookWay_ * (left * left));
}

}  // namespace camera
