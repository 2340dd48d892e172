// flow.h
// Actions that lead the level on: its lines and areas, its events, cut-scenes, other scenes, its
// end.
#pragma once

#include "writing/level/actions.h"

namespace writing {

// Declared here and defined in events.cpp: events.h includes this header and Event holds actions,
// while AddEvent below holds events. The declaration breaks that circle.
const base::FieldTable& EventTable();
using Events = base::ListOf<&EventTable>;

struct PlayFilm {
  static constexpr Title kTitle{"script", "a cut-scene plays"};
  // "url" says which film plays. "id" is the name by which the events of cut-scenes know it, so
  // without one they cannot name this film.
  std::string url, id;
  void Fields(auto&& field) {
    field("url", url, Needed(kFilm));
    field("id", id);
  }
};

// Without `target` a line is for all.
struct OfLine {
  // "id" is the line, a key under "sceneStop", and not a fighter. The fighter is in "target", so
  // WhomKey answers "target" for both actions.
  std::string id;
  std::optional<std::string> target;
  void Fields(auto&& field) {
    field("id", id, Needed(kLine));
    field("target", target, kWho);
  }
};
struct AddSceneLine : OfLine {
  static constexpr Title kTitle{"addSceneLine", "a scene line is switched on"};
};
struct RemoveSceneLine : OfLine {
  static constexpr Title kTitle{"removeSceneLine", "a scene line is switched off"};
};

// A key under "sceneArea". Unlike a line, an area has no target: it waits for the hero alone.
struct OfArea {
  std::string id;
  void Fields(auto&& field) { field("id", id, Needed(kArea)); }
};
struct AddSceneArea : OfArea {
  static constexpr Title kTitle{"addSceneArea", "a scene area waits for the hero"};
};
struct RemoveSceneArea : OfArea {
  static constexpr Title kTitle{"removeSceneArea", "a scene area waits no more"};
};

// A key under "staticTime"; the event for standing still names the same key as "staticTimeID".
struct OfStill {
  std::string id;
  void Fields(auto&& field) { field("id", id, Needed(kStill)); }
};
struct AddStaticTime : OfStill {
  static constexpr Title kTitle{"addStaticTime", "it is watched whether the hero stands still"};
};
struct RemoveStaticTime : OfStill {
  static constexpr Title kTitle{"removeStaticTime", "it is watched no more"};
};

struct SetMap {
  static constexpr Title kTitle{"setMap", "the fight goes on in another scene"};
  // The Checker keeps it as a scene that the fight enters, for the events that wait for one. If
  // two scenes lead to each other with delay 0 and no condition, it tells a circle; a delay of 1
  // on either way ends that.
  std::string className;
  Value strong;  // laid over the scene's own description
  void Fields(auto&& field) {
    field("className", className, Needed(kScene));
    field("strong", strong);
  }
};

struct AddEvent {
  static constexpr Title kTitle{"addEvent", "events are watched from now on"};
  // Whole events, written as those of the level are, with conditions and actions of their own.
  Events event;
  void Fields(auto&& field) { field("event", event, Needed()); }
};
struct RemoveEvent {
  static constexpr Title kTitle{"removeEvent", "events are watched no more"};
  // The "id" of events, though the key is "eventID"; each must belong to some event in the level.
  std::vector<std::string> eventID;
  void Fields(auto&& field) { field("eventID", eventID, Needed(kEventName)); }
};

// Shared by "win" and "failed", which differ in their title alone. "quit" has no result and so no
// overType.
struct Ending {
  int overType = 0;
  void Fields(auto&& field) { field("overType", overType, {"1: the time is up"}); }
};
struct Win : Ending {
  static constexpr Title kTitle{"win", "the fight is won"};
};
struct Failed : Ending {
  static constexpr Title kTitle{"failed", "the fight is lost"};
};
struct Quit : Plain {
  static constexpr Title kTitle{"quit", "the fight ends without a result"};
};
// It has no fields, but it stands in FlowActions, so a level with "prize" still has a known type.
struct Prize : Plain {
  static constexpr Title kTitle{"prize", "nothing: rewards come from the server"};
};

struct ReleaseResource {
  static constexpr Title kTitle{"releaseResource",
                                "models that nobody needs any more leave the memory"};
  // Classes, as keyed under "monsters", and not the ids of single placements.
  std::vector<std::string> resource;
  void Fields(auto&& field) { field("resource", resource, Needed(kClass)); }
};

struct BossTips : Plain {
  static constexpr Title kTitle{"bossTips",
                                "the sign that a boss comes; nobody strikes before it has gone"};
};
struct AttackBack {
  static constexpr Title kTitle{"attackBack", "whether opponents strike from behind"};
  // Needed in spite of its start value: the level has to say whether it switches this on or off.
  bool enable = false;
  void Fields(auto&& field) { field("enable", enable, Needed()); }
};

using FlowActions = base::Kinds<PlayFilm, AddSceneLine, RemoveSceneLine, SetMap, AddSceneArea,
                                RemoveSceneArea, AddStaticTime, RemoveStaticTime, AddEvent,
                                RemoveEvent, Win, Failed, Quit, Prize, ReleaseResource, BossTips,
                                AttackBack>;

}  // namespace writing
