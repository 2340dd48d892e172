// fight_data.h
// What a fight starts with: the hero as a fighter, and what the stage is told, both made of the
// player's record, the tables and the request.
#pragma once

#include "core/game_manager.h"

namespace stage {

// The parts that are gathered before a fight, by their paths and names.
struct FightSources {
  static const std::vector<std::string> kRecord, kTables;
  static bool CanMiss(std::string_view name);  // tables that a server may do without

  base::Value record = base::Value::Record(), tables = base::Value::Record();

  const base::Value& war() const { return record["7.war"]; }
  const base::Value& hero() const;      // the fighting hero's entry in the record
  const base::Value& heroType() const;  // and in the table of heroes
  // The key of the text that tells what is missing; null when all is there.
  const char* Missing() const;
};

// The hero, as `MainWorldFun::EnterGameLevel` takes him. `local` is the request's.
base::Value FighterOf(const FightSources& sources, const std::string& uid,
                      const base::Value& local);
// The hero of a new player's very first fight.
base::Value FirstFighter(const core::Configuration& texts);

// What the stage is told.
base::Value StageDataOf(const FightSources& sources, core::GameManager& game,
                        const base::Value& fighter, const base::Value& upload,
                        const base::Value& local);

// The hero's stats by level, {curLevel, curAttack, …} before a fight and {nextLevel, …} after it.
void NoteStats(base::Value target, const FightSources& sources, bool after);

}  // namespace stage
