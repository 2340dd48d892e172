/*
 * Init places the camera. Update, given a hero with active input, scrolls camera and aim together
 * and then pulls the hero's z into the band measured from the new camera position. ShootStop ends
 * only the scrolling, so the band still holds him. ChangeShootCamera puts new limits in force at
 * once and leaves the way to the new set-up to a CameraOverLook.
 */
#include "camera/camera_shoot.h"

#include "base/properties/properties_builder.h"
#include "camera/effects/camera_over_look.h"
#include "common/maths/math_ex.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace camera {

using base::Value;

namespace {

Vector PlaceOr(const Value& place, const Vector& otherwise) {
  return place.isRecord() ? common::ReadVector(place) : otherwise;
}

}  // namespace

const base::PropertyTable& CameraShoot::Properties() {
  using C = CameraShoot;
  static const base::PropertyTable table =
      base::PropertyTable::Of<C>("CameraShoot", &Camera::Properties())
          .Method<&C::ShootStop>("ShootStop")
          .Method<&C::SetShootCameraParam>("SetShootCameraParam")
          .Method<&C::ChangeShootCamera>("ChangeShootCamera");
  return table;
}

void CameraShoot::Init(const Value& config) {
  Camera::Init(config);
  SetShootCameraParam(config);
  SetPosition(PlaceOr(config["postion"], {0, 820, -450}), true);
  SetLookAt(PlaceOr(config["look"], {0, 55, 460}), true);
  camera3D().Snap();
  isPlaced_ = true;  // only now may it take the hero along
}

void CameraShoot::Scroll() {
  constexpr Vector kStep{0, 0, 12.5};  // in a tick
  SetPosition(nowPos_ + kStep, true);
  SetLookAt(look() + kStep, true);
}

// Scroll feeds this back into SetLookAt in each tick, so the x offset has to come out first or it
// would add up.
Vector CameraShoot::look() const { return nowLookAt_ - Vector{lookAtOffsetX, 0, 0}; }

void CameraShoot::Update(const Vector& at, bool, bool) {
  const auto hero = world_.master.Lock();
  // Without a hero whose input is active the scrolling pauses too, not just the band.
  if (!isPlaced_ || !hero || !hero->input() || !hero->input()->isActive()) return;
  if (!cameraStop_) Scroll();
  // With the default limits and place, the first scroll brings z from -450 to -437.5, so the hero
  // may stand from 102.5 to 712.5.
  const double nearest = nowPos_.z + minDistance_, farthest = nowPos_.z + maxDistance_;
  if (at.z < nearest) {
    hero->SetZ(nearest);
    hero->SetPosition(hero->place());  // and he stands
  }
  if (at.z > farthest) hero->SetZ(farthest);
}

void CameraShoot::SetShootCameraParam(const Value& param) {
  minDistance_ = param["minDistance"].numberOr(minDistance_);
  maxDistance_ = param["maxDistance"].numberOr(maxDistance_);
}

void CameraShoot::ChangeShootCamera(const Value& param) {
  constexpr double kTicks = 20;
  SetShootCameraParam(param);
  // The swing needs both points; if either is missing, only the limits change.
  if (!param["look"].isRecord() || !param["postion"].isRecord()) return;
  base::MakeRef<CameraOverLook>(*this, look(), common::ReadVector(param["look"]), nowPos_,
                                common::ReadVector(param["postion"]), kTicks)
      ->Play();
}

}  // namespace camera
