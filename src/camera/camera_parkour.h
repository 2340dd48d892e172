// camera_parkour.h
// For runner stages: the plain camera, led ahead of the hero so that one sees what he runs into.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraParkour : public Camera {
 public:
  using Camera::Camera;
  void Update(const Vector& followed, bool moving = false, bool force = false) override {
    constexpr double totalDistanceX = 400;
    Camera::Update(followed + Vector{totalDistanceX, 0, 0}, moving, force);
  }
};

}  // namespace camera
