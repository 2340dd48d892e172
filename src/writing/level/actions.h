// actions.h
// What a level can do: each action is a struct with its fields. The game has a function for each
// (stage/actions, hud).
#pragma once

#include "base/fields/table.h"
#include "writing/names.h"

namespace writing {

// What all of them have.
struct Action {
  static constexpr Title kTitle{"action", "something that the level does"};
  std::string type;
  double delay = 0;
  void Fields(auto&& field) {
    field("type", type, Needed());
    field("delay", delay, kFrames);
  }
};
const base::FieldTable& ActionTable();
using Actions = base::ListOf<&ActionTable>;

// The key by which an action names the fighter to whom it is done; "": it is done to nobody.
std::string_view WhomKey(std::string_view action);

// For many: somebody is all that they name.
struct ToSomebody {
  std::string id;
  void Fields(auto&& field) { field("id", id, Needed(kWho)); }
};
struct Plain {
  void Fields(auto&&) {}
};

}  // namespace writing
