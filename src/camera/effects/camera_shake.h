// camera_shake.h
// The picture trembles for so many ticks, always equally hard. A new shake takes the place of the
// one that runs; moves and turns of the camera stand still meanwhile.
#pragma once

#include "base/numbers/random.h"
#include "camera/effects/running_effect.h"

namespace camera {

class CameraShake final : public RunningEffect {
 public:
  enum Type { TYPE_X = 0, TYPE_Y = 1, TYPE_ALL = 2 };

  // `power`: from one end of the way to the other, in world units.
  CameraShake(Camera& camera, int ticks, double power, int type, const base::Random& random);
  bool allowUpdate() const override { return true; }
  static bool IsShake(const Camera& camera) { return Running<CameraShake>(camera) != nullptr; }

 private:
  void OnTick() override;
  void OnRelease() override { camera_.SetShake({}); }

  int left_;
  double power_;
  int type_;
  base::Random random_;
};

}  // namespace camera
