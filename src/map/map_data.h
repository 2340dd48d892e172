// map_data.h
// What the map knows while it is open: its stages, the tables and the player's record. Screen,
// panels and rules read the same object.
#pragma once

#include <string>

#include "common/rules/story_rules.h"
#include "core/game_manager.h"
#include "core/player/server_clock.h"
#include "core/server/configuration.h"

namespace map {

using base::Value;

// A stage by its keys: a chapter or "fb" or "others", and the number of the stage there.
struct Selection {
  std::string group, instance;

  common::StagePlace place() const { return {Value(group).toInt(), Value(instance).toInt()}; }
};

struct MapData {
  enum Kind { STORY, FUBEN, OTHERS };  // chapters; activities; a stage that another screen hands in
  static constexpr const char *kActivity = "fb", *kHandedIn = "others";

  explicit MapData(core::GameManager& game) : game(game) {}

  core::GameManager& game;
  int mapType = STORY;
  Value mapCfg;   // the stages of this kind: a table, or the stage that was handed in
  Value roleAll;  // the player's whole record, which lives on
  Value tables;   // by their names

  // The record of a stage; none when there is no such stage.
  const Value& getNowIns(const Selection& stage) const;

  // The player's heroes are known by the keys of "roleCon".
  std::string getRoleState(const std::string& hero) const;  // "1": he fights with us
  std::string getRole(const std::string& hero) const;       // his key in the player's record
  const Value& HeroOf(const std::string& hero) const;       // none when there is none
  Value WorthOf(const std::string& hero) const;             // atk, def, crit and life
  int getBuffNum(const std::string& item) const;            // how many there are in the bag

  const Value& story() const { return roleAll["6"]["story"]; }
  const Value& war() const { return roleAll["7"]["war"]; }
  int grade(const Selection& stage) const;  // 0: never won, 1 S … 4 C
  int vipLevel() const { return roleAll["0"]["vipLevel"].toInt(); }
  std::string nickName() const;  // "" until the player has one
  std::uint32_t NameColour(int vipLevel) const;

  const Value& language() const { return game.configuration.lanCon()["map"]; }
  std::string text(std::string_view key) const { return game.configuration.text("map", key); }
  double now() const { return double(game.clock.GetTime()); }
};

}  // namespace map
