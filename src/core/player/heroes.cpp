#include "core/player/heroes.h"

#include <algorithm>

#include "common/rules/hero_formulas.h"
#include "protocol/record.h"

namespace core {

using base::Value;

namespace {

constexpr std::string_view kRole = "role";  // all keys of heroes have it in them

Clothing ReadClothing(std::string key, const Value& data, bool worn) {
  return {.id = data["id"].textOr(""),
          .key = std::move(key),
          .worn = worn,
          .level = data["level"].toInt(),
          .exp = data["exp"].toInt(),
          .souls = data["soul"].toInt(),
          .fixed = data["existFixProperty"].toInt() == 1};
}

Hero ReadHero(std::string_view key, const Value& data) {
  if (!data.isRecord()) return {};
  const int id = data["id"].toInt();
  return {.key = std::string(key),
          .type = std::string(kRole) + std::to_string(id),
          .id = id,
          .state = data["state"].toInt(),
          .level = data["level"].toInt(),
          .exp = data["exp"].toInt(),
          .grown = data["grow"].toNumber(),
          .skills = {.burns = data["wuShuang"].toInt() != 0,
                     .jumps = data["jumpSkill"].toInt() != 0,
                     .special = data["wsL"].toInt(),
                     .charged = data["ssL"].toInt()},
          .worn = ReadClothing("dress0", data["dress"]["dress0"], true)};
}

// The first piece with this id.
Clothing FindClothing(const Value& clothes, std::string_view id, bool worn) {
  for (const auto& [key, data] : clothes.entries()) {
    if (data["id"].toText() == id) return ReadClothing(std::string(key), data, worn);
  }
  return {.id = std::string(id)};
}

constexpr std::pair<std::string_view, Worth::Part Worth::*> kParts[] = {
    {"life", &Worth::life}, {"atk", &Worth::atk}, {"def", &Worth::def}, {"crit", &Worth::crit}};

}  // namespace

Worth::Part Worth::operator[](std::string_view name) const {
  for (const auto& [key, part] : kParts) {
    if (key == name) return this->*part;
  }
  return {};
}

bool Worth::has(std::string_view name) {
  return std::ranges::any_of(kParts, [&](const auto& part) { return part.first == name; });
}

const Value& Heroes::heroes() const { return record_[protocol::record::kHeroes]["roles"]; }

Hero Heroes::Find(std::string_view key) const { return ReadHero(key, heroes()[key]); }

Hero Heroes::OfType(std::string_view type) const {
  const Value& entry = tables_.hero(type);
  if (!entry.isRecord()) return {};
  for (const auto& [key, data] : heroes().entries()) {
    if (data.isRecord() && data["id"].toText() == entry["id"].toText()) {
      Hero hero = ReadHero(key, data);
      hero.type = type;
      return hero;
    }
  }
  return {};
}

std::vector<Hero> Heroes::all() const {
  std::vector<Hero> all;
  for (const auto& [key, data] : heroes().entries()) {
    if (key.find(kRole) != key.npos && data.isRecord()) all.push_back(ReadHero(key, data));
  }
  return all;
}

std::vector<Clothing> Heroes::ClothesOf(const Hero& hero) const {
  const Value& wardrobe = record_[protocol::record::kItems]["fas"];
  std::vector<Clothing> clothes;
  for (const Value& entry : tables_.hero(hero.type)["dress"].items()) {
    const std::string id = entry.textOr("");
    Clothing clothing;
    if (tables_.dress(id).isRecord()) {
      clothing = FindClothing(DataOf(hero)["dress"], id, true);
      if (!clothing.owned()) clothing = FindClothing(wardrobe, id, false);
    }
    clothes.push_back(std::move(clothing));
  }
  return clothes;
}

Worth Heroes::WorthOf(const Hero& hero) const {
  const Value worth =
      common::CalculateRoleProperty(DataOf(hero), tables_["roleCon"], tables_["propsExCon"]);
  const auto part = [&](const std::string& key) {
    return Worth::Part{worth[key + "Base"].toNumber(), worth[key + "Add"].toNumber()};
  };
  return {part("life"), part("atk"), part("def"), part("crit")};
}

}  // namespace core
