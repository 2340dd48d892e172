#include "localserver/players/goods.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/value/value_path.h"
#include "common/rules/hero_formulas.h"
#include "localserver/calls/call.h"

namespace localserver {
namespace {

using base::Value;

constexpr int kNoLimit = 1000;  // of a hero's level, where the table has none

Goods TypeOf(const Value& entry) { return static_cast<Goods>(entry["type"].toInt()); }

// Where the player's record counts it; "" for what is no currency.
std::string CurrencyOf(Goods type) {
  const protocol::GoodsRow* goods = protocol::GoodsOf(type);
  return goods && goods->isOwned ? std::string(goods->key) : "";
}

// The place in the bag that holds this item, or one that is free.
std::string BagPlace(const Player& player, const std::string& id) {
  const Value bag = player.Get("2.props");
  for (const auto& [key, item] : bag.entries()) {
    if (item["id"].toText() == id) return "2.props." + std::string(key);
  }
  int number = 1;
  while (bag.has(fmt::format("p{}", number))) ++number;
  return fmt::format("2.props.p{}", number);
}

void TakeItems(Player& player, const std::string& id, int count) {
  while (count > 0) {
    const std::string place = BagPlace(player, id);
    if (!player.Get(place).isRecord()) return;
    const int here = std::max(player.Get(place + ".num").toInt(), 0);
    if (here > count) return player.Add(place + ".num", -count);
    player.Delete(place);
    count -= here;
  }
}

void GiveItems(const World& world, Player& player, const std::string& id, int count) {
  const Value& item = world.tables.Get("propsCon")[id];
  if (!item.isRecord()) return;
  const std::string place = BagPlace(player, id);
  if (player.Get(place).isRecord()) return player.Add(place + ".num", count);
  const int canSale = item["price"].toInt() > 0 ? 1 : 0;
  player.Set(place, Value::Record({{"id", id}, {"num", count}, {"canSale", canSale}}));
}

// A level is reached with the experience that "pubinfo" has in its place.
void GiveExperience(const World& world, Player& player, const std::string& hero, int amount) {
  const std::string path = "1.roles." + hero;
  player.Add(path + ".exp", amount);
  const int owned = player.Get(path + ".exp").toInt();
  const auto needed = world.tables.Get("pubinfo")["levelExp"].items();
  const auto reached = std::count_if(needed.begin(), needed.end(),
                                     [&](const Value& number) { return number.toInt() <= owned; });
  const int most = world.tables.Get("roleCon")[hero]["maxLevel"].intOr(kNoLimit);
  const int level = std::min(static_cast<int>(reached) - 1, most);
  if (level > player.Get(path + ".level").toInt()) player.Set(path + ".level", level);
}

void Note(const Value& result, const std::string& path, int amount) {
  base::path::Merge(result, base::path::Get(result, path).numberOr(0) + amount, path);
}

}  // namespace

Value Amount(Goods type, int number, const std::string& id) {
  return Value::Record({{"type", static_cast<int>(type)}, {"num", number}, {"id", id}});
}

void CheckCosts(const Player& player, const Value& costs, const Value& extra) {
  const Value lacking = common::CalculatePropsNum(costs, player.record(), extra);
  if (!lacking.has("lack")) return;
  const std::string text = lacking.items()[0].toText() + "。";
  if (lacking["userMoneyMes"].same(lacking.items()[0])) throw LackOfDiamonds(text);
  throw Refusal(text);
}

void Pay(Player& player, const Value& costs) {
  for (const Value& cost : costs.items()) {
    const int amount = cost["num"].toInt();
    if (TypeOf(cost) == Goods::Item) TakeItems(player, cost["id"].toText(), amount);
    const std::string currency = CurrencyOf(TypeOf(cost));
    if (currency.empty() || amount <= 0) continue;
    const std::string path = "0." + currency;
    player.Add(path, -std::min<double>(amount, player.Get(path).numberOr(0)));
  }
}

void Buy(Player& player, const Value& costs) {
  CheckCosts(player, costs);
  Pay(player, costs);
}

void Give(const World& world, Player& player, const std::string& hero, const Value& entry,
          Value result) {
  const Goods type = TypeOf(entry);
  const int amount = entry["num"].toInt();
  if (amount <= 0) return;
  if (const std::string currency = CurrencyOf(type); !currency.empty()) {
    player.Add("0." + currency, amount);
    Note(result, currency, amount);
  } else if (type == Goods::Experience) {
    GiveExperience(world, player, hero, amount);
    Note(result, "gens." + hero + ".exp", amount);
  } else if (type == Goods::Souls) {
    player.Add("1.roles." + hero + ".dress.dress0.soul", amount);
    Note(result, "gens." + hero + ".soul", amount);
  } else if (type == Goods::Item) {
    const std::string id = entry["id"].toText();
    GiveItems(world, player, id, amount);
    Note(result, "props." + id + ".num", amount);
  }
}

}  // namespace localserver
