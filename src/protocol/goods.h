// goods.h
// What players pay and are given. Tables write a row of costs or rewards as {type, num, id}.
#pragma once

#include <iterator>
#include <string_view>

namespace protocol {

enum class Goods { Gold = 0, Diamonds = 1, Experience = 2, Item = 3, Souls = 4, Stamina = 5 };

struct GoodsRow {
  Goods kind;
  std::string_view key;      // in the account's part of a record and in replies; "": not there
  std::string_view picture;  // in the atlases; an item has its own
};
inline constexpr GoodsRow kGoods[] = {
    {Goods::Gold, "gameMoney", "jinbi"}, {Goods::Diamonds, "userMoney", "zunshi"},
    {Goods::Experience, "", "EXP"},      {Goods::Item, "", ""},
    {Goods::Souls, "", "icon_ZH"},       {Goods::Stamina, "tl", "xin2"},
};

// By the number in a table, and by the key; null for what is none of these.
constexpr const GoodsRow* GoodsOf(int type) {
  return type >= 0 && type < int(std::size(kGoods)) ? &kGoods[type] : nullptr;
}
constexpr const GoodsRow* GoodsOf(std::string_view key) {
  for (const GoodsRow& row : kGoods) {
    if (!key.empty() && row.key == key) return &row;
  }
  return nullptr;
}

}  // namespace protocol
