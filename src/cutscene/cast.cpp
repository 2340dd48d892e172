#include "cutscene/cast.h"

#include <algorithm>

#include "stage/game_copy_base.h"
#include "world/world.h"

namespace cutscene {

using world::SceneObject;

Cast::Player* Cast::PlayerOf(const std::string& id) {
  const auto found = std::find_if(players_.begin(), players_.end(),
                                  [&](const Player& player) { return player.who->id == id; });
  return found == players_.end() ? nullptr : &*found;
}

SceneObject* Cast::Who(const std::string& id) const {
  if (auto* who = world_.scene.GetObject<SceneObject>(id)) return who;
  const auto stage = world_.scene.currentGame().as<stage::GameCopyBase>();
  const stage::MonsterData* placed = stage ? stage->placements.GetMonsterDataFromID(id) : nullptr;
  return placed && placed->displayObj ? placed->displayObj->AsSceneObject() : nullptr;
}

SceneObject* Cast::Find(const std::string& id) {
  SceneObject* who = Who(id);
  if (who && !PlayerOf(id)) {
    players_.push_back({.who = base::Ref<SceneObject>(who),
                        .speed = who->speed,
                        .playerMove = who->playerMove,
                        .ignoreMapHeight = who->ignoreMapHeight});
  }
  return who;
}

base::Ref<SceneObject> Cast::Make(const std::string& id) {
  const auto who = base::MakeRef<SceneObject>(world_);
  who->id = id;
  who->isAttack = who->isBeAttacked = who->isBeAttackedOrg = 0;
  who->aiValid = false;
  players_.push_back({.who = who, .isOurs = true});
  world_.scene.AddObject(who);
  return who;
}

void Cast::Remove(const Player& player) {
  const base::Ref<SceneObject> who = player.who;
  const bool isKept = std::find(retainRole_.begin(), retainRole_.end(), who->url()) !=
                      retainRole_.end();
  constexpr double kToTheEnd = 30'000'000;  // seconds
  const double keep = isKept ? kToTheEnd : 0;
  if (!who->valid()) return;
  if (world_.scene.GetObject(who->id) == who.get()) {
    world_.scene.RemoveObject(std::string(who->id), keep);
  } else {
    who->Release(keep);  // he was set aside with his scene
  }
}

void Cast::Dismiss(const std::string& id) {
  Player* player = PlayerOf(id);
  if (!player) return;
  if (player->isOurs) {
    const Player gone = *player;
    std::erase_if(players_, [&](const Player& each) { return each.who == gone.who; });
    Remove(gone);
    return;
  }
  player->isDismissed = true;
  player->who->SetVisible(false);
}

void Cast::GoHome() {
  for (const Player& player : std::exchange(players_, {})) {
    SceneObject& who = *player.who;
    if (player.isOurs) {
      Remove(player);
      continue;
    }
    if (!who.valid()) continue;
    who.Stop();
    who.PlayAction(SceneObject::ACTION_READYSIDE, {.angle = who.angle(), .force = true});
    who.speed = player.speed;
    who.playerMove = player.playerMove;
    who.ignoreMapHeight = player.ignoreMapHeight;
    if (player.isDismissed) who.SetVisible(true);
  }
}

}  // namespace cutscene
