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

  // Whom an action names; null: nobody.
  static world::SceneObject* Fighter(GameCopyBase& stage, const base::Value& action,
                                     const EventContext& context) {
    return stage.world.scene.GetObject<world::SceneObject>(GetRealID(action["id"], context));
  }
  static double& paramLife(GameCopyBase& stage) { return stage.paramLife_; }
};

}  // namespace stage
