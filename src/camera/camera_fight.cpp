#include "camera/camera_fight.h"

#include <cmath>
#include <numbers>

#include "base/properties/properties_builder.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace camera {

using base::Ref;

namespace {

constexpr double kDegree = std::numbers::pi / 180;
constexpr double kAffectDis = 750, kAffectAngle = 60;  // within which an enemy is faced

double Bearing(const Vector& v) { return std::atan2(v.z, v.x) / kDegree; }

double Round(double angle) { return std::fmod(std::fmod(angle, 360) + 360, 360); }

Vector Rotated(const Vector& v, double angle) {
  const double cos = std::cos(angle * kDegree), sin = std::sin(angle * kDegree);
  return {v.x * cos + v.z * sin, v.y, -v.x * sin + v.z * cos};
}

void Take(double& number, double given) {
  if (!std::isnan(given)) number = given;
}

}  // namespace

const base::PropertyTable& CameraFight::Properties() {
  using C = CameraFight;
  static const base::PropertyTable table =
      base::PropertyTable::Of<C>("CameraFight", &Camera::Properties())
          .Method<&C::SetOffset>("SetOffset")
          .Method<&C::SetUpAxisRotation>("SetUpAxisRotation")
          .Method<&C::SetCameraMoveY>("SetCameraMoveY")
          .Method<&C::SetOnlineModeWith>("SetOnlineMode")
          .Method<&C::SetFightModeWith>("SetFightMode")
          .Method<&C::SetDynamic>("SetDynamic")
          .Method<&C::SetFirstPersonMode>("SetFirstPersonMode")
          .Method<&C::SetDistanceAdd>("SetDistanceAdd")
          .Method<&C::SetCameraOffsetYAngle>("SetCameraOffsetYAngle");
  return table;
}

void CameraFight::Init(const base::Value& config) {
  offset_ = destOffset_ = {config["offsetX"].numberOr(kOffsetX), config["offsetY"].numberOr(kOffsetY),
                           config["offsetZ"].numberOr(kOffsetZ)};
  Camera::Init(config);
}

void CameraFight::Release() {
  another_ = {};
  Camera::Release();
}

void CameraFight::Update(const Vector& hero, bool, bool) {
  UpdateOffset();
  switch (mode_) {
    case MODE_NORMAL:
      return ShowNormal(hero);
    case MODE_ONLINE:
      return ShowOnline(hero);
    case MODE_VERTICAL:
      return ShowVertical(hero);
    case MODE_FIRSTPERSON:
      return ShowFirstPerson(hero);
  }
}

// ---- The offset, and what the run does to it

void CameraFight::SetOffset(double x, double y, double z, double speed) {
  Take(destOffset_.x, x);
  Take(destOffset_.y, y);
  Take(destOffset_.z, z);
  offsetSpeed_ = std::isnan(speed) ? 30 : speed;
}

void CameraFight::UpdateOffset() {
  for (double Vector::*axis : {&Vector::x, &Vector::y, &Vector::z}) {
    offset_.*axis = GetNextStep(offset_.*axis, destOffset_.*axis, offsetSpeed_);
  }
}

void CameraFight::SetUpAxisRotation(double angle, double speed) {
  destUpAxisAngle_ = angle;
  upAxisAngleSpeed_ = speed;
}

void CameraFight::SetCameraMoveY(double value, double speed) {
  destMoveY_ = value;
  moveYSpeed_ = speed;
}

// ---- Views

void CameraFight::ShowNormal(const Vector& hero) {
  moveY_ = GetNextStep(moveY_, destMoveY_, moveYSpeed_);
  if (upAxisAngle_ != destUpAxisAngle_) {
    upAxisAngle_ = GetNextStep(upAxisAngle_, destUpAxisAngle_, upAxisAngleSpeed_);
    nowUpAxis_ = {std::sin(upAxisAngle_ * kDegree), std::cos(upAxisAngle_ * kDegree), 0};
    if (!isLookAt()) Aim();
  }
  SetDestPosition(hero - offset_ + Vector{0, moveY_, 0}, false, true);
  SetDestLookAt(hero + Vector{0, LookAtOffset, 0}, false, true);
}

std::optional<Vector> CameraFight::AnotherPlace() {
  if (const Ref<SceneObject> another = another_.Lock(); another && another->valid()) {
    anotherPlace_ = another->place();
  }
  return anotherPlace_;
}

// The camera goes round the point that it looks at, a tenth of the way in each tick.
double CameraFight::YawOf(const Vector& lookAt, const Vector& hero, double base) const {
  constexpr double kShare = 0.1, kStill = 0.1;
  const double now = Round(Bearing(hero - lookAt) - Bearing(nowPos_ - lookAt));
  double way = base - now;
  if (way < -180) way += 360;
  if (way > 180) way -= 360;
  return std::abs(way) <= kStill ? now : now + way * kShare;
}

void CameraFight::ShowOnline(const Vector& hero, bool atOnce) {
  const auto other = AnotherPlace();
  if (!other) return ShowNormal(hero);
  Vector lookAt = *other + (hero - *other) * nowOffsetDis_;
  lookAt.y = hero.y + LookAtOffset;
  const double apart = std::hypot(hero.x - other->x, hero.z - other->z);
  double yaw = lineAngle_;
  if (angleAdd_ != 0) yaw += apart / angleAdd_;
  if (yaw > 90 && yaw < 180) yaw = 90;
  if (yaw >= 180 && yaw < 270) yaw = 270;
  const double distance = std::hypot(offset_.x, offset_.z) + apart * distanceAdd_;
  Vector ahead = hero - lookAt;
  ahead.y = 0;
  const double length = std::hypot(ahead.x, ahead.z);
  ahead = length > 0 ? Rotated(ahead * (1 / length), atOnce ? lineAngle_ : YawOf(lookAt, hero, yaw))
                     : Vector{0, 0, -1};
  const double height = std::isnan(offsetYAngle_)
                            ? hero.y - offset_.y + moveY_
                            : hero.y + distance * std::tan(offsetYAngle_ * kDegree);
  SetDestPosition({lookAt.x + ahead.x * distance, height, lookAt.z + ahead.z * distance}, false,
                  true);
  SetDestLookAt(lookAt, false, true);
}

