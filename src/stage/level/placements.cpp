#include "stage/level/placements.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "protocol/fight_names.h"
#include "stage/game_copy_base.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using world::DisplayObject;
using world::SceneObject;
using world::WorldEvent;

// ---- At the start

void Placements::Init(std::function<void()> ready) {
  const Value& level = stage_.config()["gameLevel"];
  for (const Value& record : level["monster"].items()) {
    auto data = std::make_unique<MonsterData>();
    data->placed = base::Read<writing::Placement>(record);
    data->attri = GetShowMonster(data->placed.className);
    const auto attri = base::Read<writing::Fighter>(data->attri);
    const bool isPlain = !data->placed.isBoss && (attri.type.empty() || attri.type == "Monster") &&
                         attri.showLifeMode != SceneObject::SHOW_LIFE_MODE_NEVER;
    if (isPlain && attri.life > 0) {
      maxMonsterLife = std::max(maxMonsterLife, attri.life);
      minMonsterLife = minMonsterLife == 0 ? attri.life : std::min(minMonsterLife, attri.life);
    }
    monster_.push_back(std::move(data));
  }
  for (const Value& event : level["event"].items()) {
    stage_.events.PutEventInType(event, stage_.heroID());
  }
  std::vector<std::string> first;
  for (const auto& data : monster_) {
    if (data->placed.showType == "now") first.push_back(data->placed.id);
  }
  Ref<DisplayObject> last;
  for (const std::string& id : first) {
    const MonsterData* data = GetMonsterDataFromID(ShowObject(id));
    if (data && data->displayObj) last = data->displayObj;
  }
  if (!last || last->role()) return ready();
  const auto told = std::make_shared<std::function<void()>>(std::move(ready));
  const auto once = [told](base::Event&) {
    if (*told) std::exchange(*told, nullptr)();
  };
  last->Listen(WorldEvent::COMPLETE, once);
  last->Listen(WorldEvent::LOAD_ERROR, once);
}

const Value& Placements::GetShowMonster(const writing::Placement::Choice& className) const {
  const std::vector<std::string>& names = className.idArr;
  if (className.mode != 0 || names.empty()) {
    stage_.world.Trace("a placement has no class");
    return Value::None();
  }
  const int chosen = stage_.world.random.below(static_cast<int>(names.size()));
  return stage_.config()["monsters"][names[chosen]];
}

MonsterData* Placements::GetMonsterDataFromID(const std::string& id) {
  for (const auto& data : monster_) {
    if (data->placed.id == id) return data.get();
  }
  return nullptr;
}

// ---- Coming

bool Placements::BossIsAreaClear(const MonsterData& data) const {
  const std::string& area = data.placed.areaID;
  if (area.empty()) return false;
  for (const auto& other : monster_) {
    if (other->placed.areaID != area || !other->placed.clearArea) continue;
    const SceneObject* leader = other->displayObj ? other->displayObj->AsSceneObject() : nullptr;
    return stage_.tallies.dieTimes.contains(other->placed.id) ||
           (leader && leader->life() <= 0);
  }
  return false;
}

Vector Placements::PlaceOf(const writing::Place& at) const {
  const auto hero = stage_.world.master.Lock();
  const Vector from = hero ? hero->place() : Vector();
  return {at.x + (at.xOnPlayer ? from.x : 0), at.y + (at.yOnPlayer ? from.y : 0),
          at.z + (at.zOnPlayer ? from.z : 0)};
}

void Placements::PutAt(DisplayObject& object, const writing::Place& at) const {
  if (at.x == 0 && at.y == 0 && at.z == 0) return;
  const Vector place = PlaceOf(at);
  if (SceneObject* fighter = object.AsSceneObject()) {
    fighter->SetPosition(place, true);
  } else {
    object.SetX(place.x);
    object.SetY(place.y);
    object.SetZ(place.z);
  }
  object.Snap();
}

