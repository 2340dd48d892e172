#include "localserver/players/missions.h"

#include <algorithm>

#include "common/rules/mission_rules.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

using base::Value;
using protocol::Request;

// What a fight or a reward was, its own call knows.
constexpr std::pair<Request, const char*> kCounted[] = {
    {Request::SWEEP, "sweep"},       {Request::CLOTH_FORGE, "forge"},
    {Request::SKILL_LEVEL, "skill"}, {Request::BUY_NORMAL_PROP, "buy"},
    {Request::USE_PROP, "use"},      {Request::ROLE_GROW, "awaken"}};

// {"gameMoney": 150, "props": [["prop4", 1]]}
void GiveReward(const World& world, Player& player, const Value& reward) {
  const Value result = Value::Record();
  for (const protocol::GoodsRow& goods : protocol::kGoods) {
    if (!goods.isOwned) continue;
    Give(world, player, "", Amount(goods.kind, reward[goods.key].toInt()), result);
  }
  for (const Value& item : reward["props"].items()) {
    Give(world, player, "", Amount(Goods::Item, item[1].toInt(), item[0].toText()), result);
  }
}

}  // namespace

// One that is done stays as it is.
void CountMission(const World& world, Player& player, std::string_view what) {
  const std::string today = world.today();
  for (const Value& mission : world.tables.Get("dayMission")["dayMisson"].items()) {
    if (mission["count"].text() != what) continue;
    if (common::IsCompleteNowMission(mission["completeConditions"], player.record(), today))
      continue;
    const std::string path = common::MissionPath(mission);
    const bool goesOn = player.Get(path + ".time").toText() == today;
    player.Set(path + ".times", goesOn ? player.Get(path + ".times").toInt() + 1 : 1);
    player.Set(path + ".time", today);
  }
}

void CountMission(const World& world, Player& player, int request) {
  for (const auto& [counted, what] : kCounted) {
    if (int(counted) == request) CountMission(world, player, what);
  }
}

void BeginMissionDay(Player& player) {
  const Value roles = player.Get("1.roles");
  const bool sleeps = std::ranges::any_of(
      roles.items(), [](const Value& hero) { return hero["state"].toInt() == 0; });
  player.Set("4.todayMiss.sleeps", int(sleeps));
}

// Who asks again has missed the answer, and is told how it stands.
void ClaimMission(Call& call) {
  constexpr int kClaim = 1;
  if (call.payload["doType"].toInt() != kClaim) throw Refusal("还没有开放。");
  const std::string today = call.world.today(), index = call.payload["index"].toText();
  if (call.player.Get("4.todayMiss")["miss" + index]["rewardTime"].text() == today) {
    for (const char* path : {"0", "2.props", "4.todayMiss"}) call.player.Repeat(path);
    return;
  }
  const auto done =
      common::MissionsOf(call.world.tables.Get("dayMission"), call.player.record(), today).complete;
  const auto mission = std::ranges::find_if(
      done, [&](const Value& each) { return each["index"].toText() == index; });
  if (mission == done.end()) throw Refusal("这个任务还没有做完。");
  GiveReward(call.world, call.player, (*mission)["reward"]);
  call.player.Set(common::MissionPath(*mission) + ".rewardTime", today);
  CountMission(call.world, call.player, "claim");
}

}  // namespace localserver
