// camera_shoot.h
// For shooter stages: scrolls along +z by itself and takes the hero along, who stays within a band
// in front of it.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraShoot : public Camera {
 public:
  using Camera::Camera;
  void Init(const base::Value& config) override;
  void Update(const Vector& followed, bool moving = false, bool force = false) override;

  void ShootStop() { cameraStop_ = true; }  // it scrolls no more
  void SetShootCameraParam(const base::Value& param);  // {minDistance, maxDistance}
  // The same, and a swing to another {postion, look}.
  void ChangeShootCamera(const base::Value& param);

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  void Scroll();
  Vector look() const;  // without its offset

  double minDistance_ = 540, maxDistance_ = 1150;
  bool isPlaced_ = false, cameraStop_ = false;
};

}  // namespace camera
