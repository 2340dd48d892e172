#include "control/special/game_user_input_device_parkour.h"

#include "device/system/equipment.h"
#include "protocol/fight_names.h"
#include "world/objects/scene_object.h"
#include "writing/level/controls.h"

namespace control {

using namespace protocol;

namespace {

const ButtonRow kButtons[] = {{"attack", "gongji", kPadB, true, 4, 24},
                              {"jump", "jump", kPadA, true, 4, 24}};

}  // namespace

GameUserInputDeviceParkour::GameUserInputDeviceParkour(Desk desk, Joystick::Mode mode)
    : GameUserInputDevice(std::move(desk), mode) {
  clickTimes_ = 0;
  runsAhead_ = true;
  joystick->SetVisible(false);
  joystick->SetEnable(false);
  InitButton(kButtons);
  const double width = GetButtonByName("attack")->width(), aside = 4 * scale_ + width / 2;
  MoveButton("attack", desk_.equipment.realSize().width - aside - width);
  MoveButton("jump", aside);
}

void GameUserInputDeviceParkour::OnKey(std::string_view id) {
  if (!target()) return;
  id == "jump" ? ClickJump() : ClickAttack();
}

void GameUserInputDeviceParkour::UpdateJoystick(double, double, std::optional<double>) {
  constexpr double kAhead = 0, kPace = 0.7;
  if (!isActive() || !visible() || !target()) return;
  UpdateTarget(kAhead, kPace);
  ResetReadyActionTime();
}

void GameUserInputDeviceParkour::Update() {
  if (!isActive()) return;
  UpdateJoystick(0, 0);
  // However short the press was, he has left the ground.
  if (risesSince_ && frameCount() > *risesSince_ && !IsButtonDown("jump")) {
    risesSince_.reset();
    if (target()->speedY() > 0) target()->StopY();
  }
  GameUserInputDevice::Update();
}

void GameUserInputDeviceParkour::ClickJump() {
  SceneObject& hero = *target();
  if (hero.action() != SceneObject::ACTION_JUMPPOU) jumpTimes_ = 0;
  if (jumpTimes_ >= jumpTotleTime_ || !(jumpSpeed_ > 0)) return;
  // In the air he turns anew, and rises however fast he fell.
  hero.PlayAction(SceneObject::ACTION_JUMPPOU, {.force = true});
  if (hero.speedY() < 0) hero.StopY();
  hero.JumpVec({.speed = jumpSpeed_, .gravity = jumpWeight_});
  ++jumpTimes_;
  risesSince_ = frameCount();
}

void GameUserInputDeviceParkour::ClickAttack() {
  ++*clickTimes_;
  if (!target()->isBreakOff()) return;  // the press waits
  clickTimes_ = 0;
  target()->PlayAction("parkourAttack", {.times = 0});
}

void GameUserInputDeviceParkour::SetParam(const writing::SetParkourParam& param) {
  jumpSpeed_ = param.jumpSpeed.value_or(jumpSpeed_);
  jumpWeight_ = param.jumpWeight.value_or(jumpWeight_);
  jumpTotleTime_ = param.jumpTotleTime.value_or(jumpTotleTime_);
  if (!param.maxSpeed || !target()) return;
  target()->speed = target()->maxSpeed = target()->maxSpeedOrg = *param.maxSpeed;
}

}  // namespace control
