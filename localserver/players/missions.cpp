/*
 * Counts what players do towards the missions of the day, and pays a finished one once a day. All
 * progress stands in the player's record under the path of the mission: "times" and "time" for the
 * count and its day, "who" for the heroes that can still do it, "rewardTime" for the day it was
 * paid. Claiming judges by the same record that counting writes, so the two must agree on these
 * paths. A claim that pays counts as "claim" itself.
 */
#include "localserver/players/missions.h"

#include <algorithm>

#include "common/rules/mission_rules.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"
#include "localserver/players/growth.h"

namespace localserver {
namespace {

using base::Value;
using protocol::Request;

// What a fight or a reward was, its own call knows.
constexpr std::pair<Request, const char*> kCounted[] = {
    {Request::SWEEP, "sweep"},       {Request::CLOTH_FORGE, "forge"},
    {Request::SKILL_LEVEL, "skill"}, {Request::BUY_NORMAL_PROP, "buy"},
    {Request::USE_PROP, "use"},      {Request::ROLE_GROW, "awaken"}};

// What one hero after another has done for the last time.
struct KindOfHeroes {
  // Compared with the "count" of a mission, to find which question its heroes must pass.
  std::string_view count;
  bool (*can)(const World&, const Player&, const Value& hero);
};
constexpr KindOfHeroes kOfHeroes[] = {
    {"skill", CanLearn}, {"forge", CanForge}, {"awaken", CanBeFed}};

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
    // Must be read before "time" is written below. A count of another day starts over: after 2
    // yesterday, the first time today writes 1 and the next one 2, so nothing has to be reset
    // overnight.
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

// One that is done keeps its heroes, until it is paid.
void OfferMissions(const World& world, Player& player) {
  const std::string today = world.today();
  const Value heroes = player.Get("1.roles");
  for (const Value& mission : world.tables.Get("dayMission")["dayMisson"].items()) {
    const auto kind = std::ranges::find(kOfHeroes, mission["count"].text(), &KindOfHeroes::count);
    // Missions that count something else, such as "win" or "buy", get no "who".
    if (kind == std::end(kOfHeroes)) continue;
    const std::string path = common::MissionPath(mission) + ".who",
                      known = player.Get(path).textOr("");
    const Value& done = mission["completeConditions"];
    // Doing the mission may leave no hero who could do it again. A fresh list would then be empty,
    // and "who" would be deleted before the claim.
    if (!known.empty() && common::IsCompleteNowMission(done, player.record(), today)) continue;
    std::string who;
    for (const auto& [key, hero] : heroes.entries()) {
      // The keys of the heroes, with commas between them, as in "role1,role5".
      if (kind->can(world, player, hero)) who.append(who.empty() ? "" : ",").append(key);
    }
    if (who == known) continue;
    who.empty() ? player.Delete(path) : player.Set(path, who);  // no update brings an empty text
  }
}

// Who asks again has missed the answer, and is told how it stands.
void ClaimMission(Call& call) {
  constexpr int kClaim = 1;
  if (call.payload["doType"].toInt() != kClaim) throw Refusal("还没有开放。");
  const std::string today = call.world.today(), index = call.payload["index"].toText();
  if (call.player.Get("4.todayMiss")["miss" + index]["rewardTime"].text() == today) {
    // What a claim changes: the values in "0", the bag and the marks of the day. Nothing is given
    // a second time.
    for (const char* path : {"0", "2.props", "4.todayMiss"}) call.player.Repeat(path);
    return;
  }
  // Whether it is done follows from the record; the index in the call only picks one of those that
  // are complete.
  const auto done =
      common::MissionsOf(call.world.tables.Get("dayMission"), call.player.record(), today).complete;
  const auto mission = std::ranges::find_if(
      done, [&](const Value& each) { return each["index"].toText() == index; });
  if (mission == done.end()) throw Refusal("这个任务还没有做完。");
  GiveReward(call.world, call.player, (*mission)["reward"]);
  // The check at the top looks for this day, so it must be set in the same call that gives the
  // reward.
  call.player.Set(common::MissionPath(*mission) + ".rewardTime", today);
  CountMission(call.world, call.player, "claim");
}

}  // namespace localserver
