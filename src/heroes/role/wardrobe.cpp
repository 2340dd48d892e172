#include "heroes/role/wardrobe.h"

#include <algorithm>

#include "common/rules/hero_formulas.h"
#include "heroes/shared/parts.h"

namespace heroes {

namespace {

// The first one with this id in a part of the record.
std::string KeyOf(const Value& clothes, const std::string& pid) {
  for (const auto& [key, own] : clothes.entries()) {
    if (own["id"].toText() == pid) return std::string(key);
  }
  return "";
}

// Where an item is found stands in brackets in its text.
std::string SourceOf(const std::string& info) {
  const std::string open = "（", close = "）";
  const std::size_t from = info.find(open);
  if (from == info.npos) return "";
  const std::size_t to = info.find(close, from);
  return "\n" + info.substr(from + open.size(), to == info.npos ? to : to - from - open.size());
}

}  // namespace

const Value& HeroData::LevelOf(const Clothing& clothing, int level) const {
  return propsExCon[clothing.pid + "_" + std::to_string(level)];
}

bool HeroData::IsFull(const Clothing& clothing) const {
  return propsConFas[clothing.pid]["maxLevel"].toInt() <= clothing.level() + 1;
}

Experience HeroData::ExperienceOf(const Clothing& clothing) const {
  if (!IsFull(clothing)) {
    return {clothing.own["exp"].toInt(), LevelOf(clothing, clothing.level())["maxExp"].toInt()};
  }
  const int last = LevelOf(clothing, std::max(clothing.level() - 1, 0))["maxExp"].toInt();
  return {last, last};
}

Experience HeroData::ExperienceOf(const std::string& roleId) const {
  const Value hero = Hero(roleId);
  const Value& levels = pubinfo["levelExp"];
  const int level = hero["level"].toInt(), from = levels[level].toInt();
  const int has = std::max(hero["exp"].toInt() - from, 0);
  return {has, levels[level + 1].isNothing() ? has : levels[level + 1].toInt() - from};
}

LevelGains HeroData::GainsOf(const Clothing& clothing, int formerLevel) const {
  constexpr std::array<const char*, 4> kFixed = {"fixLife", "fixAtk", "fixDef", "fixCrit"};
  LevelGains gains{.level = clothing.level() + 1};
  for (std::size_t i = 0; i < kProperties.size(); ++i) {
    const char* key = kProperties[i];
    gains.clothing[i] = LevelOf(clothing, clothing.level())[key].toInt() -
                        LevelOf(clothing, formerLevel)[key].toInt();
    for (int level = formerLevel + 1; level <= clothing.level(); ++level) {
      gains.hero[i] += LevelOf(clothing, level)[kFixed[i]].toInt();
    }
  }
  return gains;
}

std::vector<Clothing> HeroData::ClothesOf(const std::string& roleId) const {
  const Value hero = Hero(roleId);
  std::vector<Clothing> clothes;
  for (const Value& entry : TypeOf(hero)["dress"].items()) {
    Clothing clothing{.pid = entry.textOr("")};
    if (!propsConFas[clothing.pid].isRecord()) clothing.pid.clear();
    if (!clothing.pid.empty()) {
      clothing.key = KeyOf(hero["dress"], clothing.pid);
      clothing.worn = clothing.owned();
      if (!clothing.worn) clothing.key = KeyOf(items["fas"], clothing.pid);
      clothing.own = (clothing.worn ? hero["dress"] : items["fas"])[clothing.key];
    }
    clothes.push_back(std::move(clothing));
  }
  return clothes;
}

std::vector<NeedProp> HeroData::Needs(const Value& costs, int souls) const {
  enum { Gold = 0, Diamonds = 1, Item = 3, Souls = 4 };
  std::vector<NeedProp> needs;
  for (const Value& cost : costs.items()) {
    const int num = cost["num"].toInt();
    const std::string times = "X" + std::to_string(num);
    const auto add = [&](const char* picture, const char* name, int has) {
      needs.push_back(
          {.className = picture, .num = num, .propEnough = has >= num, .info = name + times});
    };
    switch (cost["type"].toInt()) {
      case Gold:
        add("jinbi", "金币", account["gameMoney"].toInt());
        break;
      case Diamonds:
        add("zunshi", "钻石", account["userMoney"].toInt());
        break;
      case Souls:
        add("icon_ZH", "战魂", souls);
        break;
      case Item: {
        const std::string id = cost["id"].textOr("");
        const Value& item = propsCon[id];
        needs.push_back(
            {.url = PropPicUrl(item["picID"].toInt()),
             .num = num,
             .propEnough = common::GetPropsNum(id, items["props"]) >= num,
             .info = item["name"].textOr("") + times + SourceOf(item["info"].textOr(""))});
        break;
      }
    }
  }
  return needs;
}

}  // namespace heroes
