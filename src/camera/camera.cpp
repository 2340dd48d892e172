#include "camera/camera.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "camera/camera_fight.h"
#include "common/maths/math_ex.h"
#include "platform/draw3d/view/view.h"
#include "script/script.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace camera {

using base::Ref;
using base::Value;
using world::WorldEvent;

namespace {

constexpr float kFieldOfView = 45, kFar = 12000, kNear = 20;

platform::draw3d::Vec3 To3D(const Vector& v) { return {float(v.x), float(v.y), float(v.z)}; }

// As data and scripts have it.
Value PositionOf(const Camera& camera) { return common::DataOf(camera.position()); }
Value LookAtOf(const Camera& camera) { return common::DataOf(camera.lookAt()); }
Value NowLookAtOf(const Camera& camera) { return common::DataOf(camera.nowLookAtVec()); }
Value TargetOf(const Camera& camera) { return Ref<base::Host>(camera.target()); }
void SetTargetOf(Camera& camera, const Value& target) {
  camera.SetTarget(target.hostAs<SceneObject>().get());
}

}  // namespace

Camera::Camera(world::World& world) : world_(world), camera3D_(world.view->camera()) {}

Camera::~Camera() = default;

const base::PropertyTable& Camera::Properties() {
  using C = Camera;
  static const base::PropertyTable table =
      base::PropertyTable::Of<C>("Camera", &world::EventSource::Properties())
          .Number<&C::lookAtOffsetX>("lookAtOffsetX")
          .Bool<&C::xNoRetreat>("xNoRetreat")
          .Bool<&C::zNoRetreat>("zNoRetreat")
          .Number<&C::angle>("angle")
          .Value<&PositionOf>("position")
          .Value<&LookAtOf>("lookAt")
          .Value<&NowLookAtOf>("nowLookAtVec")
          .Value<&TargetOf, &SetTargetOf>("target")
          .Method<&C::UpdateAt>("Update")
          .Method<&C::PutAt>("SetPosition")
          .Method<&C::LookTo>("SetLookAt")
          .Method<&C::Shows>("isInFrustumVec")
          .Method<&C::MoveTo>("MoveTo")
          .Method<&C::SetNearLen>("SetNearLen")
          .Method<&C::SetCameraZMapInfo>("SetCameraZMapInfo")
          .Method<&C::SetMasterLook>("SetMasterLook")
          .Method<&C::ScriptCallFunction>("ScriptCallFunction");
  return table;
}

base::Scope* Camera::subscriptions() {
  return isThere() ? world_.scene.subscriptions() : nullptr;
}

void Camera::Init(const Value& config) {
  config_ = config;
  camera3D_->lens.far = float(config["far"].numberOr(kFar));
  camera3D_->lens.near = float(config["near"].numberOr(kNear));
  camera3D_->lens.fieldOfView = kFieldOfView;
  lookAtOffsetX = config["lookAtOffsetX"].numberOr(0);
  playerLookScaleY_ = config["playerLookScaleY"].numberOr(playerLookScaleY_);
  lookHeight_ = config["lookHeight"].numberOr(0);
  minY_ = config["minY"].toNumber();
  maxY_ = config["maxY"].toNumber();
  depths_ = destDepths_ = {config["minZ"].toNumber(), config["maxZ"].toNumber(),
                           config["minPlayerZ"].toNumber(), config["maxPlayerZ"].toNumber()};
  const double numbers[] = {minY_, maxY_, depths_.minZ, depths_.maxZ, depths_.minPlayerZ,
                            depths_.maxPlayerZ};
  canFollow_ = std::none_of(std::begin(numbers), std::end(numbers),
                            [](double number) { return std::isnan(number); }) &&
               depths_.minPlayerZ != depths_.maxPlayerZ;
  Update({}, false, true);
  const auto place = camera3D_->position();
  SetPosition({place.x, place.y, place.z});
  camera3D_->Snap();
  if (const std::string text = config["script"].textOr(""); !text.empty()) {
    script_ = world_.scripts.Bring(text);
  }
  if (script_) script_->call("Init", {Ref<base::Host>(this), config_});
  if (!isThere()) return;
  ticks_ = world_.scene.Listen(WorldEvent::ENTER_FRAME, {this, [this](base::Event&) { OnTick(); }});
}

