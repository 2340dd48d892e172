// What a written frame does to a fighter, and how he gets from one action into another.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "world/objects/marks/area_debug.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

namespace {

constexpr double kDegree = std::numbers::pi / 180;

// The player's stick turns a jump only when it points more aside than up or down.
bool TurnsAside(double angle) {
  return angle < 67.5 || (angle >= 112.5 && angle < 250.5) || angle >= 292.5;
}

}  // namespace

bool SceneObject::ProcessFrame(int frame) {
  // He may lose his model in the middle of his own blow.
  const base::Ref<ResourceData> keep = model();
  const FrameRecord* record = GetFrameData(frame);
  if (!record) return true;
  if (record->distance != 0) StepForward(record->distance);
  const EffectContext here{.effectPos = place(), .offsetScale = scaleX()};
  if (world.fight.Trigger(record->frame_trigger, *this, here)) return false;
  if (world.fight.Process(*this, *record) == Fight::Outcome::Jumped || !valid()) return false;

  const bool isSpecial = wushuang_ != 0;
  const bool follows = record->wushuangGoto == FrameRecord::Goto::Always ||
                       (record->wushuangGoto == FrameRecord::Goto::Special) == isSpecial;
  const bool jumped = follows && FollowGotos(*record);
  if (attackedTimeReal > 0) --attackedTimeReal;
  if (input_) input_->Update();
  if (catchSlave) {
    const RoleDescriptor* slave = catchSlave->role();
    const auto hold = [&](std::optional<double> offset, double Vector::*axis,
                          std::optional<double> RoleDescriptor::*own) {
      if (offset) catchSlave->catchOffset.*axis = *offset + (slave ? (slave->*own).value_or(0) : 0);
    };
    hold(record->catchOffsetX, &Vector::x, &RoleDescriptor::beCatchOffsetX);
    hold(record->catchOffsetY, &Vector::y, &RoleDescriptor::beCatchOffsetY);
    hold(record->catchOffsetZ, &Vector::z, &RoleDescriptor::beCatchOffsetZ);
  }
  if (catchMaster && !catchMaster->valid()) catchMaster = nullptr;
  if (catchMaster) {
    FollowCarrier();
  } else {
    ProcessJump();
    ProcessMove();
  }
  if (!valid()) return false;
  ProcessBuffer();
  if (areaDebug_ && valid()) areaDebug_->UpdateArea(*this);
  return !jumped && valid();
}

void SceneObject::StepForward(double distance) {
  const double angle = actionAngle() * kDegree;
  Vector to = place() + Vector{std::cos(angle) * distance, 0, -std::sin(angle) * distance};
  if (!ignoreMapHeight) to = world.map.CoordAvaible(place(), to, heightAreaID(), id);
  if (!IsMoving()) {
    SetPosition(to);
    return;
  }
  SetX(to.x);
  SetY(to.y);
  SetZ(to.z);
}

// True when he went on to another action or frame.
bool SceneObject::FollowGotos(const FrameRecord& frame) {
  if (frame.frame_goto) return FrameJump(*frame.frame_goto);
  if (!frame.input_goto.empty()) {
    bool jumped = false;
    for (const Jump& jump : frame.input_goto) {
      if (!input_ || !input_->Check(jump.condition)) continue;
      const auto angle = input_->clickAngle();
      input_->ClearCheck(jump.condition);
      jumped = FrameJump(jump, angle);
    }
    return jumped;
  }
  static const Condition kNoAttack[] = {{"attack", Operator::Equal, 0}};
  return frame.noinput_goto && input_ && !input_->Check(kNoAttack) &&
         FrameJump(*frame.noinput_goto);
}

void SceneObject::FollowCarrier() {
  const double angle = actionAngle() * kDegree;
  const double ahead = catchOffset.x, aside = catchOffset.z;
  if (actionAngle() != catchMaster->actionAngle()) {
    PlayAction(std::string(action()), {.angle = catchMaster->actionAngle()});
  }
  SetPosition(catchMaster->place() + Vector{ahead * std::cos(angle) + aside * std::sin(angle),
                                            catchOffset.y,
                                            -ahead * std::sin(angle) + aside * std::cos(angle)});
}

// The turn that a jump makes towards the nearest enemy, for one action.
std::optional<double> SceneObject::TurnOf(const Jump& jump) const {
  if (!jump.angleOnce || !input_) return std::nullopt;
  const double values[] = {input_->enemyAngle().value_or(kUnset),
                           input_->enemyDistance().value_or(kUnset)};
  const double turn = jump.angleOnce->Evaluate(values).value_or(kUnset);
  if (std::isnan(turn)) return std::nullopt;  // it asks for an enemy, and there is none
  return turn < 0 ? turn + 360 : turn >= 360 ? turn - 360 : turn;
}

bool SceneObject::FrameJump(const Jump& jump, std::optional<double> given) {
  if (jump.chance < 1 && world.random.next() > jump.chance) return false;
  const std::string next = jump.action.empty() ? action() : jump.action;
  int begin = jump.frame;
  if (jump.randMaxFrame >= begin) begin += world.random.below(jump.randMaxFrame - begin + 1);
  std::optional<double> turned = given;
  if (!turned && input_ && input_->isDown()) turned = input_->angle();
  double angle = jump.isOppo ? std::fmod(this->angle() + 180, 360) : this->angle();
  if (!jump.keepsAngle && next != action() && turned && TurnsAside(*turned)) angle = *turned;
  return PlayAction(next, {.angle = angle,
                           .beginFrame = begin,
                           .force = true,
                           .times = 0,
                           .endFrame = jump.endFrame,
                           .angleOnce = TurnOf(jump)});
}

// Whoever falls does it to the end: else he would stand there without life, and never be beaten.
bool SceneObject::PlayAction(std::string_view action, const Play& how) {
  if (isFalling_) {
    if (how.angle && action == this->action()) SetAngle(*how.angle);  // his carrier has turned
    return false;
  }
  if (catchSlave && role()) {
    const ActionRecord* record = role()->Find(action);
    if (record && record->isReady) action = ACTION_READYCATCH;
    if (record && record->isRun) action = ACTION_WALK_CATCH;
  }
  return DisplayObject::PlayAction(action, how);
}

void SceneObject::DisplayFrame(int frame) {
  DisplayObject::DisplayFrame(frame);
  if (rangeMarks_.mode() != 0 && !rangeMarks_.Draw(*this, frame)) HideAttackRange(false);
}

}  // namespace world
