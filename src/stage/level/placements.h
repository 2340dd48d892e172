// placements.h
// Who stands where in a level: monsters, things to pick up and plain models, each placed by a record
// of its own and made from a class of the level. One that has fallen can be brought again.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "stage/level/level_events.h"
#include "world/objects/display/display_object.h"
#include "writing/level/level.h"

namespace stage {

using world::Vector;

struct MonsterData {
  base::Ref<world::DisplayObject> displayObj;  // none: it is not there
  writing::Placement placed;
  base::Value attri;                           // his class, as it was written
  bool isCopy = false;                         // of a dynamic placement
  std::vector<EventRef> event;                 // what the level does about it
  bool isThere = false;                        // with his model
  std::vector<std::function<void()>> deeds;    // that wait for him
};

class Placements {
 public:
  explicit Placements(GameCopyBase& stage) : stage_(stage) {}

  // Reads the placements and brings those that stand there from the start; `ready` when they do.
  void Init(std::function<void()> ready);
  void Release();

  // Whose class makes something to look at or to pick up, and no fighter.
  static bool IsThing(const base::Value& attri);
  // The id of who came; "": nobody. `at`: instead of his own place.
  std::string ShowObject(const std::string& id, const writing::Place& at = {});
  void RemoveObject(const std::string& id, bool drop = false);
  // Who was called a moment ago is still on his way. What is to be done to him waits until he is
  // there, in order, and is dropped when he cannot come.
  bool IsAwaited(const std::string& id);
  void Postpone(const std::string& id, std::function<void()> deed);
  void OnThere(const world::DisplayObject& object);
  void OnMissing(const world::DisplayObject& object);
  const base::Value& LooksOf(const world::DisplayObject& object);  // his class, or the hero's entry
  void ShowName(world::SceneObject& fighter);  // over his head, if his class wants it
  MonsterData* GetMonsterDataFromID(const std::string& id);
  const std::vector<std::unique_ptr<MonsterData>>& all() const { return monster_; }
  // An area is clear when all who belong there have died. Things may belong to none.
  bool BelongsTo(const MonsterData& data, const std::string& area) const;
  void OnDied(const writing::Placement& dead);
  // Whoever leads an area takes the others with him.
  void KillFollowers(const std::string& beaten, const world::SceneObject* attacker);

  double minMonsterLife = 0, maxMonsterLife = 0;  // of plain monsters

 private:
  const base::Value& GetShowMonster(const writing::Placement::Choice& className) const;
  bool BossIsAreaClear(const MonsterData& data) const;
  base::Ref<world::DisplayObject> ActiveMonster(MonsterData& data);
  base::Ref<world::DisplayObject> MakeObject(const writing::Fighter& attri,
                                             const writing::Placement& placed) const;
  void DressObject(world::DisplayObject& object, const writing::Fighter& attri) const;
  void SetUpFighter(world::SceneObject& fighter, const writing::Fighter& attri,
                    writing::Placement& placed);
  void PutAt(world::DisplayObject& object, const writing::Place& at) const;
  Vector PlaceOf(const writing::Place& place) const;
  void TakeAway(MonsterData& data);

  GameCopyBase& stage_;
  std::vector<std::unique_ptr<MonsterData>> monster_;
  int dynamics_ = 0;
};

}  // namespace stage