void Camera::Release() {
  if (const auto script = std::exchange(script_, {})) script->callIfThere("Release");
  while (!effects_.empty()) {
    const Ref<ICameraEffect> effect = effects_.front();
    effect->Release();
    std::erase(effects_, effect);
  }
  ticks_.Cancel();
  target_ = {};
  camera3D_ = {};  // whoever still holds this one must not move the picture of the next
}

void Camera::SetTarget(SceneObject* target) {
  target_ = target;
  if (target) Update(target->place(), target->x() != target->destpos().x, true);
}

// ---- A tick

void Camera::OnTick() {
  if (!allowUpdate_) return;
  if (const Ref<SceneObject> target = target_.Lock(); target && target->valid()) {
    Update(target->place(), target->x() != target->destpos().x);
  }
  if (!isThere()) return;
  Move();
  UpdateMasterLook();
}

void Camera::Update(const Vector& at, bool moving, bool force) {
  if (script_ && script_->call("Update", {at.x, at.y, at.z, moving, force}).toBool()) return;
  if (force) destLookAt_.x = destpos_.x = at.x;
  if (!canFollow_) {
    const bool isAlone = config_["script"].textOr("").empty();  // a script may place it
    if (force && isAlone) base::ReportError("camera", "the configuration says not how to follow");
    return LookFromAside(at);
  }
  StepDepths();
  const double depth = depths_.maxPlayerZ - depths_.minPlayerZ;
  const double share = depth == 0 ? 0 : (at.z - depths_.minPlayerZ) / depth;
  const auto within = [](double value, double least, double most) {
    return value < least ? least : value > most ? most : value;
  };
  SetDestPosition(
      {at.x, within(minY_ + share * (maxY_ - minY_), minY_, maxY_),
       within(depths_.minZ + share * (depths_.maxZ - depths_.minZ), depths_.minZ, depths_.maxZ)});
  const double raised = at.y < 2 ? 0 : at.y * playerLookScaleY_;
  SetDestLookAt({at.x, raised + lookHeight_ - at.z / 10, at.z});
}

// As the fight camera stands.
void Camera::LookFromAside(const Vector& at) {
  SetDestPosition(at - Vector{CameraFight::kOffsetX, CameraFight::kOffsetY, CameraFight::kOffsetZ});
  SetDestLookAt(at + Vector{0, CameraFight::LookAtOffset, 0});
}

Vector Camera::Glide(const Vector& now, const Vector& to, double length) const {
  const Vector way = to - now;
  const double distance = std::sqrt(way.Dot(way));
  return distance <= length ? to : now + way * (length / distance);
}

void Camera::Move() {
  if (!isLookAt()) return;
  if (moveType_ == MOVETYPE_DIRECT) {
    nowPos_ = destpos_;
    nowLookAt_ = destLookAt_;
  } else {
    constexpr double kAlone = 25, kFaster = 1.2;
    const double length = target_ ? target_->maxSpeed * kFaster : kAlone;
    nowPos_ = Glide(nowPos_, destpos_, length);
    nowLookAt_ = Glide(nowLookAt_, destLookAt_, length);
  }
  Aim();
}

void Camera::Aim() {
  camera3D_->SetPosition(To3D(nowPos_));
  if (nowPos_ != nowLookAt_) camera3D_->LookAt(To3D(nowLookAt_), To3D(nowUpAxis_));
  camera3D_->SetPosition(To3D(nowPos_ + shake_));
}

void Camera::SetShake(const Vector& offset) {
  shake_ = offset;
  Aim();
}

// ---- Places and their limits

