// order.h
// How a fight's order comes about:
//
//   names.cpp        what tables, requests and the server tell by name
//   fill.cpp         what player, tables and settings add
//   first_fight.cpp  the whole order of the fight that a new player sees before anything else
#pragma once

#include "core/game_manager.h"
#include "world/fight_order.h"

namespace stage {

// Of a request, {upload, local, closeOpen}; none without one of the first two.
std::optional<world::FightOrder> OrderOf(const base::Value& request);
// `names`: {gameId, msg, everIn, …}. What is said of things that the player brings along (`jump`,
// `vipLevel`, …) wins over him when the order is filled.
void ReadNames(const base::Value& names, world::FightOrder& order);
void ReadWishes(world::FightOrder& order);  // this: what wins over the player
// What was told under a name, for the conditions of levels; none when it wasn't.
base::Value Told(const world::FightOrder& order, std::string_view name);

// With the hero of the present ticket. None: it is whole; else the text that tells what is missing.
std::optional<std::string> Fill(world::FightOrder& order, core::GameManager& game);
// The fighting hero's key in the player's record.
std::string HeroKey(const core::Player& player);
// From 0; none when there is no such picture.
base::Ref<platform::draw2d::Texture> ChapterName(const core::GameManager& game, int chapter);

world::FightOrder FirstFight(core::GameManager& game);
// What its player sees after it; the server has given it to him by then.
base::Value FirstResult();

// What both have: the player's settings and name, and the lengths of his hero's bars. `limits`: the
// table "pubinfo", or none.
void FillLook(world::FightOrder& order, const core::GameManager& game, const base::Value& limits);

}  // namespace stage
