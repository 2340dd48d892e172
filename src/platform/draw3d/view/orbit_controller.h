// orbit_controller.h
// Leads a camera round a point. Each change takes effect at once.
#pragma once

#include "platform/draw3d/view/camera.h"

namespace platform::draw3d {

// The camera stands at lookAt + distance * (cos tilt * sin pan, sin tilt, cos tilt * cos pan) and
// looks at lookAt.
class OrbitController : public base::Host {
 public:
  OrbitController(Ref<Camera> camera, float panAngle, float tiltAngle, float distance);

  float panAngle() const { return pan_; }
  void SetPanAngle(float degrees);
  float tiltAngle() const { return tilt_; }
  void SetTiltAngle(float degrees);
  float distance() const { return distance_; }
  void SetDistance(float distance);
  Vec3 lookAt() const { return lookAt_; }
  void SetLookAt(Vec3 point);
  Vec3 upAxis() const { return up_; }
  void SetUpAxis(Vec3 axis);  // serves the look, not the place

  const Ref<Camera>& camera() const { return camera_; }
  const base::PropertyTable& properties() const override;

 private:
  void Place();

  Ref<Camera> camera_;
  float pan_, tilt_, distance_;
  Vec3 lookAt_{0}, up_{0, 1, 0};
};

}  // namespace platform::draw3d
