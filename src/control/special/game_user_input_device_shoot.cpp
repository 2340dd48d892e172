#include "control/special/game_user_input_device_shoot.h"

#include <cmath>
#include <numbers>

#include "base/codec/json.h"
#include "camera/camera.h"
#include "device/system/equipment.h"
#include "protocol/fight_names.h"
#include "world/objects/things/bullet.h"
#include "world/world.h"

namespace control {

using namespace protocol;
using base::Value;
using world::Vector;
using world::WorldEvent;

namespace {

constexpr double kDegree = std::numbers::pi / 180;

const ButtonRow kButtons[] = {{"attack", "gongji", kPadB, true, 4, 24},
                              {"attackK0", "jueji", kPadA, false, 90, 24}};

const Value& FirstShell() {
  static const Value shell = base::ParseJson(R"({
      "url": "res/world/role/zidan1", "speed": 50, "attack": 100, "effectId": "zidan1"})");
  return shell;
}

const Value& MuzzlesAlongZ() {
  static const Value muzzles = base::ParseJson(R"({
      "zidan1": [{"id": "sound", "volume": 0.5, "className": {
                    "fight_shoot0": 1, "res/sound/rocket1.mp3": 1, "res/sound/rocket2.mp3": 1}},
                 {"id": "particle", "className": "muzzle0", "angle": "same", "follow": 1,
                  "x": 70, "y": 85, "z": -40, "rotationX": 60}],
      "zidan2": [{"id": "sound", "volume": 0.25, "className": {
                    "fight_shoot1": 1, "res/sound/rocket3.mp3": 1, "res/sound/rocket4.mp3": 1}},
                 {"id": "particle", "className": "muzzle1", "angle": "same", "follow": 1,
                  "x": 70, "y": 85, "z": -40, "rotationX": 60}]})");
  return muzzles;
}

const Value& MuzzlesAlongX() {
  static const Value muzzles = base::ParseJson(R"({
      "zidan1": [{"id": "sound", "className": "fight_shoot", "volume": 1},
                 {"id": "particle", "className": "muzzle0", "angle": "same", "follow": 1,
                  "x": 92, "y": 60, "z": -23}],
      "zidan2": [{"id": "sound", "className": "fight_shoot", "volume": 1},
                 {"id": "particle", "className": "muzzle1", "angle": "same", "follow": 1,
                  "x": 90, "y": 60, "z": -23, "rotationX": 90}]})");
  return muzzles;
}

}  // namespace

GameUserInputDeviceShoot::GameUserInputDeviceShoot(Desk desk, Joystick::Mode mode)
    : GameUserInputDeviceShoot(std::move(desk), mode,
                               {.alongX = false,
                                .facing = 270,
                                .lookAhead = 2,
                                .attackJianGe = 6,
                                .keepsInView = true,
                                .muzzles = MuzzlesAlongZ()}) {}

GameUserInputDeviceShoot1::GameUserInputDeviceShoot1(Desk desk, Joystick::Mode mode)
    : GameUserInputDeviceShoot(std::move(desk), mode,
                               {.alongX = true,
                                .facing = 0,
                                .lookAhead = 10,
                                .attackJianGe = 0,
                                .keepsInView = false,
                                .muzzles = MuzzlesAlongX()}) {}

GameUserInputDeviceShoot::GameUserInputDeviceShoot(Desk desk, Joystick::Mode mode,
                                                   const Field& field)
    : GameUserInputDevice(std::move(desk), mode), field_(field), zidan_(FirstShell()) {
  runsAhead_ = true;
  InitButton(std::span(kButtons, field.alongX ? 1 : 2));
  buttons_.front().button->isGrip = true;  // the gun: who aims doesn't look at his other thumb
  const double half = buttons_.front().button->width() / 2, inset = 20 * scale_;
  for (const Widget& widget : buttons_) MoveButton(widget.id, widget.button->x() + inset - half);
}

void GameUserInputDeviceShoot::SetTarget(SceneObject* target) {
  if (this->target()) this->target()->angleMode = angleMode_;  // other controls turn him again
  GameUserInputDevice::SetTarget(target);
  if (!target) return;
  angleMode_ = target->angleMode;
  target->angleMode = SceneObject::ANGLE_MODE_1D;
  target->forceAngle = field_.facing;
  if (field_.attackJianGe > 0) return;
  ChangeButtonPeriod("attack", target->world.fight.fightConfig()["attackPeriod"].toInt());
}

void GameUserInputDeviceShoot::ChangeZiDan(const Value& shell) { zidan_ = shell; }

// ---- Going ahead

void GameUserInputDeviceShoot::UpdateJoystick(double angle, double power,
                                              std::optional<double> source) {
  SetStick(source.value_or(angle), power);
  Steer();
}

void GameUserInputDeviceShoot::Update() {
  if (!isActive()) return;
  Steer();
  GameUserInputDevice::Update();
}

