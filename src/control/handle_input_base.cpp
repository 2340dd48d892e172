#include "control/handle_input_base.h"

#include <cmath>
#include <numbers>

#include "base/properties/properties_builder.h"
#include "camera/camera_fight.h"
#include "world/objects/scene_object.h"
#include "world/objects/things/prop_object.h"
#include "world/world.h"

namespace control {

namespace {

constexpr double kDegree = std::numbers::pi / 180;

constexpr double kNobody = std::numeric_limits<double>::quiet_NaN();

double Round(double angle) { return std::fmod(std::fmod(angle, 360) + 360, 360); }

}  // namespace

// What lies there to be picked up is nobody's.
bool IsEnemy(const SceneObject& fighter, const SceneObject& other) {
  return other.isBeAttacked != 0 && other.currentData() && other.life() > 0 && other.visible() &&
         other.currentGroupID != fighter.currentGroupID &&
         !dynamic_cast<const world::PropObject*>(&other);
}

SceneObject* NearestEnemy(const SceneObject& fighter) {
  SceneObject* nearest = nullptr;
  double least = 1e9;  // squared
  fighter.world.scene.Each([&](world::DisplayObject& object) {
    SceneObject* other = object.AsSceneObject();
    if (!other || !IsEnemy(fighter, *other)) return true;
    const auto way = other->place() - fighter.place();
    const double distance = way.x * way.x + way.z * way.z;
    if (distance < least) {
      least = distance;
      nearest = other;
    }
    return true;
  });
  return nearest;
}

const base::PropertyTable& HandleInputBase::Properties() {
  using S = HandleInputBase;
  static const base::PropertyTable table =
      base::PropertyTable::Of<S>("input", &EventSource::Properties())
          .Value<[](const S& s) { return base::Ref<base::Host>(s.enemy()); }>("enemy")
          .Number<[](const S& s) { return s.enemyDistance().value_or(kNobody); }>("enemyDistance")
          .Number<[](const S& s) { return s.enemyAngle().value_or(kNobody); }>("enemyAngle")
          .Method<&S::PressAsWritten>("ActiveOneAiCtrl");
  return table;
}

void HandleInputBase::Stop() {
  InputBase::Stop();
  ClearButtonDown();  // what is held is not heard any more
  isDown_ = false;
}

void HandleInputBase::Release() {
  slide_ = false;  // nobody would end it
  if (target()) target()->world.delay.DeleteDelayAction(slideCall_);
  if (slideCall_ != 0) EndSlide();
  for (HandleButton& button : buttons_) EndAfter(button, {});
  InputBase::Release();
  buttons_.clear();
  tables_.clear();
}

void HandleInputBase::Update() {
  if (!isActive()) return;
  HoldButtons();
  // A blow has stopped him while the stick is held: on he goes.
  if (isDown_ && target() && !target()->IsHorMoving()) UpdateJoystick(angle_, power_, orgAngle_);
  if (!isActive() || !target()) return;  // whoever heard of it may have sent him away
  const world::ActionRecord* playing = target()->currentActionData();
  if (const auto faced = targetReadyEnemy.Lock(); faced && playing && playing->isReady) {
    target()->PlayAction(std::string(target()->action()), {.angle = AngleTo(*faced)});
  }
  InputBase::Update();
}

bool HandleInputBase::IsAcceptInput() const {
  const world::FrameRecord* frame = target() ? target()->currentData() : nullptr;
  return frame && !frame->no_input;
}

// ---- The stick

void HandleInputBase::UpdateJoystick(double angle, double power, std::optional<double> source) {
  angle_ = angle;
  power_ = power;
  orgAngle_ = source.value_or(angle);
  SceneObject* fighter = target();
  if (!fighter) return;
  // Who has slid to a stop may run on before he has found his feet.
  if (power != 0 && fighter->action() == "skated") fighter->PlayAction("readySide");
  if (!fighter->playerControlMove()) return;
  if (power != 0) {
    UpdateTarget(angle, power);
  } else if (!BeginSlide()) {
    fighter->Stop();
  }
  LeanCamera(angle, power);
  ResetReadyActionTime();
}

bool HandleInputBase::BeginSlide() {
  SceneObject& fighter = *target();
  const world::ActionRecord* playing = fighter.currentActionData();
  if (!slide_ || !playing || !playing->isRun || !fighter.HasAction("skating")) return false;
  if (fighter.catchSlave) return false;  // with his hands full he treads carefully
  const auto way = fighter.destpos() - fighter.place();
  const double distance = std::hypot(way.x, way.z);
  const double speed = distance > 0 ? fighter.speed * playing->playerMove : 0;
  fighter.PlayAction("skating");
  if (speed > 0) fighter.JumpHor(speed * way.x / distance, speed * way.z / distance, 2);
  world::DelayExec& delay = fighter.world.delay;
  delay.DeleteDelayAction(slideCall_);
  slideCall_ = delay.DelayCall(std::floor(speed / 2), [self = base::Weak<HandleInputBase>(this)] {
    if (const auto driver = self.Lock()) driver->EndSlide();
  });
  return true;
}

void HandleInputBase::EndSlide() {
  slideCall_ = 0;
  if (!target() || target()->action() != "skating") return;
  target()->PlayAction(target()->HasAction("skated") ? "skated" : "readySide");
}

// The fight camera leans into the hero's run, and sinks or rises a little.
void HandleInputBase::LeanCamera(double angle, double power) {
  if (!target()) return;  // whoever heard of the run has sent him away
  world::World& world = target()->world;
  if (world.master.get() != target()) return;
  auto* camera = dynamic_cast<camera::CameraFight*>(world.scene.camera().get());
  if (!camera) return;
  if (power == 0) {
    camera->SetUpAxisRotation(0, 2.0 / 10);
    camera->SetCameraMoveY(0, 20.0 / 10);
    return;
  }
  constexpr double kTicks = 15;
  if (angle < 70 || angle > 290) camera->SetUpAxisRotation(2, 2 / kTicks);
  if (angle > 110 && angle < 250) camera->SetUpAxisRotation(-2, 2 / kTicks);
  if (angle > 200 && angle < 340) camera->SetCameraMoveY(20, 20 / kTicks);
  if (angle > 20 && angle < 160) camera->SetCameraMoveY(-20, 20 / kTicks);
}

double HandleInputBase::CheckAngle(double angle) const {
  const int directions = target()->moveAngleMax();
  if (directions == 0) return angle;
  const double step = 360.0 / directions;
  return Round(std::floor(angle / step + 0.5) * step);
}

void HandleInputBase::UpdateTarget(double angle, double power, double lookAhead) {
  SceneObject& fighter = *target();
  if (lookAhead <= 0) return;
  power = std::min(power, 1.0);
  fighter.speed = power * fighter.maxSpeed;
  angle = CheckAngle(angle) * kDegree;
  const auto offset = [&](double share) {
    const double way = fighter.speed * share * lookAhead;
    return std::abs(way) < 0.001 ? 0 : way;
  };
  world::Walk walk{.action = power < 0.3    ? "walk"
                             : power < 0.65 ? "run"
                                            : "fastRun",
                   .playReady = false};
  walk.angle = FacedAngle();
  if (walk.angle) {
    const double hand = orgAngle_;
    const bool isAhead = hand > 225 && hand < 315;
    const std::string side = hand >= 315 || hand <= 45 ? "Right" : hand < 135 ? "Back" : "Left";
    walk.action = isAhead                                           ? "run"
                  : power < 0.5 && fighter.HasAction("walk" + side) ? "walk" + side
                                                                    : "run" + side;
  }
  if (!fighter.HasAction(walk.action)) walk.action = "run";
  fighter.MoveTo(
      fighter.place() + world::Vector{offset(std::cos(angle)), 0, -offset(std::sin(angle))}, walk);
}

std::optional<double> HandleInputBase::FacedAngle() const {
  const auto faced = targetEnemy.Lock();
  return faced ? std::optional(AngleTo(*faced)) : std::nullopt;
}

void HandleInputBase::LetGo() {
  ClearButtonDown();
  isDown_ = false;
  UpdateJoystick(angle_, 0);
}

void HandleInputBase::ActiveOneAiCtrl(const KeyBoardCtrl& record) {
  const auto share = [](const KeyBoardCtrl::Key& key) { return key.isPressed ? key.value : 0; };
  const double x = share(record.right) - share(record.left);
  const double z = share(record.up) - share(record.down);
  for (const KeyBoardCtrl::Button& button : record.buttons) {
    UpdateButton(button.name, button.key.isPressed);
  }
  isDown_ = record.up.isPressed || record.down.isPressed || record.left.isPressed ||
            record.right.isPressed;
  UpdateJoystick(x == 0 && z == 0 ? 0 : Round(-std::atan2(z, x) / kDegree), std::hypot(x, z));
}

// {left: {isPressed, value}, a: {isPressed}, …}, from a script. A direction that it leaves out
// moves nobody, and stays held if it was.
void HandleInputBase::PressAsWritten(const base::Value& record) {
  if (!isActive()) return;
  const std::pair<std::string_view, KeyBoardCtrl::Key&> directions[] = {
      {"up", told_.up}, {"down", told_.down}, {"left", told_.left}, {"right", told_.right}};
  for (const auto& [name, key] : directions) key.value = 0;
  told_.buttons.clear();
  for (const auto& [name, entry] : record.entries()) {
    if (!entry.has("isPressed")) continue;
    const KeyBoardCtrl::Key told{entry["isPressed"].toBool(),
                                 std::clamp(entry["value"].numberOr(1), 0.0, 1.0)};
    const auto direction = std::find_if(std::begin(directions), std::end(directions),
                                        [&](const auto& row) { return row.first == name; });
    if (direction != std::end(directions)) {
      direction->second = told;
    } else {
      told_.buttons.push_back({std::string(name), told});
    }
  }
  ActiveOneAiCtrl(told_);
}

// ---- Who is near

double HandleInputBase::AngleTo(const SceneObject& other) const {
  return Round(std::atan2(-(other.z() - target()->z()), other.x() - target()->x()) / kDegree);
}

SceneObject* HandleInputBase::enemy() const {
  if (!target()) return nullptr;
  const int tick = target()->world.scene.currentFrame;
  if (nearestTick_ != tick) {
    nearest_ = NearestEnemy(*target());
    nearestTick_ = tick;
  }
  return nearest_.get();
}

std::optional<double> HandleInputBase::enemyDistance() const {
  const SceneObject* other = enemy();
  if (!other) return std::nullopt;
  return std::hypot(other->x() - target()->x(), other->z() - target()->z());
}

std::optional<double> HandleInputBase::enemyAngle() const {
  const SceneObject* other = enemy();
  if (!other) return std::nullopt;
  return Round(AngleTo(*other) - target()->actionAngle());
}

int HandleInputBase::direct() const {
  if (!isDown_ || !target()) return 0;
  const double angle = Round(angle_);
  return angle >= 225 && angle < 315   ? 1
         : angle >= 45 && angle < 135  ? 2
         : angle >= 135 && angle < 225 ? 3
                                       : 4;
}

std::optional<double> HandleInputBase::GetValueByName(std::string_view name) {
  if (name == "direct") return direct();
  if (name == "direct2") {
    if (!isDown_ || !target()) return 0;
    const double aside = Round(angle_ - target()->actionAngle());
    return aside < 90 || aside > 270 ? 1 : 2;
  }
  if (name == "enemyDistance") return enemyDistance().value_or(kNobody);
  if (name == "enemyAngle") return enemyAngle().value_or(kNobody);
  if (name == "attack" && clickTimes_) return *clickTimes_ > 0 ? 1 : 0;
  return InputBase::GetValueByName(name);
}

void HandleInputBase::ClearValueByName(std::string_view name) {
  if (name != "attack" || !clickTimes_) return;
  clickTimes_ = 0;
  clickAngle_.reset();
}

}  // namespace control
