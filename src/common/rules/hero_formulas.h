// hero_formulas.h
// What a hero is worth and what a player lacks, by the player record and the configuration tables.
// The client shows these numbers, the local server decides by them.
#pragma once

#include <string_view>

#include "base/value/value.h"

namespace common {

// The properties of a hero: for each of "atk", "def", "crit" and "life" the total, the part of hero
// and level under "atkBase", that of the first clothing slot under "atkAdd", and so on.
// `levels` has a table "role" + id for each hero, `clothing` an entry for each id + "_" + level.
base::Value CalculateRoleProperty(const base::Value& hero, const base::Value& levels,
                                  const base::Value& clothing);

// What all clothing slots add ("dressAtk", …), fixed values ("fixAtk", …) and their sums ("atk",
// …).
base::Value CalculateExpandProperty(const base::Value& slots, const base::Value& clothing,
                                    const base::Value& fixed = {});

// The hero's stats by level, {curLevel, curAttack, …} before a fight and {nextLevel, …} after it.
// `type` is his record in the table "roleCon".
void NoteStats(base::Value target, const base::Value& hero, const base::Value& type, bool after);

// What is missing to pay the costs [{type, num, id}]: amounts under `lack`, and a text for the
// player for each kind. Without `lack` all can be paid; null without costs or record. Souls are
// counted only when `extra` tells how many there are.
base::Value CalculatePropsNum(const base::Value& costs, const base::Value& record,
                              const base::Value& extra = {});

// How many of an item there are in the player's items.
int GetPropsNum(std::string_view id, const base::Value& items);

}  // namespace common
