// events.h
// What may happen in a level, whether it counts, and what the level does then.
#pragma once

#include "protocol/fight_names.h"
#include "writing/effects.h"
#include "writing/level/flow.h"

namespace writing {

// ---- Conditions. The level names them under "conditions"; groups call them by name.
inline constexpr std::string_view kValues[] = {"dieClasstimes", "dietimes",  "playerAttri",
                                               "score",         "exp",       "time",
                                               "cutlife",       "timeCount", "other"};
inline constexpr Meaning kValue{"value", kValues};

// Says which value is meant: its sort, whose it is, and which property. "attri" carries
// kAttribute, so the Checker judges it by IsAttribute and not by the names in the level.
struct Reference {
  std::string type, param, attri;
  void Fields(auto&& field) {
    field("type", type, Needed(kValue));
    field("param", param, {"whose: a placement, a class, or a word of the order"});
    field("attri", attri, kAttribute);
  }
};
// The same fields as Reference under a type of its own, which gives it its own table. The Checker
// uses that table when the "value" of a condition is a record.
struct OtherValue : Reference {
  static constexpr Title kTitle{"a value", "what a condition compares with"};
};
struct Condition : Reference {
  static constexpr Title kTitle{"a condition",
                                "compares a value with a number, a text or another value"};
  std::string op;
  // A number, a text, or a record as in OtherValue. The field table does not tell these apart; the
  // Checker goes into the record by itself.
  Value value;
  void Fields(auto&& field) {
    Reference::Fields(field);
    field("op", op, Needed(kOperator));
    field("value", value, Needed());
  }
};

struct ConditionGroup {
  static constexpr Title kTitle{"a condition group", "conditions that must hold"};
  // No default: a group without a mode is a slip, not "all". "num" and "numType" belong to mode 2:
  // with num 2 and numType true, exactly two conditions must hold.
  std::optional<int> mode;
  // Both hold names, not conditions: each has to be a key under "conditions" in the level.
  // "condition" is needed and "list" is not.
  AsWritten<std::vector<std::string>> condition, list;  // timers look at them all the time
  int num = 0;
  bool numType = false;
  void Fields(auto&& field) {
    field("mode", mode, Needed({"0 all, 1 any, 2 so many"}));
    field("condition", condition, Needed(kCondition));
    field("list", list, kCondition);
    field("num", num);
    field("numType", numType, {"exactly so many"});
  }
};

// ---- Events. Those that begin with the same fields happen to somebody: without `target`, to whom
// the record belongs.
struct Watch {
  // "id" may be missing, but then no "removeEvent" can name the event. The Checker gathers the ids
  // of events for that action.
  std::string type, id;
  // Empty when the level leaves it out, which has a meaning of its own and is not an empty name.
  // Otherwise it is the id of a placement, or "uid", "self" or "target".
  std::optional<std::string> target;
  void Fields(auto&& field) {
    field("type", type, Needed());
    field("id", id, {"for \"removeEvent\" and \"addTime\""});
    field("target", target, kPlacement);
  }
};
struct Reaction {
  // Without a condition the event counts each time. The Checker relies on this when it follows
  // scenes that lead on at once.
  std::optional<ConditionGroup> condition;
  // May hold "addEvent", whose events have actions again, so the records can nest to any depth.
  Actions action;
  void Fields(auto&& field) {
    field("condition", condition);
    field("action", action, Needed());
  }
};
// What every event has; the kinds below add their own fields to it. Both bases have a Fields, so
// this one must call each by name.
struct Event : Watch, Reaction {
  static constexpr Title kTitle{"event", "something that happens in a level"};
  void Fields(auto&& field) {
    Watch::Fields(field);
    Reaction::Fields(field);
  }
};

// The type comes from protocol and is not written out again, so that one constant serves all who
// compare it. The Plain ones have nothing to compare but whom they concern.
struct OnInit : Plain {
  static constexpr Title kTitle{protocol::kEventInit, "somebody is there"};
};
struct OnDie : Plain {
  static constexpr Title kTitle{protocol::kEventDie, "somebody has fallen"};
};
struct OnHit : Plain {
  static constexpr Title kTitle{protocol::kEventHit, "somebody has struck another one"};
};
struct OnHited : Plain {
  static constexpr Title kTitle{protocol::kEventHited, "somebody was struck"};
};
struct OnInput {
  static constexpr Title kTitle{protocol::kEventInput,
                                "somebody pressed keys that belong together"};
  std::string key;
  void Fields(auto&& field) { field("key", key, Needed()); }
};
struct OnTimer {
  static constexpr Title kTitle{protocol::kEventTimer, "time has passed"};
  // Its unit depends on timeType: with timeType 1, an interval of 90 is 90 frames, or 3 seconds.
  double interval = 0;
  // With repeat left out the timer goes on for ever, since 0 means just that; a timer for one time
  // needs 1.
  int timeType = 0, repeat = 0;
  bool showTimer = false;
  void Fields(auto&& field) {
    field("interval", interval, Needed({"ticks, or frames"}));
    field("timeType", timeType, {"1: frames, 30 a second"});
    field("repeat", repeat, {"times; 0 for ever"});
    field("showTimer", showTimer, {"on the clock"});
  }
};

// The fields of the others must equal what has happened.
struct OnSceneLine {
  static constexpr Title kTitle{protocol::kEventSceneLine, "the hero has reached a scene line"};
  // A key under "sceneStop" in the level, the same name that "addSceneLine" switches on.
  std::string sceneStopID;
  void Fields(auto&& field) { field("sceneStopID", sceneStopID, Needed(kLine)); }
};
struct OnSceneArea {
  static constexpr Title kTitle{protocol::kEventSceneArea,
                                "the hero has entered a scene area, or left it"};
  std::string sceneAreaID;
  // The start value 0 would mean "left", so the field is needed: a level has to say which of the
  // two it waits for.
  int in = 0;
  void Fields(auto&& field) {
    field("sceneAreaID", sceneAreaID, Needed(kArea));
    field("in", in, Needed({"1 entered, 0 left"}));
  }
};
struct OnStatic {
  static constexpr Title kTitle{protocol::kEventStatic, "the hero stands still, or moves again"};
  std::string staticTimeID;
  // The key in the level is "static", a word that C++ keeps for itself, hence the other name of
  // the member.
  int isStill = 0;
  void Fields(auto&& field) {
    field("staticTimeID", staticTimeID, Needed(kStill));
    field("static", isStill, Needed({"1 stands, 0 moves"}));
  }
};
struct OnAreaClear {
  static constexpr Title kTitle{protocol::kEventAreaClear,
                                "all who are placed with this areaID have fallen"};
  // Compared with the areaID of the placements, not with the areas under "sceneArea". If one
  // placed there never comes, this event cannot happen; the Checker tells such a placement.
  std::string areaID;
  void Fields(auto&& field) { field("areaID", areaID, kWave); }
};
struct OfFilm {
  // The "id" that the action "script" gave its cut-scene, not its "url".
  std::string scriptID;
  void Fields(auto&& field) { field("scriptID", scriptID, kFilmName); }
};
struct OnPlayScript : OfFilm {
  static constexpr Title kTitle{protocol::kEventPlayScript, "a cut-scene begins"};
};
struct OnPlayScriptOver : OfFilm {
  static constexpr Title kTitle{protocol::kEventPlayScriptOver, "a cut-scene has ended"};
};
struct OnSetMap {
  static constexpr Title kTitle{protocol::kEventSetMap, "the fight has come to another scene"};
  // Has to be a scene to which some "setMap" of the level leads. From here the Checker also
  // follows the scenes to find a circle.
  std::string className;
  void Fields(auto&& field) { field("className", className, Needed(kEntered)); }
};
struct OnChangeOver {
  static constexpr Title kTitle{protocol::kEventChangeObjectAttriOver,
                                "a \"changeObjectAttri\" has come to its end"};
  // The eventID of the "changeObjectAttri" that has ended. The event's own "id" is another name,
  // for removing it.
  std::string eventID;
  void Fields(auto&& field) { field("eventID", eventID, kChange); }
};
struct OnWin : Plain {
  static constexpr Title kTitle{protocol::kEventWin, "the fight is won"};
};
struct OnFailed : Plain {
  static constexpr Title kTitle{protocol::kEventFailed, "the fight is lost"};
};
struct OnGameInit : Plain {
  static constexpr Title kTitle{protocol::kEventGameInit, "all is loaded, and the fight begins"};
};
struct OnProcessBarHide : Plain {
  static constexpr Title kTitle{protocol::kEventProcessBarHide, "the loading screen goes"};
};
struct OnGuidePlaySkillOver : Plain {
  static constexpr Title kTitle{protocol::kEventGuidePlaySkillOver,
                                "the hero has used the skill he was shown"};
};

}  // namespace writing
