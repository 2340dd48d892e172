/*
 * Keeps the angles, distance, target and up axis of an orbit; each setter stores its value and has
 * Place move the camera. The camera is never read back, so a position set on it directly lasts
 * only until the next change here.
 */
#include "platform/draw3d/view/orbit_controller.h"

#include <cmath>

#include "base/properties/properties_builder.h"

namespace platform::draw3d {

OrbitController::OrbitController(Ref<Camera> camera, float panAngle, float tiltAngle,
                                 float distance)
    : camera_(std::move(camera)), pan_(panAngle), tilt_(tiltAngle), distance_(distance) {
  // Uses the camera at once, so it must not be null.
  Place();
}

void OrbitController::SetPanAngle(float degrees) {
  pan_ = degrees;
  Place();
}

void OrbitController::SetTiltAngle(float degrees) {
  tilt_ = degrees;
  Place();
}

void OrbitController::SetDistance(float distance) {
  distance_ = distance;
  Place();
}

void OrbitController::SetLookAt(Vec3 point) {
  lookAt_ = point;
  Place();
}

void OrbitController::SetUpAxis(Vec3 axis) {
  up_ = axis;
  Place();
}

void OrbitController::Place() {
  const float pan = glm::radians(pan_), tilt = glm::radians(tilt_);
  const Vec3 way(std::cos(tilt) * std::sin(pan), std::sin(tilt), std::cos(tilt) * std::cos(pan));
  // Position first, since LookAt turns from where the camera stands. Pan 0, tilt 0 and distance 10
  // put it at lookAt + (0, 0, 10).
  camera_->SetPosition(lookAt_ + distance_ * way);
  camera_->LookAt(lookAt_, up_);
}

const base::PropertyTable& OrbitController::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<OrbitController>("OrbitController")
          .Number<&OrbitController::panAngle, &OrbitController::SetPanAngle>("panAngle")
          .Number<&OrbitController::tiltAngle, &OrbitController::SetTiltAngle>("tiltAngle")
          .Number<&OrbitController::distance, &OrbitController::SetDistance>("distance");
  return table;
}

}  // namespace platform::draw3d
