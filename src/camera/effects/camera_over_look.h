// camera_over_look.h
// The camera swings from one set-up to another and comes to rest there. It stands at the beginning
// until `Play`: the opening of a stage, its end, the shooter's look round.
//
//   MakeRef<CameraOverLook>(camera, lookStart, lookEnd, start, end, 41)->Play();
#pragma once

#include "camera/effects/running_effect.h"

namespace camera {

class CameraOverLook final : public RunningEffect {
 public:
  CameraOverLook(Camera& camera, const Vector& lookStart, const Vector& lookEnd,
                 const Vector& start, const Vector& end, double ticks);
  void Play() { Run(); }
  bool allowUpdate() const override { return false; }

 private:
  void OnTick() override;
  void PlaceAt(int tick);

  Vector lookWay_, lookEnd_, way_, end_;
  double ticks_;
  int tick_ = 0;
};

}  // namespace camera