void Camera::SetDestPosition(Vector position, bool force, bool skipLines) {
  if (!force && !skipLines) sceneLineSet.ProcessCamera(*this, destpos_, position);
  if (!force && xNoRetreat) position.x = std::max(position.x, destpos_.x);
  if (!force && zNoRetreat) position.z = std::max(position.z, destpos_.z);
  destpos_ = position;
}

void Camera::SetDestLookAt(Vector lookAt, bool force, bool skipLines) {
  lookAt.x += lookAtOffsetX;
  if (!force && !skipLines) {
    sceneLineSet.ProcessCamera(*this, destLookAt_, lookAt, lookAtOffsetX);
  }
  if (!force && xNoRetreat) lookAt.x = std::max(lookAt.x, destLookAt_.x);
  if (!force && zNoRetreat) lookAt.z = std::max(lookAt.z, destLookAt_.z);
  destLookAt_ = lookAt;
}

void Camera::SetPosition(const Vector& position, bool force) {
  SetDestPosition(position, force);
  nowPos_ = destpos_;
  camera3D_->SetPosition(To3D(nowPos_ + shake_));
}

void Camera::SetLookAt(const Vector& lookAt, bool force) {
  SetDestLookAt(lookAt, force);
  nowLookAt_ = destLookAt_;
  Aim();
}

void Camera::PutAt(const Value& position, bool force) { SetPosition(common::ReadVector(position), force); }

void Camera::LookTo(const Value& lookAt, bool force) { SetLookAt(common::ReadVector(lookAt), force); }

void Camera::JumpThere() {
  nowPos_ = destpos_;
  nowLookAt_ = destLookAt_;
  Aim();
  camera3D_->Snap();
}

void Camera::MoveTo(double x, double y, double z) {
  SetPosition({x, y, std::isnan(z) ? 0 : z}, true);
  SetLookAt({x, destLookAt_.y, destLookAt_.z});
}

double Camera::angle() const {
  const Vector way = destLookAt_ - destpos_;
  return common::WayAngle(way.x, way.z);
}

bool Camera::isInFrustumVec(const Vector& point) const {
  const auto planes = world_.view->camera()->Planes();
  return std::all_of(planes.begin(), planes.end(), [&](const auto& plane) {
    return plane.x * point.x + plane.y * point.y + plane.z * point.z - plane.w >= 0;
  });
}

// ---- Depths

double Camera::GetNextStep(double current, double target, double step) {
  return std::abs(target - current) <= step ? target
                                            : current + (target > current ? step : -step);
}

void Camera::SetCameraZMapInfo(double minZ, double maxZ, double minPlayerZ, double maxPlayerZ,
                               double speed) {
  const auto set = [](double& bound, double value) {
    if (!std::isnan(value)) bound = value;
  };
  set(destDepths_.minZ, minZ);
  set(destDepths_.maxZ, maxZ);
  set(destDepths_.minPlayerZ, minPlayerZ);
  set(destDepths_.maxPlayerZ, maxPlayerZ);
  depthSpeed_ = std::isnan(speed) ? 30 : speed;
}

void Camera::StepDepths() {
  for (double Depths::*bound :
       {&Depths::minZ, &Depths::maxZ, &Depths::minPlayerZ, &Depths::maxPlayerZ}) {
    depths_.*bound = GetNextStep(depths_.*bound, destDepths_.*bound, depthSpeed_);
  }
}

// ---- Effects

void Camera::AddEffect(const Ref<ICameraEffect>& effect) {
  effects_.push_back(effect);
  allowUpdate_ = allowUpdate_ && effect->allowUpdate();
}

void Camera::DelEffect(ICameraEffect* effect) {
  const auto found = std::find_if(effects_.begin(), effects_.end(),
                                  [&](const auto& one) { return one.get() == effect; });
  if (found != effects_.end()) effects_.erase(found);
  allowUpdate_ = std::all_of(effects_.begin(), effects_.end(),
                             [](const auto& one) { return one->allowUpdate(); });
}

void Camera::ScriptCallFunction(const std::string&, const Value& params) {
  if (script_) script_->callIfThere("SetParam", {params.isList() ? params[0] : params});
}

}  // namespace camera
