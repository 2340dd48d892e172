// Actions on those who stand in the level: they come, go, walk, leap and change.
#include <cmath>

#include "common/maths/math_ex.h"
#include "stage/actions/actions.h"
#include "writing/level/objects.h"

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
  journey.end = object.Listen(WorldEvent::ROAD_MOVE_STOP,
                              {&stage, [&stage, &object](base::Event&) { Arrive(stage, object); }});
}

void Do(GameCopyBase& stage, const writing::ShowObject& action, const EventContext& context) {
  stage.placements.ShowObject(GetRealID(action.id, context), action);
}

void Do(GameCopyBase& stage, const writing::RemoveObject& action, const EventContext& context) {
  stage.placements.RemoveObject(GetRealID(action.id, context));
}

void Do(GameCopyBase& stage, const writing::SetRoad& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action.id, context);
  if (!object || action.road.empty()) return;
  Leave(stage, *object, action.overAction, false);
  const auto buffer = MakeRef<world::Buffer>();
  buffer->id = kRoad;
  buffer->cover = {kRoad};
  buffer->mode = world::Buffer::kStats;
  buffer->action = {{"maxSpeed", '*', action.speedScale - 1}};
  object->AddBuffer(buffer);
  object->speed = object->maxSpeed;
  if (action.ignoreMapHeight) object->ignoreMapHeight = true;
  object->isBeAttacked = object->isBeAttackedOrg = action.isBeAttacked;
  world::Road road{.action = action.action,
                   .keepCamera = false,
                   .keepInput = false,
                   .stay = static_cast<int>(action.stay * stage.world.constants.frameRateScale)};
  for (const auto& point : action.road) {
    const bool isFirst = road.points.empty();
    road.points.push_back({{point.x, point.y, point.z}, point.forceAction.value_or(isFirst)});
  }
  object->SetRoad(std::move(road));
}

void Leap(GameCopyBase& stage, const writing::JumpTo& action, const std::string& id) {
  auto* object = stage.world.scene.GetObject<SceneObject>(id);
  const double ticks = action.time * stage.world.constants.frameRateScale;
  if (!object || ticks <= 0) return;
  Leave(stage, *object, action.overAction, true);
  object->SetInputEnabled(false);
  object->ignoreMapHeight = true;
  object->isBeAttacked = object->isBeAttackedOrg = 0;
  const auto hero = stage.hero();
  Vector to{action.destX, 0, action.destZ};
  if (hero && action.xOnPlayer) to.x += hero->x();
  if (hero && action.zOnPlayer) to.z += hero->z();
  const double x = to.x - object->x(), z = to.z - object->z();
  object->PlayAction(action.action, {.angle = common::WayAngle(x, z)});
  if (const double gravity = action.acceleration; gravity != 0) {
    object->JumpVec({.speed = -ticks * gravity, .gravity = gravity});
  }
  object->speed = std::hypot(x, z) / ticks;
  object->MoveToAI(to, {.action = "run"});
}

void Do(GameCopyBase& stage, const writing::JumpTo& action, const EventContext& context) {
  const std::string id = stage.placements.ShowObject(GetRealID(action.id, context));
  if (!stage.placements.IsAwaited(id)) return Leap(stage, action, id);
  stage.placements.Postpone(id, [&stage, action, id] { Leap(stage, action, id); });
}

void Do(GameCopyBase& stage, const writing::AddProp& action, const EventContext& context) {
  base::Random& random = stage.world.random;
  if (action.round && random.next() > *action.round / 100) return;
  const world::DisplayObject* source = Actions::Object(stage, action.id, context);
  const Vector base = source ? source->place() : Vector();
  const auto drop = [&](const writing::AddProp::Prop& prop) {
    stage.placements.ShowObject(prop.id,
                                {int(base.x + prop.x), int(base.y + prop.y), int(base.z + prop.z)});
  };
  if (action.mode == 0) {
    for (const auto& prop : action.props) drop(prop);
    return;
  }
  double total = 0;
  for (const auto& prop : action.props) total += prop.weight;
  double chosen = random.next() * total;
  for (const auto& prop : action.props) {
    if (chosen < prop.weight) return drop(prop);
    chosen -= prop.weight;
  }
}

void Do(GameCopyBase& stage, const writing::PlayAction& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action.id, context);
  if (!object || !object->HasAction(action.action)) return;
  if (action.random && stage.world.random.next() > *action.random) return;
  object->PlayAction(action.action, {.angle = action.angle});
  if (action.inputEnabled) object->SetInputEnabled(*action.inputEnabled);
}

void Do(GameCopyBase& stage, const writing::LifeChange& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action.id, context);
  const int type = action.lifeType;
  if (!object || !action.param || std::isnan(*action.param) || type < 0 || type > 2) return;
  const double amount = object->isFalling() ? 0
                        : type == 0         ? *action.param
                        : type == 1         ? *action.param * object->life()
                                            : *action.param * object->maxLife();
  Actions::paramLife(stage) = amount;
  const base::Ref<SceneObject> keep(object);
  const std::string id = object->id;
  object->ChangeLife(object->life() + amount);
  object->Dispatch(WorldEvent::CHANGE_LIFE);
  if (object->life() <= 0) stage.placements.KillFollowers(id, nullptr);
}

void Do(GameCopyBase& stage, const writing::AddBuffer& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action.id, context);
  if (object) stage.world.fight.GiveBuffer(action.bufferID, *object);
}

void Do(GameCopyBase& stage, const writing::JumpVec& action, const EventContext& context) {
  if (SceneObject* object = Actions::Fighter(stage, action.id, context)) {
    object->JumpVec({.speed = action.speed, .gravity = action.weight, .stayTime = action.stayTime});
  }
}

void Do(GameCopyBase& stage, const writing::JumpHor& action, const EventContext& context) {
  if (SceneObject* object = Actions::Fighter(stage, action.id, context)) {
    object->JumpHor(action.speedX, action.speedZ, action.acceleration);
  }
}

void Do(GameCopyBase& stage, const writing::SetAngleMode& action, const EventContext& context) {
  auto* object = Actions::Object(stage, action.id, context);
  if (object && action.mode) object->angleMode = *action.mode;
}

void Do(GameCopyBase& stage, const writing::ForceAngle& action, const EventContext& context) {
  SceneObject* object = Actions::Fighter(stage, action.id, context);
  const bool isFixed = object && object->angleMode == world::DisplayObject::ANGLE_MODE_1D;
  if (isFixed) object->forceAngle = action.angle;
}

void Do(GameCopyBase& stage, const writing::ObjectPause& action, const EventContext& context) {
  auto* object = Actions::Object(stage, action.id, context);
  if (object) object->pause = action.pause;
}

}  // namespace

Actions::Table Actions::OfObjects() {
  static constexpr auto kRows =
      RowsOf(writing::ObjectActions(), [](auto&&... with) { Do(with...); });
  return kRows;
}

}  // namespace stage
