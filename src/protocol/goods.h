// goods.h
// What players pay and are given. Tables write a row of costs or rewards as {type, num, id}.
#pragma once

#include <iterator>
#include <string_view>

namespace protocol {

enum class Goods { Gold = 0, Diamonds = 1, Experience = 2, Item = 3, Souls = 4, Stamina = 5 };

struct GoodsRow {
  Goods kind;
  bool isOwned;              // the account's part of a record counts it under `key`
  std::string_view key;      // in records and replies
  std::string_view picture;  // in the atlases; an item has its own
  std::string_view name;
  std::string_view lacking;  // {}: how much of it
};
inline constexpr GoodsRow kGoods[] = {
    {Goods::Gold, true, "gameMoney", "jinbi", "金币", "您缺少金币{}个"},
    {Goods::Diamonds, true, "userMoney", "zunshi", "钻石", "您缺少钻石{}个"},
    {Goods::Experience, false, "exp", "EXP", "经验", ""},
    {Goods::Item, false, "props", "", "道具", "你当前的道具数量缺少{}个"},
    {Goods::Souls, false, "soul", "icon_ZH", "战魂", "您缺少战魂{}个"},
    {Goods::Stamina, true, "tl", "xin2", "体力", "您缺少{}体力"},
};

// Null for what is none of these: a number in a table may be anything.
constexpr const GoodsRow* GoodsOf(Goods kind) {
  const int type = int(kind);
  return type >= 0 && type < int(std::size(kGoods)) ? &kGoods[type] : nullptr;
}
constexpr const GoodsRow* GoodsOf(std::string_view key) {
  for (const GoodsRow& row : kGoods) {
    if (row.key == key) return &row;
  }
  return nullptr;
}

// What an item is bought with, by "buyMoney" in its row.
constexpr Goods MoneyOf(int buyMoney) { return buyMoney == 0 ? Goods::Gold : Goods::Diamonds; }

}  // namespace protocol
