// The calls of bag and shop: what a player uses, throws away, sells and buys.
#include <fmt/format.h>

#include <algorithm>

#include "common/rules/hero_formulas.h"
#include "common/rules/prices.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

using base::Value;

// Handles the bag under "2.props" and a shop whose offer changes by the day. Throwing away,
// selling and using all begin with Own, which finds the item, checks the wanted number and keeps
// the table row; its Take then removes the items. Buying works out the day's offer anew, pays and
// gives. Refusals come before the record is touched, save for what the helpers that pay and give
// may refuse themselves. This limit holds for one purchase; from the bag a player may take as many
// as he has.
constexpr int kMostAtOnce = 99;

int CountOf(const Call& call, int most) {
  const Value& num = call.payload["num"];
  const int count = num.intOr(1);
  if (count < 1 || count > most || count != num.numberOr(1)) throw Refusal("数量不对。");
  return count;
}

// Some of one item in the player's bag, named by its key there.
struct Own {
  // Once built, the item exists and 1 <= count <= has, on which Take relies. "has" must be read
  // before CountOf, as it is the upper limit there.
  explicit Own(Call& call) {
    const std::string key = call.payload["id"].textOr("");
    const bool plain = !key.empty() && key.find_first_of(".|") == key.npos;
    place = "2.props." + key;
    const Value item = plain ? call.player.Get(place) : Value();
    has = item["num"].toInt();
    if (!item.isRecord() || has <= 0) throw Refusal("背包里没有这个。");
    count = CountOf(call, has);
    type = call.world.tables.Get("propsCon")[item["id"].toText()];
  }
  void Take(Player& player) const {
    // When all are taken the entry goes, so no item with the number 0 stays in the bag.
    count < has ? player.Add(place + ".num", -count) : player.Delete(place);
  }
  std::string place;
  int has = 0, count = 0;
  Value type;  // its row in the table
};

}  // namespace

void OpenBagCell(Call& call) {
  const int tab = call.payload["optype"].toInt();
  const Value& rules = call.world.tables.Get("pubinfo");
  // A copy, so that raising the number below does not reach into the record; the whole list is set
  // at the end.
  Value opened = call.player.Get("2.chushiPropNum").Clone();
  if (!opened.isList()) opened = Value::List({0, 0, 0, 0, 0});
  if (tab < 0 || tab > 1) throw Refusal("没有这一格。");
  // The price depends on how many cells of this tab are open already: with 2 open, the third is
  // priced and 3 is stored.
  const common::ItemPrice price = common::BagCellPrice(rules["openPropNeed"], opened[tab].toInt());
  if (price.num <= 0) throw Refusal("没有更多格子了。");
  // Counted here, ahead of Pay, so that the refusal can name the item and the number needed.
  if (common::GetPropsNum(price.id, call.player.Get("2.props")) < price.num) {
    const Value& item = call.world.tables.Get("propsCon")[price.id];
    throw Refusal(fmt::format("打开这一格要{}个{}。", price.num, item["name"].textOr("")));
  }
  Pay(call.player, Value::List({Amount(Goods::Item, price.num, price.id)}));
  opened.Set(tab, opened[tab].toInt() + 1);
  call.player.Set("2.chushiPropNum", opened);
}

void ThrowItem(Call& call) { Own(call).Take(call.player); }

void SellItem(Call& call) {
  const Own item(call);
  const int price = item.type["price"].toInt();
  if (price <= 0) throw Refusal("这个没人收。");
  item.Take(call.player);
  // Multiplied as double, since price times count may be too large for an int.
  call.player.Add("0.gameMoney", double(price) * item.count);
}

// What an item does stands in its row: {"use": {"tl": 30}}. Stamina may pass its limit, so that
// nothing is lost.
void UseItem(Call& call) {
  const Own item(call);
  std::string told;
  for (const protocol::GoodsRow& goods : protocol::kGoods) {
    // The effect grows with the number used: two items of 30 "tl" each add 60.
    const double amount = item.type["use"][goods.key].numberOr(0) * item.count;
    if (!goods.isOwned || amount <= 0) continue;
    call.player.Add("0." + std::string(goods.key), amount);
    told += fmt::format("{}{}加{}", told.empty() ? "" : "，", goods.name, amount);
  }
  // An empty text also means that nothing was added, so the refusal leaves the item and the goods
  // as they were.
  if (told.empty()) throw Refusal("这个现在用不上。");
  item.Take(call.player);
  call.Tell(told + "。");
}

// Every day other materials, beside all that can be used.
Value GoodsOnSale(const World& world) {
  constexpr std::int64_t kDay = 24 * 3600 * 1000;
  constexpr std::size_t kMaterials = 4;
  Value goods = Value::List();
  std::vector<Value> materials;
  for (const auto& [key, item] : world.tables.Get("propsCon").entries()) {
    // Rows without a price are not for sale, and those for which DiamondsOf finds something are
    // kept out of this shop.
    if (!key.starts_with("prop") || item["buyPrice"].toInt() <= 0 || DiamondsOf(item)) continue;
    const Value number = Value(key.substr(4)).toInt();
    if (item["type"].toInt() == 1) {
      goods.Push(number);
    } else if (item["onSale"].boolOr(true)) {
      materials.push_back(number);
    }
  }
  // The start moves on by one each day. With 10 materials and day 20008 it is 8, so 8, 9, 0 and 1
  // are offered, and the day after 9, 0, 1 and 2. An empty list must not reach the modulo.
  const std::size_t first =
      materials.empty() ? 0 : std::size_t(world.now() / kDay) % materials.size();
  for (std::size_t i = 0; i < std::min(kMaterials, materials.size()); ++i) {
    goods.Push(materials[(first + i) % materials.size()]);
  }
  return goods;
}

void GoodsList(Call& call) { call.Set("returndata", GoodsOnSale(call.world)); }
void NoGoods(Call& call) { call.Set("returndata", Value::List()); }

void BuyItem(Call& call) {
  const std::string id = call.payload["id"].textOr("");
  const Value goods = GoodsOnSale(call.world);
  // The offer holds bare numbers while the client sends "prop" and the number. Checking against
  // today's list also ensures a price above zero.
  const bool onSale = std::ranges::any_of(
      goods.items(), [&](const Value& number) { return "prop" + number.toText() == id; });
  if (!onSale) throw Refusal("今天不卖这个。");
  const int count = CountOf(call, kMostAtOnce);
  const Value& item = call.world.tables.Get("propsCon")[id];
  const Goods money = protocol::MoneyOf(item["buyMoney"].toInt());
  Buy(call.player, Value::List({Amount(money, count * item["buyPrice"].toInt())}));
  Give(call.world, call.player, "", Amount(Goods::Item, count, id), Value::Record());
  const std::string all = count > 1 ? fmt::format("{}个都", count) : "已经";
  call.Tell(fmt::format("{}买好了，{}在背包里。", item["name"].textOr(""), all));
}

}  // namespace localserver