void GameUserInputDeviceShoot::Steer() {
  constexpr double kLeast = 0.1, kUsual = 0.5, kMost = 0.9, kAside = 0.8;  // of his top speed
  if (!isActive() || !target() || !target()->playerControlMove()) return;
  SceneObject& hero = *target();
  const double power = std::min(this->power(), 1.0);
  const double across = power > 0 ? std::cos(angle() * kDegree) : 0;
  const bool isBack = std::sin(angle() * kDegree) > 0;
  double ahead = kUsual;
  if (power > 0) {
    const double limit = isBack ? kLeast : kMost;
    ahead = limit + (kUsual - limit) * std::abs(across);
  }
  if (cameraStop_) ahead -= kUsual;
  const auto offset = [&](double share) {
    const double way = share * hero.maxSpeed * field_.lookAhead;
    return std::abs(way) < 0.001 ? 0 : way;
  };
  const double forward = offset(ahead), aside = offset(power * kAside * across);
  const Vector to =
      hero.place() + (field_.alongX ? Vector{forward, 0, aside} : Vector{aside, 0, forward});
  hero.speed = std::hypot(ahead, kAside * across) * hero.maxSpeed;
  if (field_.keepsInView) {
    constexpr Vector kAhead{0, 0, 20};
    const auto camera = hero.world.scene.camera().as<camera::Camera>();
    const bool leaves = camera && !camera->isInFrustumVec(to + kAhead) &&
                        camera->isInFrustumVec(hero.place() + kAhead);
    if (leaves) return;
  }
  const bool rests = !field_.alongX && ahead == 0 && power == 0;
  hero.MoveTo(to, {.action = rests ? "readySide" : "run", .playReady = false});
}

// ---- Shooting

void GameUserInputDeviceShoot::OnKey(std::string_view id) {
  SceneObject* hero = target();
  if (!hero) return;
  if (id == "attackK0") {
    if (!IsAcceptInput()) return;
    hero->PlayAction("K0");
    if (!hero->playerControlMove()) hero->Stop(false);
    return;
  }
  const int now = hero->world.scene.currentFrame;
  if (now - attackFrame_ < field_.attackJianGe) return;
  attackFrame_ = now;
  if (!IsAcceptInput()) return;
  Shoot();
  TryAutoHideButtonTip("attack", buttonTipType_);
}

// From the hero, turned as he is.
Vector GameUserInputDeviceShoot::FindGun() const {
  Vector gun{50, 60, 0};
  const world::FrameRecord* frame = target()->currentData();
  const Value& role = target()->totalData();
  if (frame && frame->gunOffsetX) {
    gun = {*frame->gunOffsetX, frame->gunOffsetY.value_or(0), frame->gunOffsetZ.value_or(0)};
  } else if (!role["gunOffsetX"].isNothing()) {
    gun = {role["gunOffsetX"].toNumber(), role["gunOffsetY"].numberOr(0),
           role["gunOffsetZ"].numberOr(0)};
  }
  const double angle = target()->actionAngle() * kDegree;
  const double cos = std::cos(angle), sin = std::sin(angle);
  return {gun.x * cos + gun.z * sin, gun.y, gun.z * cos - gun.x * sin};
}

void GameUserInputDeviceShoot::Shoot() {
  SceneObject& hero = *target();
  gunOffset_ = FindGun();
  const auto bullet = base::MakeRef<world::Bullet>(hero.world);
  bullet->id = "bullet_" + std::to_string(bulletIDIndex_++);
  bullet->masterID = hero.id;
  bullet->SetGroupID(hero.groupID());
  bullet->speed = bullet->maxSpeed = bullet->maxSpeedOrg = zidan_["speed"].toNumber();
  bullet->attack = bullet->attackOrg = zidan_["attack"].toNumber();
  bullet->ignoreMapHeight = true;
  bullet->SetPosition(hero.place() + Vector{std::trunc(gunOffset_.x) + 20, gunOffset_.y,
                                            std::trunc(gunOffset_.z) + 50});
  bullet->PlayAction("readySide", {.angle = hero.actionAngle()});
  bullet->SetUseShadow(field_.alongX ? SceneObject::kPlane : SceneObject::kNone);
  // Their models stand on their noses.
  (field_.alongX ? bullet->bodyContainer->rotationZ : bullet->bodyContainer->rotationX) =
      field_.alongX ? 90 : -90;
  const double scale = zidan_["scale"].numberOr(1);
  bullet->SetScale(scale, scale, scale);
  bullet->Listen(WorldEvent::COMPLETE, {this, [this](base::Event& event) {
                                          Send(static_cast<SceneObject&>(*event.target));
                                        }});
  bullet->Listen(WorldEvent::LOAD_ERROR, {this, [](base::Event& event) {
                                            auto& lost = static_cast<SceneObject&>(*event.target);
                                            lost.world.scene.RemoveObject(std::string(lost.id));
                                          }});
  bullet->SetURL(zidan_["url"].toText());
  hero.world.scene.AddObject(bullet);
  hero.world.effects().Play(field_.muzzles[zidan_["effectId"].toText()],
                            {.effectPos = hero.place()}, &hero);
}

// Its model is there.
void GameUserInputDeviceShoot::Send(SceneObject& bullet) const {
  constexpr double kFar = 1000;
  bullet.MoveTo(
      bullet.place() + Vector{std::trunc(kFar * gunOffset_.x), 0, std::trunc(kFar * gunOffset_.z)},
      {.action = "readySide"});
  bullet.SetInput(base::MakeRef<InputBase>());
}

}  // namespace control
