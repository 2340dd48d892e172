// The calls of the hub.
#include <algorithm>
#include <cmath>

#include "base/time/dates.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

// In one look-up. Photos are large, and while one player's are packed others wait.
constexpr std::size_t kMostPlayers = 100, kMostPhotos = 1 << 20;  // bytes

}  // namespace

// Answers with a record keyed by uid. Unknown players are left out without an error, so the client
// may get fewer entries than it asked for.
void LookUpPlayers(Call& call) {
  base::Value players = base::Value::Record();
  std::size_t photos = 0;
  const auto uids = call.payload["uidArr"].items();
  for (const base::Value& wanted : uids.first(std::min(uids.size(), kMostPlayers))) {
    const std::string uid = wanted.toText();
    if (!call.world.isPlayer(uid)) continue;
    base::Value entry =
        base::Value::Record({{"vipLevel", call.world.PartOf(uid, "0.vipLevel").intOr(0)}});
    for (const char* key : {"nickName", "headType", "headPic", "headTime"}) {
      const base::Value value = call.world.PartOf(uid, std::string("4.") + key);
      if (!value.isNothing()) entry.Set(key, value);
    }
    // Photos are read for this type of request alone; the others get the small fields.
    if (call.payload["type"].toInt() == 3) {
      const std::string photo = call.world.PartOf(uid, "9.headData").textOr("");
      photos += photo.size();
      entry.Set("headData", photo);
    }
    players.Set(uid, entry);
    // Tested after the entry is set, so the photo that passes the limit still goes along, and the
    // players after it are missing from the answer.
    if (photos >= kMostPhotos) break;
  }
  call.returndata().Set("reArr", players);
}

bool isRested(const Player& player) {
  return player.Get("0.tl").toInt() >= player.Get("0.maxTl").toInt();
}

// True means that stamina was full before the call. A call that fills the last points still
// returns false, and the next one returns true.
bool RecoverStamina(World& world, Player& player) {
  if (isRested(player)) return true;
  const double interval = world.tables.Get("pubinfo")["intavalTime"].numberOr(360) * 1000;
  const double last = base::ParseServerTime(player.Get("0.lastaddTime").textOr(""));
  const double now = static_cast<double>(world.now());
  // Written as a negation so that a time that is not a number lands here too. Counting then starts
  // afresh from now.
  if (!(last <= now)) {  // the device's clock was set back
    player.Set("0.lastaddTime", world.nowText());
    return false;
  }
  const int missing = player.Get("0.maxTl").toInt() - player.Get("0.tl").toInt();
  const double back = interval > 0 ? std::floor((now - last) / interval) : 0;
  // The old time stays, so that parts of an interval add up over several calls.
  if (back < 1) return false;
  player.Add("0.tl", std::min<double>(back, missing));
  // Moves on by whole intervals, not to now. With 360 seconds each and 1000 passed, two points
  // come back, 720 seconds are used up, and 280 count towards the next point.
  player.Set("0.lastaddTime", TimeText(static_cast<std::int64_t>(last + back * interval)));
  return false;
}

void RefillStamina(Call& call) {
  Player& player = call.player;
  const base::Value& rules = call.world.tables.Get("pubinfo");
  const std::string today = call.world.today();
  const bool sameDay = player.Get("0.analytics.tltime").textOr("") == today;
  // A count from another day is worth nothing, which is why number and day are written together
  // below.
  const int bought = sameDay ? player.Get("0.analytics.tl").toInt() : 0;
  const int vipLevel = player.Get("0.vipLevel").toInt();
  const int extra = vipLevel > 0 ? rules["vip"]["addRecoverTlTimes"][vipLevel].toInt() : 0;
  const int most = rules["maxRecoverTlTimes"].toInt() + extra;
  const auto costs = rules["recoverTlCost"].items();
  if (isRested(player)) throw Refusal("体力已满。");
  if (bought >= most || costs.empty()) throw Refusal("今天不能再补充体力了。");
  // Each refill takes the next price, and the last one repeats: with 10, 20 and 50, the fifth
  // refill still costs 50.
  const int cost = costs[std::min<std::size_t>(bought, costs.size() - 1)].toInt();
  Buy(player, base::Value::List({Amount(Goods::Diamonds, cost)}));
  player.Set("0.tl", player.Get("0.maxTl"));
  player.Set("0.analytics.tl", bought + 1);
  player.Set("0.analytics.tltime", today);
}

void OfflineReward(Call& call) {
  constexpr int kGold = 500;
  if (call.player.Get("0.lxjl").toInt() != 1) throw Refusal("没有离线奖励。");
  call.player.Add("0.gameMoney", kGold);
  // Clearing the mark makes the reward payable once until it is set to 1 again.
  call.player.Set("0.lxjl", 0);
}

}  // namespace localserver
