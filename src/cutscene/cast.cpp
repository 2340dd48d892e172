#include "cutscene/cast.h"

#include <algorithm>

#include "stage/game_copy_base.h"
#include "world/world.h"

namespace cutscene {

using world::SceneObject;

Cast::Player* Cast::PlayerOf(const SceneObject& who) {
  const auto found = std::find_if(players_.begin(), players_.end(),
                                  [&](const Player& player) { return player.who.get() == &who; });
  return found == players_.end() ? nullptr : &*found;
}

SceneObject* Cast::Who(const std::string& id) const {
  if (auto* who = world_.scene.GetObject<SceneObject>(id)) return who;
  const auto stage = world_.scene.currentGame().as<stage::GameCopyBase>();
  const stage::MonsterData* placed = stage ? stage->placements.GetMonsterDataFromID(id) : nullptr;
  const bool isThere = placed && placed->displayObj && !placed->displayObj->isAside();
  return isThere ? placed->displayObj->AsSceneObject() : nullptr;
}

SceneObject* Cast::Find(const std::string& id) {
  SceneObject* who = Who(id);
  if (who && who->isFalling()) return nullptr;
  if (who && !PlayerOf(*who)) {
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
  const bool isKept =
      std::find(retainRole_.begin(), retainRole_.end(), who->url()) != retainRole_.end();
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
  const SceneObject* who = Who(id);
  Player* player = who ? PlayerOf(*who) : nullptr;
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

std::vector<base::Ref<world::DisplayObject>> Cast::Company() const {
  std::vector<base::Ref<world::DisplayObject>> company;
  for (const Player& player : players_) {
    if (player.isOurs) company.push_back(player.who);
  }
  return company;
}

void Cast::EnterScene() {
  for (const auto& figure : Company()) {
    figure->SetLightPicker(true);
    figure->SetLightShadows(true);
  }
}

void Cast::GoHome() {
  for (const Player& player : std::exchange(players_, {})) {
    SceneObject& who = *player.who;
    if (player.isOurs) {
      Remove(player);
      continue;
    }
    if (!who.valid()) continue;
    if (!who.isFalling()) {
      who.Stop();
      who.PlayAction(SceneObject::ACTION_READYSIDE, {.angle = who.angle(), .force = true});
    }
    who.speed = player.speed;
    who.playerMove = player.playerMove;
    if (!player.ignoreMapHeight) who.ignoreMapHeight = false;  // a road may have ended meanwhile
    if (player.isDismissed) who.SetVisible(true);
  }
}

}  // namespace cutscene
