// triggers.h
// What the frames of a role set off: moves of fighters, and effects.
#pragma once

#include "writing/effects.h"
#include "writing/level/controls.h"
#include "writing/role/facts.h"

namespace writing {

// The keys that name a target share this list through kTarget, so a new target is added here once.
inline constexpr std::string_view kTargets[] = {"self", "enemy", "catchSlave", "catchMaster"};
inline constexpr Meaning kTarget{"target", kTargets};

struct PlayActionTrigger : Move {
  static constexpr Title kTitle{"playaction", "he or his enemy plays another action"};
  std::string target;
  // A Value, because it may be a number as well as a word or a word with a number.
  Value angle;
  void Fields(auto&& field) {
    field("target", target, Needed(kTarget));
    Move::Fields(field);
    field("angle", angle, {"degrees, \"line\", \"same\", \"oppo\", \"same+45\""});
  }
};

struct ShowButton {
  static constexpr Title kTitle{"showbutton", "a button may be pressed for a while"};
  std::string buttonID;
  double duration = 0;
  void Fields(auto&& field) {
    field("buttonID", buttonID, Needed(kButton));
    field("duration", duration, Needed(kFrames));
  }
};
// The target is not marked as needed here, unlike in playaction and changeGroup.
struct DeleteParam {
  static constexpr Title kTitle{"deleteparam", "a note about him is struck out"};
  std::string target, key;
  int delay = 0;
  void Fields(auto&& field) {
    field("target", target, kTarget);
    field("key", key, Needed());
    field("delay", delay);
  }
};
// Takes over target, key and delay, and needs a title of its own, or it would show that of
// deleteparam.
struct SetParam : DeleteParam {
  static constexpr Title kTitle{"setparam", "something is noted about him, for conditions"};
  // Numbers and texts can both be noted, but a jump's condition keeps its side of the comparison
  // as a double.
  Value value;
  void Fields(auto&& field) {
    DeleteParam::Fields(field);
    field("value", value, Needed());
  }
};
struct UseSkill {
  static constexpr Title kTitle{"skill", "he uses a skill"};
  std::string skillID;
  void Fields(auto&& field) { field("skillID", skillID, Needed(kSkill)); }
};
struct GameShowObject {
  static constexpr Title kTitle{"gameShowObject", "a placement of the level comes"};
  std::string objectID;
  void Fields(auto&& field) { field("objectID", objectID, Needed()); }
};
struct Die {
  static constexpr Title kTitle{"die", "he falls"};
  // The kind says it all, so there are no keys. The function stays, so that this type can be
  // visited like the others in the table.
  void Fields(auto&&) {}
};
struct ChangeGroup {
  static constexpr Title kTitle{"changeGroup", "somebody fights for another side"};
  std::string target, group;
  void Fields(auto&& field) {
    field("target", target, Needed(kTarget));
    field("group", group, Needed({"whose; \"rand\" is nobody's"}));
  }
};
struct Stop {
  static constexpr Title kTitle{"stop", "he stands still"};
  bool playReadySide = true;
  void Fields(auto&& field) { field("playReadySide", playReadySide); }
};

// Must be declared before the alias below, which takes the address of the function and not the
// table: the table itself is made only when somebody calls for it.
const base::FieldTable& TriggerTable();
using Triggers = base::ListOf<&TriggerTable>;

}  // namespace writing
