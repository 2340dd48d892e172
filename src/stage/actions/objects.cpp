// Actions on those who stand in the level: they come, go, walk, leap and change.
#include <cmath>

#include "common/maths/math_ex.h"
#include "stage/actions/actions.h"

namespace stage {

using base::MakeRef;
using base::Value;
using world::SceneObject;
using world::Vector;
using world::WorldEvent;

namespace {

constexpr const char* kRoad = "GameCopyBase.ActionSetRoad";

// He is there, or something has broken off his way.
void Arrive(GameCopyBase& stage, SceneObject& object) {
  const auto found = stage.journeys.find(object.id);
  if (found == stage.journeys.end()) return;
  GameCopyBase::Journey journey = std::move(found->second);
  stage.journeys.erase(found);
  journey.end.Cancel();
  object.DelBuffer(kRoad);
  object.speed = journey.leaps ? object.maxSpeed : 0;
  object.ignoreMapHeight = journey.ignoreMapHeight;
  object.isBeAttacked = object.isBeAttackedOrg = journey.isBeAttacked;
  if (journey.leaps && !(object.life() <= 0)) object.SetInputEnabled(true);
  const auto context = MakeRef<EventContext>();
  context->target = context->self = object.id;
  stage.events.DoActionArr(journey.overAction, context);
}

// Keeps what he was before, also when he is under way already.
void Leave(GameCopyBase& stage, SceneObject& object, const Value& overAction, bool leaps) {
  const GameCopyBase::Journey before{object.ignoreMapHeight, object.isBeAttackedOrg};
  GameCopyBase::Journey& journey = stage.journeys.try_emplace(object.id, before).first->second;
  journey.overAction = overAction;
  journey.leaps = leaps;
  journey.end.Cancel();
  journey.end = object.Listen(WorldEvent::ROAD_MOVE_STOP, {&stage, [&stage, &object](base::Event&) {
                                                             Arrive(stage, object);
                                                           }});
}

void SetRoad(GameCopyBase& stage, const Value& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action, context);
  if (!object || action["road"].size() == 0) return;
  const double share = action["speedScale"].numberOr(1) - 1;
  Leave(stage, *object, action["overAction"], false);
  const auto buffer = MakeRef<world::Buffer>();
  buffer->id = kRoad;
  buffer->cover = {kRoad};
  buffer->mode = world::Buffer::kStats;
  buffer->action = {{"maxSpeed", '*', share}};
  object->AddBuffer(buffer);
  object->speed = object->maxSpeed;
  if (action["ignoreMapHeight"].toBool()) object->ignoreMapHeight = true;
  object->isBeAttacked = object->isBeAttackedOrg = action["isBeAttacked"].toInt();
  world::Road road{.action = action["action"].textOr("move"),
                   .keepCamera = false,
                   .keepInput = false,
                   .stay = static_cast<int>(action["stay"].numberOr(0) *
                                            stage.world.constants.frameRateScale)};
  for (const Value& point : action["road"].items()) {
    road.points.push_back({common::ReadVector(point), point["forceAction"].boolOr(road.points.empty())});
  }
  object->SetRoad(std::move(road));
}

void Leap(GameCopyBase& stage, const Value& action, const std::string& id) {
  auto* object = stage.world.scene.GetObject<SceneObject>(id);
  const double ticks = action["time"].numberOr(0) * stage.world.constants.frameRateScale;
  if (!object || ticks <= 0) return;
  Leave(stage, *object, action["overAction"], true);
  object->SetInputEnabled(false);
  object->ignoreMapHeight = true;
  object->isBeAttacked = object->isBeAttackedOrg = 0;
  const auto hero = stage.hero();
  Vector to{action["destX"].numberOr(0), 0, action["destZ"].numberOr(0)};
  if (hero && action["xOnPlayer"].toBool()) to.x += hero->x();
  if (hero && action["zOnPlayer"].toBool()) to.z += hero->z();
  const double x = to.x - object->x(), z = to.z - object->z();
  object->PlayAction(action["action"].textOr("jump"), {.angle = common::WayAngle(x, z)});
  if (const double gravity = action["acceleration"].numberOr(0); gravity != 0) {
    object->JumpVec({.speed = -ticks * gravity, .gravity = gravity});
  }
  object->speed = std::hypot(x, z) / ticks;
  object->MoveToAI(to, {.action = "run"});
}

void JumpTo(GameCopyBase& stage, const Value& action, const EventContext& context) {
  const std::string id = stage.placements.ShowObject(GetRealID(action["id"], context));
  if (!stage.placements.IsAwaited(id)) return Leap(stage, action, id);
  stage.placements.Postpone(id, [&stage, action, id] { Leap(stage, action, id); });
}

void AddProp(GameCopyBase& stage, const Value& action, const EventContext& context) {
  base::Random& random = stage.world.random;
  if (!action["round"].isNothing() && random.next() > action["round"].toNumber() / 100) return;
  const SceneObject* source = Actions::Fighter(stage, action, context);
  const Vector base = source ? source->place() : Vector();
  const auto drop = [&](const Value& entry) {
    const auto axis = [&](const char* name, double from) {
      return from + entry[name].toInt();
    };
    stage.placements.ShowObject(entry["id"].toText(),
                                Value::Record({{"x", axis("x", base.x)},
                                               {"y", axis("y", base.y)},
                                               {"z", axis("z", base.z)}}));
  };
  const auto props = action["props"].items();
  if (action["mode"].toInt() == 0) {
    for (const Value& entry : props) drop(entry);
    return;
  }
  double total = 0;
  for (const Value& entry : props) total += entry["weight"].numberOr(0);
  double chosen = random.next() * total;
  for (const Value& entry : props) {
    const double weight = entry["weight"].numberOr(0);
    if (chosen < weight) return drop(entry);
    chosen -= weight;
  }
}

void PlayAction(GameCopyBase& stage, const Value& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action, context);
  const std::string name = action["action"].textOr("");
  if (!object || !object->HasAction(name)) return;
  if (!action["random"].isNothing() && stage.world.random.next() > action["random"].toNumber()) return;
  object->PlayAction(name, {.angle = action["angle"].number()});
  if (!action["inputEnabled"].isNothing()) object->SetInputEnabled(action["inputEnabled"].toBool());
}