std::string Placements::ShowObject(const std::string& id, const writing::Place& at) {
  if (const auto hero = stage_.hero(); hero && hero->id == id) {
    hero->SetVisible(!stage_.hidesObjects());
    PutAt(*hero, at);
    return id;
  }
  MonsterData* data = GetMonsterDataFromID(id);
  if (!data || BossIsAreaClear(*data) || !data->attri.isRecord()) return "";
  if (data->placed.dynamic) {  // each coming is a copy
    auto copy = std::make_unique<MonsterData>();
    copy->placed = data->placed;
    copy->placed.id = id + "_dynamic_" + std::to_string(dynamics_++);
    copy->placed.dynamic = false;
    copy->attri = data->attri;
    copy->isCopy = true;
    monster_.push_back(std::move(copy));
    data = monster_.back().get();
  }
  const std::string shown = data->placed.id;  // whoever hears of him may send him away at once
  const Ref<DisplayObject> object = data->displayObj ? data->displayObj : ActiveMonster(*data);
  object->SetVisible(!stage_.hidesObjects());
  PutAt(*object, at);
  return shown;
}

Ref<DisplayObject> Placements::ActiveMonster(MonsterData& data) {
  const auto attri = base::Read<writing::Fighter>(data.attri);
  writing::Placement& placed = data.placed;
  const Ref<DisplayObject> object = data.displayObj = MakeObject(attri, placed);
  object->id = placed.id;
  if (placed.rotationX) object->SetProperty("rotationX", *placed.rotationX);
  if (placed.rotationZ) object->SetProperty("rotationZ", *placed.rotationZ);
  DressObject(*object, attri);
  if (SceneObject* fighter = object->AsSceneObject()) {
    SetUpFighter(*fighter, attri, placed);
  } else {
    const Vector at = PlaceOf(placed);
    object->SetX(at.x);
    object->SetY(at.y);
    object->SetZ(at.z);
  }
  bool watchesDeath = placed.isBoss;
  for (const Value& event : placed.event.items()) {
    data.event.push_back(stage_.events.PutEventInType(event, object->id));
    if (event["type"].text() == protocol::kEventDie) watchesDeath = true;
  }
  if (!watchesDeath) {  // whoever falls is taken away
    const Value remove = Value::Record({{"type", "removeObject"}, {"id", "self"}});
    data.event.push_back(stage_.events.PutEventInType(
        Value::Record({{"type", protocol::kEventDie}, {"action", Value::List({remove})}}), object->id));
  }
  stage_.Watch(*object);
  object->SetURL(stage_.ResourceOf(data.attri), stage_.configInfo()->zip, stage_.configInfo()->url);
  stage_.Dispatch(WorldEvent::ACTIVE_MONSTER, object->id);
  return object;
}

// ---- On his way

bool Placements::IsAwaited(const std::string& id) {
  const MonsterData* data = id.empty() ? nullptr : GetMonsterDataFromID(id);
  return data && data->displayObj && !data->isThere;
}

void Placements::Postpone(const std::string& id, std::function<void()> deed) {
  GetMonsterDataFromID(id)->deeds.push_back(std::move(deed));
}

void Placements::OnThere(const DisplayObject& object) {
  const std::string id = object.id;
  const auto awaited = [&] {  // a deed may take him away, or call him anew
    MonsterData* data = GetMonsterDataFromID(id);
    return data && data->displayObj.get() == &object ? data : nullptr;
  };
  for (MonsterData* data = awaited(); data && !data->isThere; data = awaited()) {
    if (data->deeds.empty()) {
      data->isThere = true;
      return;
    }
    const auto deed = std::move(data->deeds.front());
    data->deeds.erase(data->deeds.begin());
    deed();
  }
}

void Placements::OnMissing(const DisplayObject& object) {
  MonsterData* data = GetMonsterDataFromID(object.id);
  if (!data || data->displayObj.get() != &object) return;
  data->isThere = true;
  data->deeds.clear();
}

const Value& Placements::LooksOf(const DisplayObject& object) {
  if (stage_.hero().get() == &object) {
    return stage_.config()["gameLevel"]["scene"]["strong"]["master"];
  }
  const MonsterData* data = GetMonsterDataFromID(object.id);
  return data ? data->attri : Value::None();
}

