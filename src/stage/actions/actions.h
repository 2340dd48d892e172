// actions.h
// What a level's records may do. Each kind of action is a struct of writing/level, and has a short
// function `Do` in one of these files; a kind without one does not compile.
#pragma once

#include <array>
#include <span>
#include <string_view>
#include <utility>

#include "base/fields/table.h"
#include "stage/game_copy_base.h"

namespace stage {

struct Actions {
  using Function = void (*)(GameCopyBase& stage, const base::Value& action,
                            const EventContext& context);
  using Row = std::pair<std::string_view, Function>;
  using Table = std::span<const Row>;
  static Table OfObjects();
  static Table OfFlow();
  static Table OfCamera();
  static Table OfControls();
  static Function Find(std::string_view type);

  // A row for each kind: reads the record, and calls `Call` with what was written.
  template <class... Kind, class Call>
  static constexpr auto RowsOf(base::Kinds<Kind...>, Call) {
    return std::array<Row, sizeof...(Kind)>{
        {{Kind::kTitle.name,
          [](GameCopyBase& stage, const base::Value& action, const EventContext& context) {
            Call()(stage, base::Read<Kind>(action), context);
          }}...}};
  }

  // What an action names, of all that stands in the world, and whom; null: nobody.
  static world::DisplayObject* Object(GameCopyBase& stage, std::string_view id,
                                      const EventContext& context) {
    return stage.world.scene.GetObject(GetRealID(id, context));
  }
  static world::SceneObject* Fighter(GameCopyBase& stage, std::string_view id,
                                     const EventContext& context) {
    return dynamic_cast<world::SceneObject*>(Object(stage, id, context));
  }
  static double& paramLife(GameCopyBase& stage) { return stage.paramLife_; }
};

}  // namespace stage
