/*
 * Builds clothes as complete records, hangs them in the shared wardrobe, and finds out whether a
 * player has a piece there or on a hero. Unpacking chests puts these together: it hangs up only
 * what he doesn't own, so it can be repeated without giving anything twice.
 */
#include "localserver/players/wardrobe.h"

#include <fmt/format.h>

#include <algorithm>

namespace localserver {

using base::Value;

Value Whole(const Value& clothing) {
  // Also stands in for a missing "fixed": a piece of level 3 without it gets 3, while a stored 5
  // stays.
  const int level = clothing["level"].toInt();
  return Value::Record({{"id", clothing["id"]},
                        {"level", level},
                        {"exp", clothing["exp"].toInt()},
                        {"soul", clothing["soul"].toInt()},
                        {"existFixProperty", clothing["existFixProperty"].toInt()},
                        {"fixed", clothing["fixed"].intOr(level)}});
}

bool Owns(const Player& player, const std::string& id) {
  const auto holds = [&](const Value& clothes) {
    return std::ranges::any_of(clothes.items(),
                               [&](const Value& own) { return own["id"].toText() == id; });
  };
  const Value roles = player.Get("1.roles");
  return holds(player.Get("2.fas")) || std::ranges::any_of(roles.items(), [&](const Value& hero) {
           return holds(hero["dress"]);
         });
}

std::string HangUp(Player& player, const std::string& id) {
  int number = 1;
  while (player.Get(fmt::format("2.fas.f{}", number)).isRecord()) ++number;
  // The first gap is used: with f1 and f3 taken, the new piece goes to f2.
  const std::string place = fmt::format("2.fas.f{}", number);
  player.Set(place, Whole(Value::Record({{"id", id}})));
  return place;
}

std::vector<std::string> UnpackChests(const World& world, Player& player) {
  std::vector<std::string> names;
  for (const auto& [key, clothing] : world.tables.Get("propsConFas").entries()) {
    const std::string id(key);
    const std::string chest = fmt::format("6.story.g{}s", clothing["chapter"].intOr(-1));
    // 1 marks a chest as opened. Owns looks at the heroes too, or a piece that one of them wears
    // would be hung up again.
    if (player.Get(chest).toInt() != 1 || Owns(player, id)) continue;
    HangUp(player, id);
    names.push_back(clothing["name"].textOr(""));
  }
  return names;
}

}  // namespace localserver
