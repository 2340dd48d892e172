// actions.h
// What a level's records may do, by the names that they use: one short function a row.
#pragma once

#include <span>
#include <string_view>
#include <utility>

#include "stage/game_copy_base.h"

namespace stage {

struct Actions {
  using Function = void (*)(GameCopyBase& stage, const base::Value& action,
                            const EventContext& context);
  using Table = std::span<const std::pair<std::string_view, Function>>;
  static Table OfObjects();
  static Table OfFlow();
  static Table OfCamera();
  static Table OfControls();
  static Function Find(std::string_view type);
  static std::vector<std::string_view> Names();

  // What an action names, of all that stands in the world, and whom; null: nobody.
  static world::DisplayObject* Object(GameCopyBase& stage, const base::Value& action,
                                      const EventContext& context) {
    return stage.world.scene.GetObject(GetRealID(action["id"], context));
  }
  static world::SceneObject* Fighter(GameCopyBase& stage, const base::Value& action,
                                     const EventContext& context) {
    return dynamic_cast<world::SceneObject*>(Object(stage, action, context));
  }
  static double& paramLife(GameCopyBase& stage) { return stage.paramLife_; }
};

}  // namespace stage
