// camera_watch.h
// Keeps everybody who fights in the picture.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraWatch : public Camera {
 public:
  using Camera::Camera;
  void Update(const Vector& followed, bool moving = false, bool force = false) override;
};

}  // namespace camera
