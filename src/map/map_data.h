// map_data.h
// What the map's screen, panels and rules share while it is open: its stages and texts. What the
// player has they read from `player`.
#pragma once

#include <string>

#include "common/rules/activity_rules.h"
#include "common/rules/story_rules.h"
#include "core/game_manager.h"
#include "core/player/player.h"
#include "core/player/server_clock.h"
#include "core/server/configuration.h"
#include "core/tables.h"

namespace map {

using base::Value;

class ProxyMap;

// A stage by its keys: a chapter or "fb" or "others", and the number of the stage there.
struct Selection {
  std::string group, instance;

  static Selection Of(common::StagePlace stage) {
    return {std::to_string(stage.group), std::to_string(stage.instance)};
  }
  common::StagePlace place() const { return {Value(group).toInt(), Value(instance).toInt()}; }
};

struct MapData {
  enum Kind { STORY, FUBEN, OTHERS };  // chapters; activities; a stage that another screen hands in
  static constexpr const char *kActivity = "fb", *kHandedIn = "others";

  explicit MapData(core::GameManager& game) : game(game), player(game.player) {}

  core::GameManager& game;
  const core::Player& player;
  int mapType = STORY;
  Value mapCfg;  // the stages of this kind: a table, or the stage that was handed in

  // The record of a stage; none when there is no such stage.
  const Value& getNowIns(const Selection& stage) const;
  bool isLocked(common::StagePlace stage) const;   // of the story
  int usedPlays(const Selection& activity) const;  // in its present opening time
  common::SharedPlays sharedPlays() const;
  // The text with the next opening of an activity for "@time@".
  std::string WithOpening(const std::string& text, const Value& activity) const;

  const Value& language() const { return game.configuration.lanCon()["map"]; }
  std::string text(std::string_view key) const { return game.configuration.text("map", key); }
  std::uint32_t NameColour(int vipLevel) const;
  double now() const { return double(game.clock.GetTime()); }

  ProxyMap& server() const;
};

}  // namespace map
