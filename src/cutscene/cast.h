// cast.h
// Who plays in a cut-scene: figures made for it, which go with it, and fighters of the stage, which
// it only borrows.
#pragma once

#include <string>
#include <vector>

#include "world/objects/scene_object.h"

namespace cutscene {

class Cast {
 public:
  // Models that are kept when their figures go; the others are dropped at once.
  Cast(world::World& world, std::vector<std::string> retainRole)
      : world_(world), retainRole_(std::move(retainRole)) {}

  // Null: there is nobody of this name. Who was called by the stage a moment ago counts, though his
  // model is still on its way; who waits with a scene that was set aside does not.
  world::SceneObject* Who(const std::string& id) const;
  // He plays from now on. Who is falling does not: the stage waits for his end.
  world::SceneObject* Find(const std::string& id);
  // Neither strikes nor can be struck. He is in the world; ask him for his model.
  base::Ref<world::SceneObject> Make(const std::string& id);
  // A fighter of the stage is only out of sight until the end.
  void Dismiss(const std::string& id);
  // Figures made for the film, who go along into other scenes and stand in their light.
  std::vector<base::Ref<world::DisplayObject>> Company() const;
  void EnterScene();
  // The end: borrowed ones stand ready where they are, and are as they were.
  void GoHome();

 private:
  struct Player {
    base::Ref<world::SceneObject> who;
    bool isOurs = false, isDismissed = false;
    double speed = 0, playerMove = 0;
    bool ignoreMapHeight = false;
  };
  Player* PlayerOf(const world::SceneObject& who);
  void Remove(const Player& player);

  world::World& world_;
  const std::vector<std::string> retainRole_;
  std::vector<Player> players_;
};

}  // namespace cutscene
