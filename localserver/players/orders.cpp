/*
 * Sells diamonds in two steps: Enter checks a form and stores an order, then Pay finds it by its
 * id, credits the player, has his record written and only then marks the order as paid. Pay also
 * notes the buyer, for whom TellOfPurchase repeats the new values until he signs in again. The
 * other functions build what the client shows: the panel with its prices, and a message with a
 * button that opens it. Price and diamonds are read from "propsCon" when they are needed; the
 * order holds neither.
 */
#include "localserver/players/orders.h"

#include <algorithm>

#include "base/codec/json.h"
#include "localserver/calls/call.h"
#include "localserver/players/membership.h"
#include "platform/storage/password.h"

namespace localserver {

using base::Value;

namespace {

// Of the panel: what the player has, and with an item's id behind them its name and price.
constexpr char kOwn[] = "own_diamonds", kName[] = "name_", kPrice[] = "price_";

// Accepts a number only if it turns back into the same text: "12" gives 12, but "012" and "abc"
// give 0, which Enter refuses.
int NumberOf(const std::string& text) {
  const Value number = Value(text).toInt();
  return number.toText() == text ? number.toInt() : 0;
}

}  // namespace

int DiamondsOf(const Value& item) {
  // An item with a price but a negative "userMoney" gives 0 too, so that no purchase can take
  // diamonds away.
  return item["price"].toNumber() > 0 ? std::max(item["userMoney"].toInt(), 0) : 0;
}

const Order& OrderBook::Enter(World& world, Form& wish) {
  constexpr int kMostAtOnce = 99;
  constexpr std::size_t kMostOrders = 1000;
  Order order{.id = platform::storage::RandomToken(),
              .uid = wish["uid"],
              .item = wish["propsid"],
              .number = NumberOf(wish["num"])};
  if (!DiamondsOf(world.tables.Get("propsCon")[order.item])) throw Refusal("这里不卖这个。");
  if (order.number < 1 || order.number > kMostAtOnce) throw Refusal("一次只能买1到99份。");
  if (!world.Find(order.uid)) throw Refusal("没有这位玩家。");
  // The oldest goes whether it is paid or not; who pays it later is told that it is gone. A
  // refused wish never gets here, so it pushes nothing out.
  if (orders_.size() >= kMostOrders) orders_.pop_front();
  orders_.push_back(std::move(order));
  // Adding and removing at the ends of a deque leaves references to the others valid, so this one
  // holds until its own order goes.
  return orders_.back();
}

const Order& OrderBook::Pay(World& world, const std::string& id) {
  const auto order = std::ranges::find(orders_, id, &Order::id);
  if (order == orders_.end()) throw Refusal("这张订单已经不在了，请回到游戏里重新购买。");
  if (order->paid) throw Refusal("这张订单已经付过了，钻石只给一次。");
  Player* player = world.Change(order->uid);
  if (!player) throw Refusal("没有这位玩家。");
  const Value& item = world.tables.Get("propsCon")[order->item];
  // Three of an item that brings 60 diamonds for 6 add 180 here and 18 to "paid".
  player->Add("0.userMoney", order->number * DiamondsOf(item));
  player->Add("0.paid", order->number * item["price"].toNumber());
  // Works out the level from "0.paid", so it must come after the sum is raised.
  FollowPayments(world, *player);
  try {
    // When writing fails, the changes are undone and the order stays unpaid, so it can be paid
    // again. Marking it earlier would cost the player his diamonds.
    world.Keep();
  } catch (...) {
    world.Undo();
    throw;
  }
  order->paid = true;
  buyers_.insert(order->uid);
  return *order;
}

void OrderBook::TellOfPurchase(Call& call) const {
  if (!buyers_.contains(call.player.uid())) return;
  for (const char* part : {"0.userMoney", "0.vipLevel", "0.maxTl"}) call.player.Repeat(part);
  const Value refresh = Value::List(
      {Value::Record({{"key", kOwn}, {"text", call.player.Get("0.userMoney").toText()}})});
  Value changes = Value::List();
  for (const char* panel : {"vip", "activity"}) {  // the badge and the plus open it by these names
    changes.Push(
        Value::Record({{"type", "refreshUI"}, {"moduleName", panel}, {"refresh", refresh}}));
  }
  call.Act("refreshUI|" + base::WriteJson(changes).value());
}

void DiamondPanel(Call& call) {
  const auto file = call.world.content.Read("res/cfg/diamonds.cfg");
  const Value panel = file ? base::ParseJson(file->view()) : Value();
  if (!panel.isRecord()) throw Refusal("这里正在打扫，请稍后再来。");
  const Value& items = call.world.tables.Get("propsCon");
  // Copies of a Value share one record, so a text set on `part` changes the panel that is written
  // out below.
  for (Value part : panel["childConfig"].items()) {
    const std::string key = part["key"].textOr("");
    if (key == kOwn) part.Set("text", call.player.Get("0.userMoney").toText());
    // 5 and 6 are the lengths of "name_" and "price_": "price_prop7" leaves "prop7".
    if (key.starts_with(kName)) part.Set("text", items[key.substr(5)]["name"]);
    if (key.starts_with(kPrice)) part.Set("text", "¥" + items[key.substr(6)]["price"].toText());
  }
  // The panel is const, but a copy of it may be written to and changes the same record.
  Value(panel).Set("moduleName", call.payload["moduleName"].textOr("vip"));
  call.Act("crateUI|" + base::WriteJson(panel).value());
}

std::string OfferDiamonds(const std::string& text) {
  const Value panel = Value::Record(
      {{"cbType", static_cast<int>(protocol::Request::ACTIVITY_PANEL)},
       {"param", Value::Record({{"atype", "vip"}, {"moduleName", "vip"}, {"tagAct", 1}})}});
  const Value open = Value::Record({{"type", "callFun"},
                                    {"handlerClass", "GameManager"},
                                    {"handlerGetFun", "getInstance"},
                                    {"fun", "ShowCallCbUI"},
                                    {"param", Value::List({"activity", panel})}});
  const Value buttons = Value::List(
      {Value::Record({{"name", "获取钻石"}, {"act", open}}), Value::Record({{"name", "取消"}})});
  return "msgex|" + base::WriteJson(Value::Record({{"info", text}, {"btns", buttons}})).value();
}

}  // namespace localserver
