#include "localserver/players/growth.h"

#include <fmt/format.h>

#include <algorithm>

namespace localserver {
namespace {

using base::Value;

bool IsAwake(const Value& hero) { return hero["state"].toInt() == 1; }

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

bool CanLearn(const World& world, const Player&, const Value& hero) {
  const auto goesOn = [&](const char* skill) { return NextLesson(world, hero, skill).size() > 0; };
  return IsAwake(hero) && (goesOn("wsL") || goesOn("ssL"));
}

bool CanForge(const World& world, const Player& player, const Value& hero) {
  const auto goesOn = [&](const Value& clothing) { return !NextForge(world, clothing).isNone(); };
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
