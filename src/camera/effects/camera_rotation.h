// camera_rotation.h
// The camera turns round the point that it looks at, stays, and turns back. Several are stacked:
// the next one begins when the one before it has arrived, and that one turns back after it.
#pragma once

#include "camera/effects/running_effect.h"

namespace camera {

class CameraRotation final : public RunningEffect {
 public:
  // Degrees about the axes of the world; `speed` in a tick on each axis, above 0; `hold` in ticks,
  // below 0: for good.
  CameraRotation(Camera& camera, const Vector& degrees, double speed, int hold);
  bool allowUpdate() const override { return false; }

 private:
  enum class State { Waits, Out, Hold, Reverse, Back, Over };
  void OnTick() override;
  void OnRelease() override { StartNext(); }
  bool Turn();  // true on arrival
  bool isTop() const;
  void StartNext();

  State state_ = State::Waits;
  Vector angles_, to_, steps_;
  int hold_;
};

}  // namespace camera