void CameraFight::ShowVertical(const Vector& hero) {
  const auto other = AnotherPlace();
  if (!other) return ShowNormal(hero);
  const double apart = std::hypot(hero.x - other->x, hero.z - other->z);
  if (apart == 0) return;
  Vector aside{-(hero.z - other->z) / apart, 0, (hero.x - other->x) / apart};
  if (aside.z < 0) aside = aside * -1;
  const double back = std::tan(45.0) * apart * 0.5;  // the number 45, as an angle of 45 radians
  Vector lookAt = (hero + *other) * 0.5;
  lookAt.y += LookAtOffset;
  SetDestPosition({lookAt.x + aside.x * back, hero.y - offset_.y + moveY_, lookAt.z + aside.z * back},
                  false, true);
  SetDestLookAt(lookAt, false, true);
}

void CameraFight::ShowFirstPerson(const Vector& hero) {
  const double angle = target() ? target()->actionAngle() : 0;
  SetPosition(hero + Rotated(offset_, angle), true);
  SetLookAt(hero, true);
}

// ---- Switching between them

void CameraFight::Turn(SceneObject* another, int lookType, double offsetY, double speed,
                       double angle, double offsetDis) {
  another_ = another;
  anotherPlace_.reset();
  lineAngle_ = std::isnan(angle) ? 0 : Round(angle);
  lookType_ = lookType;
  if (another && target()) {
    ShowOnline(target()->place(), true);
    JumpThere();
  }
  if (!std::isnan(offsetY)) SetOffset(kNone, offsetY, kNone, speed);
  Take(nowOffsetDis_, offsetDis);
  moveType_ = another ? MOVETYPE_DIRECT : MOVETYPE_UNIFORM;
  mode_ = another ? MODE_ONLINE : MODE_NORMAL;
}

void CameraFight::SetOnlineMode(SceneObject* object, double offsetY, double speed, double angle,
                                double offsetDis) {
  Turn(object, 1, offsetY, speed, angle, offsetDis);
}

void CameraFight::SetDynamic(double offsetY, double speed, double angle, double offsetDis) {
  Turn(target(), 2, offsetY, speed, angle, offsetDis);
}

void CameraFight::SetFightMode(SceneObject* object, double offsetY, double speed) {
  another_ = object;
  anotherPlace_.reset();
  if (!std::isnan(offsetY)) SetOffset(kNone, offsetY, kNone, speed);
  moveType_ = MOVETYPE_UNIFORM;
  mode_ = object ? MODE_VERTICAL : MODE_NORMAL;
}

void CameraFight::SetFirstPersonMode(double x, double y, double z) {
  mode_ = MODE_FIRSTPERSON;
  SetOffset(x, y, z);
}

void CameraFight::SetDistanceAdd(double distanceAdd, double angleAdd) {
  Take(distanceAdd_, distanceAdd);
  Take(angleAdd_, angleAdd);
}

// ---- Whom the hero looks at while he rests

SceneObject* CameraFight::FindFaced(SceneObject& hero, SceneObject*& fallback) const {
  SceneObject* faced = nullptr;
  double nearest = kAffectDis * kAffectDis;
  world_.scene.Each([&](world::DisplayObject& object) {
    SceneObject* enemy = object.AsSceneObject();
    const bool counts = enemy && enemy->isBeAttacked != 0 && enemy->currentData() &&
                        enemy->life() > 0 && enemy->visible() &&
                        enemy->currentGroupID != hero.currentGroupID;
    if (!counts) return true;
    if (!fallback) fallback = enemy;
    const Vector way = enemy->place() - hero.place();
    const double distance = way.x * way.x + way.z * way.z;
    double aside = Round(-Bearing(way) - hero.actionAngle());
    if (aside > 180) aside -= 360;
    if (std::abs(aside) > kAffectAngle || distance >= nearest) return true;
    nearest = distance;
    faced = fallback = enemy;
    return true;
  });
  return faced;
}

void CameraFight::UpdateMasterLook() {
  const Ref<SceneObject> hero(target());
  if (lookType_ == 0 || !hero) return;
  const world::ActionRecord* playing = hero->currentActionData();
  if (!playing || !playing->isReady) {
    masterFrontObj_ = {};
    return;
  }
  const auto isNear = [&](const SceneObject& object) {
    const Vector way = object.place() - hero->place();
    return way.x * way.x + way.z * way.z < kAffectDis * kAffectDis;
  };
  SceneObject* faced = masterFrontObj_.get();
  if (faced && !isNear(*faced)) faced = nullptr;
  SceneObject* fallback = faced;
  if (!faced) masterFrontObj_ = faced = FindFaced(*hero, fallback);
  if (lookType_ == 2) {
    SceneObject* another = another_.get();
    const bool isGone =
        !another || !another->currentData() || !(another->life() > 0) || !another->visible();
    if (isGone || another == hero.get()) another_ = fallback ? fallback : hero.get();
  }
  if (!faced) faced = another_.get();
  if (!faced || faced == hero.get()) return;
  hero->PlayAction(std::string(hero->action()), {.angle = Round(-Bearing(faced->place() - hero->place()))});
}

}  // namespace camera
