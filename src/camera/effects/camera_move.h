// camera_move.h
// The camera slides along its line of sight, stays, and slides back. While one runs, another is
// ignored.
#pragma once

#include "camera/effects/running_effect.h"

namespace camera {

class CameraMove final : public RunningEffect {
 public:
  // `length`: where to, as a share of the present distance; `speed`: of that share in a tick, above
  // 0; `hold`: ticks there, below 0: then the camera follows again at once.
  CameraMove(Camera& camera, double length, double speed, int hold = -100);
  bool allowUpdate() const override { return false; }

 private:
  enum class State { Out, Hold, Back, Over };
  void OnTick() override;
  bool Step();  // true on arrival

  State state_ = State::Out;
  double distance_ = 0, share_ = 1, length_, step_;
  int hold_;
};

}  // namespace camera
