// The calls that wake a hero: some steps on his way, and the one that opens his lantern.
#include <algorithm>

#include "localserver/calls/call.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

using base::Value;

// One who still sleeps. Who is not in the player's record yet is named by his number in the table.
struct Sleeper {
  explicit Sleeper(Call& call) {
    const std::string key = call.payload["roleid"].textOr("");
    for (const auto& [name, entry] : call.world.tables.Get("roleCon").entries()) {
      const std::string known = "role" + entry["id"].toText();
      if (!entry.isRecord() ||
          (key.empty() ? entry["id"].toText() != call.payload["id"].toText() : known != key)) {
        continue;
      }
      type = entry;
      path = "1.roles." + known;
    }
    if (path.empty()) throw Refusal("没有这位英雄。");
    if (!call.player.Get(path).isRecord()) call.player.Set(path, NewHero(type));
    if (call.player.Get(path + ".state").toInt() != 0) throw Refusal("已经醒着了。");
    grown = call.player.Get(path + ".grow").toInt();
    whole = type["growMax"].toInt();
  }
  Value type;  // his row in the table
  std::string path;
  int grown = 0, whole = 0;
};

void BuyWithItems(Call& call, const Value& wanted) {
  Value costs = Value::List();
  for (const Value& item : wanted.items()) {
    costs.Push(Amount(Goods::Item, item["num"].toInt(), item["id"].toText()));
  }
  Buy(call.player, costs);
}

}  // namespace

void AwakenHero(Call& call) {
  constexpr int kStep = 20;
  const Sleeper hero(call);
  if (hero.grown >= hero.whole) throw Refusal("快醒了，打开灯笼就行。");
  BuyWithItems(call, hero.type["growProp"]);
  call.player.Set(hero.path + ".grow", std::min(hero.grown + kStep, hero.whole));
}

void UnlockHero(Call& call) {
  const Sleeper hero(call);
  if (hero.grown < hero.whole) throw Refusal("还没睡醒，再等等。");
  BuyWithItems(call, hero.type["unlockProp"]);
  call.player.Set(hero.path + ".state", 1);
}

}  // namespace localserver
