// What happens to things and fighters of a stage. It is told on the stage, and the level answers.
#include "protocol/fight_names.h"
#include "stage/game_copy_base.h"
#include "world/objects/monster.h"
#include "world/objects/things/prop_object.h"

namespace stage {

using base::Ref;
using base::Value;
using world::DisplayObject;
using world::SceneObject;
using world::WorldEvent;

void GameCopyBase::Happen(const char* event, std::string_view type, const std::string& target,
                          Facts facts) {
  Value data = Value::Record(facts);
  if (!target.empty()) data.Set("target", target);
  data.Set("uid", heroID());
  Dispatch(event, data);
  events.Fire(type, target, data);
}

void GameCopyBase::Hear(DisplayObject& object, const char* event, int priority,
                        std::function<void(DisplayObject&, base::Event&)> call) {
  const base::Weak<DisplayObject> weak(&object);
  const auto heard = [weak, call = std::move(call)](base::Event& event) {
    if (const auto object = weak.Lock()) call(*object, event);
  };
  object.Listen(event, {this, heard}, priority);
}

void GameCopyBase::Watch(DisplayObject& object) {
  const auto there = [this, weak = base::Weak<DisplayObject>(&object)] {
    const auto object = weak.Lock();
    if (object && object->valid() && !released_) OnThere(*object);
  };
  // Who comes while a film shows another scene waits for his own.
  Hear(object, WorldEvent::COMPLETE, 0, [this, there](DisplayObject& object, base::Event&) {
    if (world.map.AwaitScene({this, there})) return object.SetAside(true);
    there();
  });
  Hear(object, WorldEvent::LOAD_ERROR, 2,
       [this](DisplayObject& object, base::Event&) { placements.OnMissing(object); });
  if (SceneObject* fighter = object.AsSceneObject()) WatchFighter(*fighter);
}

void GameCopyBase::OnThere(DisplayObject& object) {
  const Ref<DisplayObject> keep(&object);
  object.SetAside(false);
  if (world.scene.GetObject(object.id) != keep.get()) world.scene.AddObject(keep);
  if (const MonsterData* data = placements.GetMonsterDataFromID(object.id)) {
    const writing::Placement& placed = data->placed;
    if (!placed.blendMode.empty()) object.SetBlendMode(placed.blendMode);
    if (placed.rotationY && object.hasAnimation()) {
      object.PlayAction("readySide", {.angle = *placed.rotationY});
    } else if (placed.rotationY) {
      object.pointer->rotationY = float(*placed.rotationY);
    }
  }
  environmentMaps_.Dress(object, placements.LooksOf(object));
  if (SceneObject* fighter = object.AsSceneObject()) placements.ShowName(*fighter);
  PreloadEffects(object);
  Happen(WorldEvent::COMPLETE, protocol::kEventInit, object.id);
  placements.OnThere(object);
}

void GameCopyBase::WatchFighter(SceneObject& fighter) {
  Hear(fighter, WorldEvent::DIE, 1, [this](DisplayObject& object, base::Event&) {
    if (!released_) OnDie(object);
  });
  // Who has no body can never be beaten, and must not hold up a fight that has begun.
  Hear(fighter, WorldEvent::LOAD_ERROR, 1, [this](DisplayObject& object, base::Event&) {
    if (released_) return;
    const bool mayMiss = initOk() || dynamic_cast<world::PropObject*>(&object);
    mayMiss ? OnDie(object) : GiveUp();
  });
  Hear(fighter, WorldEvent::HIT, 1, [this](DisplayObject& object, base::Event&) {
    Happen(WorldEvent::HIT, protocol::kEventHit, object.id);
  });
  Hear(fighter, WorldEvent::HITED, 1, [this](DisplayObject& object, base::Event& event) {
    const world::Blow& blow = static_cast<world::HitReport&>(event).blow;
    if (!released_) OnHited(*object.AsSceneObject(), blow);
  });
  if (&fighter == hero_.get()) return WatchHero();
  if (!fighter.input()) return;
  const auto pressed = [this, weak = base::Weak<DisplayObject>(&fighter)](base::Event& event) {
    const auto object = weak.Lock();
    if (!object) return;
    Happen(WorldEvent::COMBINE_KEY, protocol::kEventInput, object->id, {{"key", event.data}});
  };
  fighter.input()->Listen(WorldEvent::COMBINE_KEY, {this, pressed});
}

void GameCopyBase::WatchHero() {
  Hear(*hero_, WorldEvent::SCENE_LINE, 0, [this](DisplayObject&, base::Event& event) {
    Happen(WorldEvent::SCENE_LINE, protocol::kEventSceneLine, heroID(),
           {{"sceneStopID", event.data}});
  });
  Hear(*hero_, WorldEvent::SCENE_AREA, 0, [this](DisplayObject&, base::Event& event) {
    Happen(WorldEvent::SCENE_AREA, protocol::kEventSceneArea, heroID(),
           {{"sceneAreaID", event.data["id"]}, {"in", event.data["in"]}});
  });
  Hear(*hero_, WorldEvent::STATIC, 0, [this](DisplayObject&, base::Event& event) {
    Happen(WorldEvent::STATIC, protocol::kEventStatic, heroID(),
           {{"staticTimeID", event.data["id"]}, {"static", event.data["static"]}});
  });
}

void GameCopyBase::OnDie(world::DisplayObject& object) {
  const Ref<world::DisplayObject> keep(&object);
  const std::string id = object.id;
  world::SceneObject& fighter = *object.AsSceneObject();
  if (fighter.input()) fighter.input()->Stop();
  fighter.EndFall();  // the level may bring him back
  ++tallies.dieTimes[id];
  ++tallies.dieClassTimes[fighter.classID];
  const bool isMonster = dynamic_cast<world::Monster*>(&fighter);
  if (!object.censusId.empty()) ++(isMonster ? tallies.monsters : tallies.props)[object.censusId];
  const MonsterData* data = placements.GetMonsterDataFromID(id);
  // Kept: a copy is forgotten as soon as he is taken away.
  const auto placed = data ? data->placed : writing::Placement();
  const bool hasFallen = isMonster || fighter.role();  // and not a thing whose model is missing
  const bool counts = data && hasFallen && placements.BelongsTo(*data, placed.areaID);
  Happen(WorldEvent::DIE, protocol::kEventDie, id, {{"debug", 1}});
  if (counts) placements.OnDied(placed);
}

void GameCopyBase::OnHited(world::SceneObject& object, const world::Blow& blow) {
  if (&object == hero_.get()) tallies.cutlife += blow.life;
  const std::string id = object.id;
  Happen(WorldEvent::HITED, protocol::kEventHited, id);
  if (object.life() <= 0) placements.KillFollowers(id, blow.attacker);
}

}  // namespace stage