void ChangeLife(GameCopyBase& stage, const Value& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action, context);
  const double param = action["param"].toNumber();
  const int type = action["lifeType"].toInt();
  if (!object || std::isnan(param) || type < 0 || type > 2) return;
  const double amount = type == 0   ? param
                        : type == 1 ? param * object->life()
                                    : param * object->maxLife();
  Actions::paramLife(stage) = amount;
  const base::Ref<SceneObject> keep(object);
  const std::string id = object->id;
  object->ChangeLife(object->life() + amount);
  object->Dispatch(WorldEvent::CHANGE_LIFE);
  if (object->life() <= 0) stage.placements.KillFollowers(id, nullptr);
}

void AddBuffer(GameCopyBase& stage, const Value& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action, context);
  if (object) stage.world.fight.GiveBuffer(action["bufferID"].toText(), *object);
}

constexpr std::pair<std::string_view, Actions::Function> kObjectActions[] = {
    {"showObject",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       stage.placements.ShowObject(GetRealID(action["id"], context), action);
     }},
    {"removeObject",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       stage.placements.RemoveObject(GetRealID(action["id"], context));
     }},
    {"setRoad", SetRoad},
    {"jumpTo", JumpTo},
    {"addprop", AddProp},
    {"playAction", PlayAction},
    {"lifechange", ChangeLife},
    {"addbuffer", AddBuffer},
    {"jumpVec",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       if (SceneObject* object = Actions::Fighter(stage, action, context)) {
         object->JumpVec({.speed = action["speed"].numberOr(0),
                          .gravity = action["weight"].number(),
                          .stayTime = action["stayTime"].numberOr(0)});
       }
     }},
    {"jumpHor",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       if (SceneObject* object = Actions::Fighter(stage, action, context)) {
         object->JumpHor(action["speedX"].numberOr(0), action["speedZ"].numberOr(0),
                         action["acceleration"].numberOr(0));
       }
     }},
    {"setAngleMode",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       auto* object = Actions::Object(stage, action, context);
       if (object) object->angleMode = action["mode"].textOr(object->angleMode);
     }},
    {"forceAngle",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       SceneObject* object = Actions::Fighter(stage, action, context);
       const bool isFixed = object && object->angleMode == world::DisplayObject::ANGLE_MODE_1D;
       if (isFixed) object->forceAngle = action["angle"].numberOr(0);
     }},
    {"objectpause",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       auto* object = Actions::Object(stage, action, context);
       if (object) object->pause = action["pause"].toBool();
     }},
};

}  // namespace

Actions::Table Actions::OfObjects() { return kObjectActions; }

}  // namespace stage
