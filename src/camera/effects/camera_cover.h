// camera_cover.h
// An effect model glued before the lens: splashes, cracks, a frame of leaves. A new one takes the
// place of the one that shows.
#pragma once

#include <string>

#include "camera/effects/running_effect.h"

namespace camera {

class CameraCover final : public RunningEffect {
 public:
  // `effectID` names a directory of effect models; `ticks` is how long it shows.
  CameraCover(Camera& camera, const std::string& effectID, double ticks);
  bool allowUpdate() const override { return true; }

 private:
  void OnTick() override;
  void OnRelease() override;

  base::Ref<world::DisplayObject> object_;  // the stage keeps it for the next time
  double left_;
};

}  // namespace camera
