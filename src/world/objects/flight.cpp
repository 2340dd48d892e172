// Jumps and falls, under the gravity of the scene.
#include <cmath>

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

bool SceneObject::IsJumping() const { return y() > world.map.GetHeight(x(), z()) || speedY_ != 0; }

bool SceneObject::InInvalidMap() const {
  return world.map.GetHeight(x(), z()) == Map::INVALID_HEIGHT;
}

void SceneObject::JumpVec(const Leap& leap) {
  constexpr double kShareInTheAir = 0.4;
  const double gravity = leap.gravity.value_or(world.map.weightDefault) * world.map.weightFactor;
  if (gravity < 0) {
    accelerationY_ = gravity;
  } else if (accelerationY_.value_or(0) == 0) {
    accelerationY_ = world.map.weightFactor * world.map.weightDefault;
  }
  speedY_ += IsJumping() ? leap.speed * kShareInTheAir : leap.speed;
  jumpFactor_ = leap.factor;
  jumpStayTime_ = leap.stayTime;
  jumpStayOnce_ = leap.stayOnce;
  jumpTimes_ = 1;
  jumpStayTimeLeft_ = 0;
}

void SceneObject::StopJumpVec() {
  speedY_ = 0;
  accelerationY_ = 0;
  SetY(world.map.GetHeight(x(), z()));
  destpos_.y = y();
}

void SceneObject::ProcessJump() {
  if (!accelerationY_ || !IsJumping()) return;
  if (jumpStayTimeLeft_ > 0) {
    --jumpStayTimeLeft_;
    return;
  }
  const double speed = speedY_, gravity = *accelerationY_;
  const double floor = fly ? destpos_.y : world.map.GetHeight(x(), z());
  if (y() + speed + gravity <= floor) {
    Land(floor, speed);
    return;
  }
  SetY(y() + speed + gravity);
  speedY_ = speed + gravity;
  const bool isTop = (speed != 0 && speed * speedY_ <= 0) || std::abs(speedY_) < 0.0001;
  if (!isTop) return;
  if (jumpStayTime_ > 0 && (jumpTimes_ == 1 || !jumpStayOnce_)) jumpStayTimeLeft_ = jumpStayTime_;
  if (fly) {
    accelerationY_.reset();
    destpos_.y = y();
  }
}

// The floor is reached within this step: he bounces, or he stands.
void SceneObject::Land(double floor, double speed) {
  const double gravity = *accelerationY_;
  const double impact = -std::sqrt(std::max(2 * gravity * (floor - y()) + speed * speed, 0.0));
  const double before = gravity != 0 ? (impact - speed) / gravity : 1;  // share of the step
  const double bounce = -impact * jumpFactor_;
  if (bounce + gravity > 0) {
    const double rest = 1 - before;
    SetY(bounce * rest + 0.5 * gravity * rest * rest + floor);
    speedY_ = bounce + gravity * rest;
    ++jumpTimes_;
  } else {
    speedY_ = 0;
    SetY(floor);
    destpos_.y = y();
    if (life() > 0 && action() == ACTION_JUMP) PlayAction(ACTION_FALLDOWN);
    if (life() > 0 && action() == ACTION_JUMPPOU) PlayAction(ACTION_FASTRUN);
  }
  const ActionRecord* playing = currentActionData();
  if (life() > 0 && playing && playing->next) PlayAction(playing->next->name);
  beThrow = false;
}

}  // namespace world
