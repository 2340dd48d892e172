// wardrobe.h
// What a hero can wear, read from the player's record and the tables: nothing here is drawn.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "base/value/value.h"

namespace heroes {

using base::Value;

struct Clothing {
  std::string pid;    // in the table "propsConFas"; empty: the place has none
  std::string key;    // where the player keeps it; empty: it is not his
  bool worn = false;  // by this hero; else it hangs in the wardrobe
  Value own = {};     // {id, level, exp, soul, existFixProperty}

  bool owned() const { return !key.empty(); }
  int level() const { return own["level"].toInt(); }  // from 0
};

// One thing that a forge or a skill costs.
struct NeedProp {
  std::string className, url;  // its picture: one of the atlases, or a file
  int num = 0;
  bool propEnough = false;
  std::string info;  // what it is, and where it is found
};

// By these everything of a hero is counted, in this order.
inline constexpr std::array<const char*, 4> kProperties = {"life", "atk", "def", "crit"};

// What a clothing has reached, and what that adds to the clothing and to the hero himself.
struct LevelGains {
  int level = 0;  // as it is shown
  std::array<int, 4> clothing{}, hero{};
};

struct Experience {
  int has = 0, needs = 0;  // of this level; at the last one both are the same
};

// The tables and the parts of the record that these screens read.
struct HeroData {
  Value roleCon, propsConFas, propsExCon, pubinfo, propsCon;
  Value account, roles, items;  // "0", "1" and "2" of the player's record

  Value Hero(const std::string& roleId) const { return roles["roles"][roleId]; }
  const Value& TypeOf(const Value& hero) const { return roleCon["role" + hero["id"].toText()]; }
  const Value& LevelOf(const Clothing& clothing, int level) const;
  bool IsFull(const Clothing& clothing) const;
  Experience ExperienceOf(const Clothing& clothing) const;
  Experience ExperienceOf(const std::string& roleId) const;
  LevelGains GainsOf(const Clothing& clothing, int formerLevel) const;

  std::vector<Clothing> ClothesOf(const std::string& roleId) const;
  std::vector<NeedProp> Needs(const Value& costs, int souls) const;
};

}  // namespace heroes
