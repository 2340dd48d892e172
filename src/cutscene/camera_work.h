// camera_work.h
// The camera of a cut-scene. It is one of its own, which begins where the one in view stands: the
// stage's camera is never moved, and is in view again at the end.
#pragma once

#include <optional>

#include "base/events/callback.h"
#include "common/maths/collision.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw3d/view/orbit_controller.h"
#include "platform/draw3d/view/view.h"

namespace cutscene {

using common::Vector;

inline platform::draw3d::Vec3 To3D(const Vector& v) { return {float(v.x), float(v.y), float(v.z)}; }

// Round a point: 0 looks at it from +z, 90 from +x. Angles are degrees.
struct Orbit {
  double panAngle = 0, tiltAngle = 0, distance = 0;
  Vector lookAt = {}, upAxis = {0, 1, 0};
};

class CameraWork {
 public:
  explicit CameraWork(base::Ref<platform::draw3d::View> view) : view_(std::move(view)) {}
  ~CameraWork() { GiveBack(); }

  void Own();  // from now on; a second call changes nothing
  void GiveBack();
  void CutTo(const Orbit& orbit);
  // From where it is; the first orbit is there at once. A later way ends this one without an answer.
  void GlideTo(const Orbit& orbit, double seconds, const base::Callback<>& done);
  void Rest() { gliding_.Cancel(); }  // stays where it is

  // Null before the first orbit.
  const base::Ref<platform::draw3d::OrbitController>& orbitController() const { return controller_; }

 private:
  void Follow();

  const base::Ref<platform::draw3d::View> view_;
  base::Ref<platform::draw3d::Camera> oldCamera_;  // none: the film has no camera of its own
  base::Ref<platform::draw3d::OrbitController> controller_;
  base::Value now_;  // what a way leads, by name
  base::Handle<> gliding_;
};

}  // namespace cutscene
