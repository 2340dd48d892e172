/*
 * Runs a small state machine over share_, the part of the starting distance at which the camera
 * stands: out to length_, hold, back to 1, release. Its ticks do nothing while the camera shakes,
 * so the move resumes where it was.
 */
#include "camera/effects/camera_move.h"

#include <cmath>

#include "camera/effects/camera_shake.h"

namespace camera {

namespace {

double LengthOf(const Vector& v) { return std::sqrt(v.Dot(v)); }

}  // namespace

CameraMove::CameraMove(Camera& camera, double length, double speed, int hold)
    : RunningEffect(camera), length_(length), step_(length > 1 ? speed : -speed), hold_(hold) {
  if (!(speed > 0) || Running<CameraMove>(camera)) return;
  distance_ = LengthOf(camera.position() - lookAt());
  Enter();
  Run();
}

void CameraMove::OnTick() {
  if (CameraShake::IsShake(camera_)) return;
  switch (state_) {
    case State::Out:
      if (Step()) state_ = State::Hold;
      break;
    case State::Hold:
      if (hold_ < 0) return Release();
      if (--hold_ > 0) break;
      state_ = State::Back;
      length_ = 1;
      step_ = -step_;
      break;
    case State::Back:
      if (Step()) state_ = State::Over;
      break;
    case State::Over:
      return Release();
  }
  const Vector seen = lookAt(), way = camera_.position() - seen;
  const double length = LengthOf(way);
  // Scales from the distance at the start, not the present one, so that the shares don't multiply
  // from tick to tick.
  if (length > 0) Place(seen + way * (share_ * distance_ / length), seen);
}

bool CameraMove::Step() {
  share_ += step_;
  // The product is above 0 while both ends of the step lie on one side of the goal. From 0.6 by
  // -0.2 to 0.5 it is negative, so the share lands on 0.5 exactly.
  if ((share_ - length_) * (share_ - step_ - length_) > 0) return false;
  share_ = length_;
  return true;
}

}  // namespace camera
