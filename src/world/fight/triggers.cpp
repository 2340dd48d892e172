// What a frame sets off when it begins, when it hits, or when its fighter is hit in it.
#include <cmath>
#include <numbers>

#include "world/fight/fight.h"
#include "world/objects/scene_object.h"
#include "world/world.h"
#include "writing/role/triggers.h"

namespace world {

using base::Ref;

namespace {

constexpr double kDegree = std::numbers::pi / 180;

// `common::WayAngle` rounds the last digit otherwise, and fights of the same chance would end
// otherwise, too.
double AngleTo(const Vector& from, const Vector& to) {
  const double angle = std::atan2(-(to.z - from.z), to.x - from.x) / kDegree;
  return angle < 0 ? angle + 360 : angle;
}

// Offsets are told ahead of him and to his side.
Vector Turned(const Vector& v, double degrees) {
  const double cos = std::cos(degrees * kDegree), sin = std::sin(degrees * kDegree);
  return {v.x * cos + v.z * sin, v.y, -v.x * sin + v.z * cos};
}

double Width(const SceneObject& object) {
  const auto bound = object.bound();
  return bound ? bound->size.x : 0;
}

// The angle at which a "playaction" is played: to the point where it ends, or towards the striker,
// if it is for a line or he stands apart.
double AngleOf(const Trigger::Action& play, const SceneObject& object, const SceneObject& target,
               const std::optional<Vector>& to) {
  constexpr double kTouch = 0.6667;  // share of both widths
  if (to) return AngleTo(target.place(), *to);
  const double written = play.angle.Evaluate(object.actionAngle());
  if (&target == &object) return written;
  const Vector way = object.place() - target.place();
  const bool isNear = std::hypot(way.x, way.z) < (Width(object) + Width(target)) * kTouch;
  return play.isLine || !isNear ? AngleTo(target.place(), object.place()) : written;
}

}  // namespace

bool Fight::Trigger(const TriggerList& list, SceneObject& object, const EffectContext& context) {
  if (list.empty()) return false;
  const Ref<SceneObject> keep(&object);
  bool isOver = false, hasEffects = false;
  for (const world::Trigger& trigger : list.records) {
    if (!object.valid()) return true;
    if (trigger.chance < 1 && world_.random.next() > trigger.chance) continue;
    if (trigger.kind == world::Trigger::Kind::Effect) hasEffects = true;
    if (SetOff(trigger, object, context)) isOver = true;
  }
  if (hasEffects) world_.effects().Play(list.data, context, &object);
  return isOver;
}

// True when his present frame is over. Effects are played together, after all else.
bool Fight::SetOff(const world::Trigger& trigger, SceneObject& object,
                   const EffectContext& context) {
  using Kind = world::Trigger::Kind;
  const base::Value& data = trigger.data;
  const bool isForEnemy = trigger.target == world::Trigger::Who::Enemy && context.enemy;
  SceneObject& keeper = isForEnemy ? *context.enemy : object;
  const Ref<RunningStage>& stage = world_.scene.currentGame();
  switch (trigger.kind) {
    case Kind::PlayAction:
      return PlayAction(*trigger.play, trigger, object, context);
    case Kind::ShowButton:
      if (object.input()) {
        const auto button = base::Read<writing::ShowButton>(data);
        object.input()->EnableButton(button.buttonID,
                                     button.duration * world_.constants.frameRateScale);
      }
      break;
    case Kind::SetParam:
    case Kind::DeleteParam: {
      // A copy: scripts reach it, and the role belongs to all who look alike.
      const auto param = base::Read<writing::SetParam>(data);
      const bool isSet = trigger.kind == Kind::SetParam;
      keeper.SetActionParam(param.key, isSet ? param.value.Clone() : base::Value(), param.delay);
      break;
    }
    case Kind::Skill:
      UseSkill(base::Read<writing::UseSkill>(data).skillID, object);
      break;
    case Kind::GameShowObject:
      if (stage) stage->ShowObject(base::Read<writing::GameShowObject>(data).objectID);
      break;
    case Kind::Die:
      if (object.isFalling()) break;
      object.SetDie();
      return true;
    case Kind::ChangeGroup:
      ChangeGroup(trigger, object, context);
      break;
    case Kind::Stop:
      object.Stop(base::Read<writing::Stop>(data).playReadySide);
      break;
    case Kind::Effect:
      break;
  }
  return false;
}

// Whom a "playaction" moves; a thrown one is let go of. Null: nobody.
SceneObject* Fight::TargetOf(const world::Trigger& trigger, SceneObject& object,
                             const EffectContext& context) {
  using Who = world::Trigger::Who;
  if (trigger.target == Who::Self) return &object;
  if (trigger.target == Who::Enemy) {
    SceneObject* enemy = context.enemy;
    const bool answers = enemy && enemy->valid() && enemy->playAttacked != 0;
    return answers && enemy->currentBreakOffEnemy() ? enemy : nullptr;
  }
  if (trigger.target != Who::CatchSlave && trigger.target != Who::CatchMaster) return nullptr;
  SceneObject* slave = object.catchSlave.get();
  if (!slave || !trigger.play->isThrown) return slave;
  object.CutCatch();
  const bool isSlave = trigger.target == Who::CatchSlave;
  if (isSlave) slave->beThrow = true;
  (isSlave ? *slave : object).SetInputEnabled(true);
  return slave;
}

bool Fight::PlayAction(const world::Trigger::Action& play, const world::Trigger& trigger,
                       SceneObject& object, const EffectContext& context) {
  const Ref<SceneObject> target(TargetOf(trigger, object, context));
  if (!target) return false;
  const bool isSelf = target.get() == &object;

  std::optional<Vector> to;
  if (play.destX) {
    const SceneObject* enemy = isSelf && object.input() ? object.input()->enemy() : nullptr;
    if (isSelf && !enemy) return false;
    const Vector offset{*play.destX, play.destY.value_or(0), play.destZ.value_or(0)};
    to = isSelf ? enemy->place() + offset : object.place() + Turned(offset, object.actionAngle());
    if (isSelf && !play.destY) to->y = target->y();
    if (isSelf && !play.destZ) to->z = target->z();
  }

  const double angle = AngleOf(play, object, *target, to);
  std::string action = play.action;
  if (trigger.target == world::Trigger::Who::Enemy) {
    const auto other = object.enemyFocusAction.find(action);
    if (other != object.enemyFocusAction.end()) action = other->second;
  }
  const ActionRecord* playing = object.currentActionData();
  const bool began = target->PlayAction(action, {.angle = angle,
                                                 .beginFrame = play.frame,
                                                 .force = playing && playing->playerAgain,
                                                 .times = play.times});
  if (to && play.isTeleport) {
    target->SetPosition(
        world_.map.CoordAvaible(target->place(), *to, target->heightAreaID(), target->id));
    target->Snap();
  } else if (to) {
    MoveThere(play, *target, *to);
  } else if (isSelf || (object.attackOutOther != 0 && target->attackOutSelf != 0)) {
    Push(play, object, *target, angle);
  }
  if (play.restore) {
    target->attackedTimeReal = static_cast<int>(
        (object.attackedTimeOther + target->attackedTimeSelf + target->attackedTimeBase) *
        world_.constants.frameRateScale);
  }
  return isSelf && began;
}

// In an arc that ends at the height of the point, when that lies higher.
void Fight::MoveThere(const world::Trigger::Action& play, SceneObject& target, const Vector& to) {
  const double speed = play.move.value_or(0);
  if (speed <= 0) return;
  const Vector way = to - target.place();
  double steps = std::ceil(std::hypot(way.x, way.z) / speed) - 1;
  if (steps < 0) steps = 3;
  target.speed = speed;
  target.MoveTo(to);
  if (steps < 1) return;
  const double gravity = -2 * way.y / (steps * steps + steps);
  if (gravity >= 0) return;
  target.JumpVec({.speed = -gravity * (steps + 1),
                  .gravity = gravity,
                  .factor = play.jumpFactor,
                  .stayTime = play.jumpStayTime});
}

void Fight::Push(const world::Trigger::Action& play, SceneObject& object, SceneObject& target,
                 double angle) {
  const auto between = [&](double least, std::optional<double> most) {
    return most ? least + (*most - least) * world_.random.next() : least;
  };
  if (play.move) {
    double speed = between(*play.move, play.moveMax);
    const bool isThrow = play.action.find("pickUp") != play.action.npos;
    if (&target != &object && object.wushuang() != 0 && isThrow) {
      speed *= fightConfig_["wushuangPickUp"].numberOr(1);
    }
    const double way = (angle + play.angle1) * kDegree;
    target.JumpHor(std::cos(way) * speed, -std::sin(way) * speed, play.moveAccele);
  }
  if (play.jump != 0) {
    target.JumpVec({.speed = between(play.jump, play.jumpMax),
                    .gravity = play.jumpWeight,
                    .factor = play.jumpFactor,
                    .stayTime = play.jumpStayTime});
  }
}

void Fight::ChangeGroup(const world::Trigger& trigger, SceneObject& object,
                        const EffectContext& context) {
  using Who = world::Trigger::Who;
  const auto find = [&](Who who, SceneObject& of) -> SceneObject* {
    return who == Who::Self          ? &of
           : who == Who::Enemy       ? context.enemy
           : who == Who::CatchMaster ? of.catchMaster.get()
           : who == Who::CatchSlave  ? of.catchSlave.get()
                                     : nullptr;
  };
  SceneObject* target = find(trigger.target, object);
  if (!target) return;
  if (trigger.group == Who::Rand) {
    target->currentGroupID = "group" + base::Value(world_.random.next()).toText();
  } else if (trigger.group == Who::Self) {
    target->currentGroupID = target->groupID();
  } else if (const SceneObject* example = find(trigger.group, *target)) {
    target->currentGroupID = example->currentGroupID;
  }
}

}  // namespace world
