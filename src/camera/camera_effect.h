// camera_effect.h
// A shake, a swing or a turn of the stage's camera. Some move it alone: while one of these runs, the
// camera follows nobody.
#pragma once

#include "base/life/ref.h"

namespace camera {

class ICameraEffect : public base::Counted {
 public:
  virtual bool allowUpdate() const = 0;
  virtual void Release() = 0;  // takes itself off the camera
};

}  // namespace camera
