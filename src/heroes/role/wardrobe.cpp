/*
 * Works out from the game's tables how far clothing and heroes have come, what a level brought and
 * what a step costs. Levels of clothing count from 0 here, and LevelGains carries the shown
 * number, one higher. Needs turns cost rows into what the control box displays and judges whether
 * each is covered; the caller hands in the souls, since they belong to a piece of clothing.
 */
#include "heroes/role/wardrobe.h"

#include <algorithm>

#include "core/game_manager.h"
#include "core/player/player.h"
#include "core/server/configuration.h"
#include "heroes/shared/parts.h"

namespace heroes {

using protocol::Goods;

namespace {

constexpr auto kShown = {Goods::Gold, Goods::Diamonds, Goods::Souls};  // beside items

// Where an item is found stands in brackets in its text.
std::string SourceOf(const std::string& info) {
  const std::string open = "（", close = "）";
  const std::size_t from = info.find(open);
  if (from == info.npos) return "";
  const std::size_t to = info.find(close, from);
  // The bracket takes several bytes, hence open.size(). If the closing one is missing, the rest of
  // the text is taken.
  return "\n" + info.substr(from + open.size(), to == info.npos ? to : to - from - open.size());
}

}  // namespace

bool Wardrobe::IsFull(const Clothing& clothing) const {
  // maxLevel counts from 1 and level from 0: with a maximum of 10, level 9 is full.
  return game_.tables.dress(clothing.id)["maxLevel"].toInt() <= clothing.level + 1;
}

Experience Wardrobe::ExperienceOf(const Clothing& clothing) const {
  const auto needs = [&](int level) {
    return game_.tables.DressAt(clothing.id, level)["maxExp"].toInt();
  };
  if (!IsFull(clothing)) return {clothing.exp, needs(clothing.level)};
  // A full piece shows the need of the level before it on both sides, such as 300/300; max keeps a
  // piece with a single level at row 0.
  const int last = needs(std::max(clothing.level - 1, 0));
  return {last, last};
}

Experience Wardrobe::ExperienceOf(const core::Hero& hero) const {
  const Value& levels = game_.tables.pubinfo()["levelExp"];
  // The table holds totals. If level 3 starts at 500 and level 4 at 800, a hero with 650 has 150
  // of 300. After the last level both numbers are the same.
  const int from = levels[hero.level].toInt(), has = std::max(hero.exp - from, 0);
  const Value& next = levels[hero.level + 1];
  return {has, next.isNothing() ? has : next.toInt() - from};
}

LevelGains Wardrobe::GainsOf(const Clothing& clothing, int formerLevel) const {
  // Must keep the order of kProperties, as one index reads both.
  constexpr std::array<const char*, 4> kFixed = {"fixLife", "fixAtk", "fixDef", "fixCrit"};
  const auto at = [&](int level) -> const Value& {
    return game_.tables.DressAt(clothing.id, level);
  };
  LevelGains gains{.level = clothing.level + 1};
  for (std::size_t i = 0; i < kProperties.size(); ++i) {
    const char* key = kProperties[i];
    // The clothing's rows hold totals, so two are subtracted; the hero's are added level by level.
    // From 2 to 4 that is row 4 minus row 2, but row 3 plus row 4.
    gains.clothing[i] = at(clothing.level)[key].toInt() - at(formerLevel)[key].toInt();
    for (int level = formerLevel + 1; level <= clothing.level; ++level) {
      gains.hero[i] += at(level)[kFixed[i]].toInt();
    }
  }
  return gains;
}

// A second line, as items have it.
std::string Wardrobe::PlaceOf(std::string_view goods) const {
  const std::string place = game_.configuration.lanCon()["role"]["places"][goods].textOr("");
  return place.empty() ? "" : "\n" + place;
}

std::vector<NeedProp> Wardrobe::Needs(const Value& costs, int souls) const {
  std::vector<NeedProp> needs;
  for (const Value& row : costs.items()) {
    if (row.size() == 0) continue;  // a gap in the table
    const core::Amount cost = core::Amount::Of(row);
    const std::string times = "X" + std::to_string(cost.count);
    NeedProp need{.num = int(cost.count), .propEnough = !game_.player.Lacks(cost)};
    // Replaces the answer from the player's goods with the souls handed in.
    if (cost.kind == Goods::Souls) need.propEnough = souls >= cost.count;
    if (cost.kind == Goods::Item) {
      const Value& item = game_.tables.item(cost.item);
      need.url = PropPicUrl(item["picID"].toInt());
      need.info = item["name"].textOr("") + times + SourceOf(item["info"].textOr(""));
    } else if (std::ranges::find(kShown, cost.kind) != kShown.end()) {
      const protocol::GoodsRow& goods = *protocol::GoodsOf(cost.kind);
      need.className = goods.picture;
      need.info = std::string(goods.name) + times + PlaceOf(goods.key);
    } else {
      // Any other kind is left out altogether, so the box neither shows it nor holds the button
      // back for it.
      continue;
    }
    needs.push_back(std::move(need));
  }
  return needs;
}

}  // namespace heroes