void Placements::ShowName(SceneObject& fighter) {
  const bool isHero = stage_.hero().get() == &fighter;
  const MonsterData* data = GetMonsterDataFromID(fighter.id);
  if (fighter.name.empty() || !LooksOf(fighter)["showName"].toBool()) return;
  const Value& formats = stage_.world.fight.fightConfig();
  const bool isBoss = data && data->placed.isBoss;
  const char* const usual = isHero   ? "masterTitleFormat"
                            : isBoss ? "bossTitleFormat"
                                     : "monsterTitleFormat";
  const bool hasOwn = !isHero && data && data->placed.titleFormat;
  const std::string format = hasOwn ? *data->placed.titleFormat : formats[usual].textOr("name");
  const std::string named = base::ReplaceFirst(format, "name", fighter.name);
  fighter.UpdateName(base::ReplaceFirst(named, "level", std::to_string(fighter.level())),
                     stage_.contain);
}

// ---- Going

void Placements::TakeAway(MonsterData& data) {
  if (!data.event.empty()) {  // his own records may be running now
    const base::Weak<GameCopyBase> stage(&stage_);
    stage_.world.delay.DelayCall(1, [stage, events = std::exchange(data.event, {})] {
      if (const auto running = stage.Lock()) {
        for (const EventRef& event : events) running->events.Remove(event);
      }
    });
  }
  data.isThere = false;
  data.deeds.clear();
  if (const Ref<DisplayObject> object = std::exchange(data.displayObj, {})) {
    if (stage_.world.scene.GetObject(object->id) == object.get()) {
      stage_.world.scene.RemoveObject(std::string(object->id));
    } else {
      object->Release(0);
    }
  }
}

void Placements::RemoveObject(const std::string& id, bool drop) {
  const auto found =
      std::ranges::find_if(monster_, [&](const auto& one) { return one->placed.id == id; });
  if (found == monster_.end()) return;
  if (!drop && !(*found)->isCopy) return TakeAway(**found);
  const auto gone = std::move(*found);  // whoever hears of it may remove him once more
  monster_.erase(found);
  TakeAway(*gone);
}

// As they stand: not every placement has an id by which it is found.
void Placements::Release() {
  while (!monster_.empty()) {
    const auto last = std::move(monster_.back());
    monster_.pop_back();
    TakeAway(*last);
  }
}

// ---- Areas

bool Placements::BelongsTo(const MonsterData& data, const std::string& area) const {
  if (data.placed.areaID != area) return false;
  const bool canDie = data.attri.isRecord() && !(area.empty() && IsThing(data.attri));
  return canDie && !data.placed.dynamic;  // a pattern for copies never dies itself
}

void Placements::OnDied(const writing::Placement& dead) {
  const std::string& area = dead.areaID;
  auto& died = stage_.tallies.dieTimes;
  bool isClear = true;
  for (const auto& other : monster_) {
    if (!BelongsTo(*other, area)) continue;
    const std::string& id = other->placed.id;
    if (dead.clearArea && !other->displayObj && !died.contains(id)) died[id] = 1;
    isClear = isClear && died.contains(id);
  }
  if (isClear) stage_.Happen(WorldEvent::AREA_CLEAR, protocol::kEventAreaClear, "", {{"areaID", area}});
}

void Placements::KillFollowers(const std::string& beaten, const SceneObject* attacker) {
  const MonsterData* leader = GetMonsterDataFromID(beaten);
  if (!leader || !leader->placed.clearArea) return;
  std::vector<Ref<DisplayObject>> followers;
  for (const auto& other : monster_) {
    const bool isOther = other.get() != leader && other->displayObj;
    if (isOther && other->placed.areaID == leader->placed.areaID) {
      followers.push_back(other->displayObj);
    }
  }
  for (const auto& follower : followers) {
    SceneObject* fighter = follower->AsSceneObject();
    if (!fighter || !(fighter->life() > 0)) continue;
    fighter->Hited({.attacker = const_cast<SceneObject*>(attacker),
                    .life = fighter->life(),
                    .attackPos = fighter->place()});
  }
}

}  // namespace stage
