#include "cutscene/camera_work.h"

namespace cutscene {

using base::MakeRef;
using base::Value;
using platform::draw2d::Tween;
using platform::draw3d::OrbitController;

void CameraWork::Own() {
  if (oldCamera_) return;
  oldCamera_ = view_->camera();
  const auto camera = MakeRef<platform::draw3d::Camera>();
  static_cast<platform::draw3d::Placement&>(*camera) = *oldCamera_;
  camera->lens = oldCamera_->lens;
  view_->SetCamera(camera);
}

void CameraWork::GiveBack() {
  Rest();
  controller_ = {};
  if (oldCamera_) view_->SetCamera(std::exchange(oldCamera_, {}));
}

void CameraWork::CutTo(const Orbit& orbit) {
  Rest();
  Own();
  controller_ = MakeRef<OrbitController>(view_->camera(), float(orbit.panAngle),
                                         float(orbit.tiltAngle), float(orbit.distance));
  controller_->SetUpAxis(To3D(orbit.upAxis));
  controller_->SetLookAt(To3D(orbit.lookAt));
  view_->camera()->Snap();
}

void CameraWork::GlideTo(const Orbit& orbit, double seconds, const base::Callback<>& done) {
  Rest();
  if (!controller_) CutTo(orbit);
  const auto at = controller_->lookAt(), up = controller_->upAxis();
  now_ = Value::Record({{"pan", controller_->panAngle()}, {"tilt", controller_->tiltAngle()},
                        {"distance", controller_->distance()}, {"x", at.x}, {"y", at.y},
                        {"z", at.z}, {"upX", up.x}, {"upY", up.y}, {"upZ", up.z}});
  const auto way = MakeRef<Tween>(now_, seconds);
  way->Lead("pan", orbit.panAngle).Lead("tilt", orbit.tiltAngle).Lead("distance", orbit.distance);
  way->Lead("x", orbit.lookAt.x).Lead("y", orbit.lookAt.y).Lead("z", orbit.lookAt.z);
  way->Lead("upX", orbit.upAxis.x).Lead("upY", orbit.upAxis.y).Lead("upZ", orbit.upAxis.z);
  way->onUpdate = [this] { Follow(); };
  way->onComplete = done;
  gliding_ = way->Start(platform::draw2d::AnimationClock::OfApplication());
}

void CameraWork::Follow() {
  const auto number = [this](const char* name) { return float(now_[name].toNumber()); };
  controller_->SetPanAngle(number("pan"));
  controller_->SetTiltAngle(number("tilt"));
  controller_->SetDistance(number("distance"));
  controller_->SetUpAxis({number("upX"), number("upY"), number("upZ")});
  controller_->SetLookAt({number("x"), number("y"), number("z")});
}

}  // namespace cutscene
