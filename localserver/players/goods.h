// goods.h
// What a player pays and what he is given, as the tables write it: {type, num, id}.
#pragma once

#include <string>

#include "base/value/value.h"
#include "localserver/world.h"
#include "protocol/goods.h"

namespace localserver {

using protocol::Goods;

// One entry of a list of costs or rewards.
base::Value Amount(Goods type, int number, const std::string& id = "");

// Refuses with a text that says what the player lacks. Souls are those of `extra`.
void CheckCosts(const Player& player, const base::Value& costs, const base::Value& extra = {});
// Takes what is there: whoever may refuse has checked the costs before.
void Pay(Player& player, const base::Value& costs);
// Both.
void Buy(Player& player, const base::Value& costs);

// Gives one entry of a reward list, experience and souls to the hero, and notes it in `result` as
// the end of a fight shows it: {gens: {hero: {exp, soul}}, gameMoney, userMoney, tl, props}.
void Give(const World& world, Player& player, const std::string& hero, const base::Value& entry,
          base::Value result);

}  // namespace localserver
