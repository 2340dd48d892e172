/*
 * Turns the sum a player has paid into his level and his stamina limit, and raises either without
 * lowering it.
 */
#include "localserver/players/membership.h"

#include <algorithm>

#include "common/rules/activity_rules.h"

namespace localserver {

void FollowPayments(const World& world, Player& player) {
  const base::Value& rights = world.tables.Get("pubinfo")["vip"];
  const double paid = player.Get("0.paid").numberOr(0);
  const auto reached = std::ranges::count_if(
      rights["paid"].items(), [&](const base::Value& least) { return least.toNumber() <= paid; });
  // The entries start at level 0: with sums of 0, 10 and 50 and 30 paid, two are reached, which is
  // level 1.
  const int level = std::max<int>(reached - 1, player.Get("0.vipLevel").toInt());
  player.Set("0.vipLevel", level);
  player.Set("0.maxTl", std::max(common::EntryByLevel(rights["maxTl"], level).toInt(),
                                 player.Get("0.maxTl").toInt()));
}

}  // namespace localserver
