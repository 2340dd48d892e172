// camera_point.h
// Stands behind the hero and looks ahead along +x; while he runs it falls back a little.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraPoint : public Camera {
 public:
  using Camera::Camera;
  void Update(const Vector& followed, bool moving = false, bool force = false) override;

 private:
  bool moveState_ = false;
  int stateFrame_ = 0;
};

}  // namespace camera
