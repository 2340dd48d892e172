/*
 * Turns the camera about its aim in steps on three axes. The rotations coordinate through the
 * camera's list of effects: StartNext starts a waiting one when a rotation is constructed, arrives
 * or is released, and isTop lets only the last started one turn back. Ticks do nothing while the
 * camera shakes.
 */
#include "camera/effects/camera_rotation.h"

#include "camera/effects/camera_shake.h"
#include "platform/draw3d/scene/space.h"

namespace camera {

namespace {

// Pairs a component of a Vector with its world axis, so that one loop serves all three angles.
struct Axis {
  double Vector::*angle;
  platform::draw3d::Vec3 way;
};
const Axis kAxes[] = {{&Vector::x, {1, 0, 0}}, {&Vector::y, {0, 1, 0}}, {&Vector::z, {0, 0, 1}}};

Vector Turned(const Vector& v, const Axis& axis, double degrees) {
  using namespace platform::draw3d;
  const Vec3 turned = Turn(glm::angleAxis(glm::radians(float(degrees)), axis.way),
                           Vec3(float(v.x), float(v.y), float(v.z)));
  return {turned.x, turned.y, turned.z};
}

}  // namespace

CameraRotation::CameraRotation(Camera& camera, const Vector& degrees, double speed, int hold)
    : RunningEffect(camera), to_(degrees), hold_(hold) {
  if (!(speed > 0)) return;
  for (const Axis& axis : kAxes) {
    steps_.*axis.angle = to_.*axis.angle > 0 ? speed : -speed;
  }
  Enter();
  StartNext();
}

// The one that was started last.
bool CameraRotation::isTop() const {
  const CameraRotation* top = nullptr;
  for (const auto& one : camera_.effects()) {
    // Relies on the list being in order of start; those that still wait don't count.
    const auto* rotation = dynamic_cast<const CameraRotation*>(one.get());
    if (rotation && rotation->state_ != State::Waits) top = rotation;
  }
  return top == this;
}

// The first that waits begins, unless the last one that began is still on its way.
void CameraRotation::StartNext() {
  for (const auto& one : camera_.effects()) {
    auto* rotation = dynamic_cast<CameraRotation*>(one.get());
    if (!rotation) continue;
    if (rotation->state_ == State::Waits) {
      rotation->state_ = State::Out;
      rotation->Run();
      return;
    }
    // A rotation on its way out or back blocks the queue only if it is the top one; one that holds
    // lets the next begin.
    if (rotation->state_ != State::Hold && rotation->isTop()) return;
  }
}

void CameraRotation::OnTick() {
  if (CameraShake::IsShake(camera_)) return;
  switch (state_) {
    case State::Waits:
      return;
    case State::Out:
      if (!Turn()) return;
      state_ = State::Hold;
      return StartNext();
    case State::Hold:
      // A hold of 2 passes two ticks and reverses on the third. A negative one is already past 0,
      // so it stays.
      if (hold_-- != 0) return;
      state_ = State::Reverse;
      // Back means the same steps with the sign turned, towards zero angles.
      to_ = {};
      steps_ = steps_ * -1;
      return;
    case State::Reverse:
      // Waits here until the rotations started after it are gone, so that the stack unwinds from
      // the top.
      if (isTop()) state_ = State::Back;
      return;
    case State::Back:
      if (Turn()) state_ = State::Over;
      return;
    case State::Over:
      return Release();
  }
}

bool CameraRotation::Turn() {
  const Vector seen = lookAt();
  Vector way = camera_.position() - seen;
  bool arrived = true;
  for (const Axis& axis : kAxes) {
    double& angle = angles_.*axis.angle;
    const double to = to_.*axis.angle, step = steps_.*axis.angle;
    if (angle == to) continue;
    // From 80 by 15 to 90 the product is -10 times 5, so the angle stops at 90 and turns by only
    // 10.
    const bool reaches = (angle - to) * (angle + step - to) <= 0;
    const double next = reaches ? to : angle + step;
    // Turns the present way by this tick's difference alone, which leaves in place what other
    // rotations have added. Axes that have arrived are skipped while the rest go on.
    way = Turned(way, axis, next - angle);
    angle = next;
    arrived = arrived && reaches;
  }
  Place(seen + way, seen);
  return arrived;
}

}  // namespace camera
