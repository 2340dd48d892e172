#include "localserver/players/growth.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/rules/hero_formulas.h"

namespace localserver {
namespace {

using base::Value;

bool IsAwake(const Value& hero) { return hero["state"].toInt() == 1; }

// Souls are those of the clothing.
bool CanPay(const Player& player, const Value& costs, const Value& clothing) {
  const Value souls = Value::Record({{"soul", clothing["soul"].toInt()}});
  return !common::CalculatePropsNum(costs, player.record(), souls).has("lack");
}

}  // namespace

const Value& TypeOf(const World& world, const Value& hero) {
  return world.tables.Get("roleCon")["role" + hero["id"].toText()];
}

bool Fits(const World& world, const Value& hero, const std::string& clothing) {
  return std::ranges::any_of(TypeOf(world, hero)["dress"].items(),
                             [&](const Value& id) { return id.toText() == clothing; });
}

const Value& NextLesson(const World& world, const Value& hero, const std::string& skill) {
  const std::string level = fmt::format("n{}", hero[skill].toInt());
  return TypeOf(world, hero)["skillLevelUpCon"][skill][level]["need"];
}

const Value& LevelOf(const World& world, const std::string& clothing, int level) {
  return world.tables.Get("propsExCon")[fmt::format("{}_{}", clothing, level)];
}

const Value& NextForge(const World& world, const Value& clothing) {
  const std::string id = clothing["id"].toText();
  const int level = clothing["level"].toInt();
  const Value& forge = LevelOf(world, id, level);
  const bool ends = level + 1 >= world.tables.Get("propsConFas")[id]["maxLevel"].toInt();
  return ends || forge["addExp"].toInt() <= 0 ? Value::None() : forge;
}

bool CanLearn(const World& world, const Player& player, const Value& hero) {
  const auto goesOn = [&](const char* skill) {
    const Value& need = NextLesson(world, hero, skill);
    return need.size() > 0 && CanPay(player, need, hero["dress"]["dress0"]);
  };
  return IsAwake(hero) && (goesOn("wsL") || goesOn("ssL"));
}

bool CanForge(const World& world, const Player& player, const Value& hero) {
  const auto goesOn = [&](const Value& clothing) {
    const Value& forge = NextForge(world, clothing);
    return !forge.isNone() && CanPay(player, forge["cost"], clothing);
  };
  const Value hung = player.Get("2.fas");
  return IsAwake(hero) && (std::ranges::any_of(hero["dress"].items(), goesOn) ||
                           std::ranges::any_of(hung.items(), [&](const Value& clothing) {
                             return Fits(world, hero, clothing["id"].toText()) && goesOn(clothing);
                           }));
}

bool CanBeFed(const World& world, const Player&, const Value& hero) {
  return !IsAwake(hero) && hero["grow"].toInt() < TypeOf(world, hero)["growMax"].toInt();
}

}  // namespace localserver
