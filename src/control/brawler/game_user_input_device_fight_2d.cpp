#include "control/brawler/game_user_input_device_fight_2d.h"

#include <algorithm>
#include <cmath>

#include "common/maths/math_ex.h"
#include "protocol/fight_names.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace control {

using namespace protocol;
using world::ButtonEvent;

namespace {

const ButtonRow kButtons[] = {
    {"attack", "gongji", kPadB, true, 2, 24, platform::draw2d::Rect{0, 0, 500, 500}},
    {"attackK0", "jueji", kPadA, true, 70, 84},
    {"wushuang", "wushuang", kPadY, false, 1, 165},
    {"help", "fangyu", kPadX, true, 3, 95},
    {"jump", "jump", "", true, 85, 24, platform::draw2d::Rect{-50, 0, 20, 500}},
};

}  // namespace

GameUserInputDeviceFight2D::GameUserInputDeviceFight2D(Desk desk, Joystick::Mode mode)
    : GameUserInputDevice(std::move(desk), mode) {
  clickTimes_ = 0;
  InitButton(kButtons);
  if (!desk_.order.hero.jumps) DisableButton("jump");  // a skill that he has yet to learn
  for (const char* key : {"a", "c", "d"}) AddKeyButton(key);
  Button& attack = *GetButtonByName("attack");
  attack.Listen(ButtonEvent::MOUSE_DOWN, Heard([this] {
                  if (target()) attackButtonTick_ = target()->world.scene.currentFrame;
                }));
  // After a long hold nothing more is to come.
  attack.Listen(ButtonEvent::MOUSE_UP, Heard([this] {
                  if (!target()) return;
                  const world::World& world = target()->world;
                  const int held = world.scene.currentFrame - attackButtonTick_;
                  if (held > world.fight.fightConfig()["attackPeriod"].toNumber()) clickTimes_ = 0;
                }));
  InitCharge();
  InitSkills();
}

void GameUserInputDeviceFight2D::Start() {
  GameUserInputDevice::Start();
  clickTimes_ = 0;
}

// In a film he neither burns on nor uses the skill that was pressed before it.
void GameUserInputDeviceFight2D::Stop() {
  GameUserInputDevice::Stop();
  skillDelayCheck_.Clear();
  if (gathers_) EndGathering();
}

void GameUserInputDeviceFight2D::Update() {
  if (!isActive()) return;
  GameUserInputDevice::Update();
  if (target()) UpdateSkill();
}

void GameUserInputDeviceFight2D::OnKey(std::string_view id) {
  using Self = GameUserInputDeviceFight2D;
  static constexpr std::pair<std::string_view, void (*)(Self&)> kKeys[] = {
      {"attack", [](Self& self) { self.ClickAttack(); }},
      {"a", [](Self& self) { self.ClickAttack(); }},
      {"c", [](Self& self) { self.Attack(false, "K1"); }},
      {"d", [](Self& self) { self.Attack(false, "K2"); }},
      {"attackK0", [](Self& self) { self.AskSkill(); }},
      {"help", [](Self& self) { self.AskAssist(); }},
      {"wushuang", [](Self& self) { self.ClickWuShuang(); }},
      {"jump", [](Self& self) { self.Jump(); }}};
  const auto key = std::ranges::find(kKeys, id, [](const auto& row) { return row.first; });
  if (target() && key != std::end(kKeys)) key->second(*this);
}

// ---- The blow that finds its enemy

namespace {

struct Found {
  const SceneObject* enemy = nullptr;
  double distance = 750;
  double angle = 0;
  bool lies() const { return enemy->action().find("pickUp") != std::string::npos; }
  bool isRaised() const { return enemy->y() > 10; }
};

constexpr double kTouch = 20, kNear = 60, kStrike = 150, kRush = 450;

std::string Against(const Found& one) { return one.lies() && !one.isRaised() ? "step" : "attack0"; }
std::string Ahead(const Found& one) {
  return one.distance < kStrike ? "attack0" : one.distance < kRush ? "rush" : "runRush";
}
std::string Back(const Found& one) { return one.distance < kTouch ? "attack0" : "back"; }

std::string Choose(const Found& front, const Found& behind) {
  if (front.enemy && behind.enemy) {
    const Found& near = behind.distance < front.distance ? behind : front;
    if (front.distance < kNear && behind.distance < kNear) return Against(near);
    if (near.distance < kNear && near.lies()) return Against(near);
    return front.distance < behind.distance ? Ahead(front) : Back(behind);
  }
  if (front.enemy) return front.distance < kNear && front.lies() ? Against(front) : Ahead(front);
  if (behind.enemy)
    return behind.distance < kNear && behind.lies() ? Against(behind) : Back(behind);
  return "attack0";
}

}  // namespace

std::string GameUserInputDeviceFight2D::ChooseAttack(double& angle) const {
  const SceneObject& hero = *target();
  Found front, behind;
  hero.world.scene.Each([&](world::DisplayObject& object) {
    const SceneObject* other = object.AsSceneObject();
    if (!other || !IsEnemy(hero, *other)) return true;
    const double x = other->x() - hero.x(), z = other->z() - hero.z();
    const double way = common::WayAngle(x, z);
    const double aside = std::abs(way - hero.actionAngle());
    Found& side = aside < 90 || aside >= 270 ? front : behind;
    const double distance = std::hypot(x, z);
    if (distance < side.distance) side = {other, distance, way};
    return true;
  });
  angle = front.angle;
  return Choose(front, behind);
}

void GameUserInputDeviceFight2D::PlayBlow(std::string_view action, std::optional<double> angle) {
  SceneObject& hero = *target();
  clickTimes_ = 0;
  hero.PlayAction(action, {.angle = angle, .times = 0});
  if (!hero.playerControlMove()) hero.Stop(false);
}

void GameUserInputDeviceFight2D::ClickAttack() {
  SceneObject& hero = *target();
  if (!IsAcceptInput()) return;
  ++*clickTimes_;
  clickAngle_ = isDown() ? GetClickAngle() : std::nullopt;
  if (!hero.isBreakOff()) return;  // the press waits for a frame that takes it
  constexpr double kMercy = 0.4;
  double angle = 0;
  std::string action = hero.catchSlave ? "throw" : ChooseAttack(angle);
  if (action == "step" && hero.world.random.next() < kMercy) action = "attack0";
  if (!hero.HasAction(action)) action = "attack0";
  PlayBlow(action, action == "runRush" ? std::optional(angle) : std::nullopt);
  TryAutoHideButtonTip("attack", buttonTipType_);
}

void GameUserInputDeviceFight2D::Jump() {
  SceneObject& hero = *target();
  if (!hero.isBreakOff() || hero.IsJumping()) return;
  constexpr const char* kJumps[] = {"jump", "jump", "jumpBack", "jumpLeft", "jumpRight"};
  std::string action = targetEnemy ? kJumps[direct()] : "jump";
  if (!hero.HasAction(action)) action = "jump";
  clickTimes_ = 0;
  hero.PlayAction(action);
  TryAutoHideButtonTip("jump", buttonTipType_);
}

std::optional<double> GameUserInputDeviceFight2D::GetClickAngle() const {
  return targetEnemy ? target()->angle() : angle();
}

std::optional<double> GameUserInputDeviceFight2D::GetValueByName(std::string_view name) {
  return name == "hide" ? 0 : HandleInputBase::GetValueByName(name);  // no button hides him
}

std::optional<double> GameUserInputDevicePoint::GetClickAngle() const { return target()->angle(); }

}  // namespace control
