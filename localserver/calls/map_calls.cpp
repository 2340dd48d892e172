// The calls of the map: sweeps, gifts, plays of activities, rankings, and the practice fight.
#include <fmt/format.h>

#include <algorithm>

#include "base/time/dates.h"
#include "common/rules/activity_rules.h"
#include "localserver/calls/call.h"
#include "localserver/players/fights.h"
#include "localserver/players/goods.h"
#include "localserver/players/wardrobe.h"

namespace localserver {
namespace {

using base::Value;

// Serves the map: it sweeps stages already won, sells further plays, hands out gifts and builds
// rankings. Fights are described by a Fight made from the payload, and CheckEntry judges them
// before anything is paid or written. Gifts are held to one claim by marks in part 6 of the
// record, which are read before the diamonds are added. Both rankings share one routine and differ
// in the name of the score. The function here picks the entry of a "pubinfo" list that belongs to
// the player's VIP level.
const Value& VipOf(const Call& call, const char* key) {
  const int level = call.player.Get("0.vipLevel").toInt();
  return common::EntryByLevel(call.world.tables.Get("pubinfo")["vip"][key], level);
}

// Best first, the player among the others and the invented neighbours.
void Ranking(Call& call, const std::string& group, const std::string& ranking) {
  constexpr std::size_t kMost = 50;
  struct Row {
    int score;
    std::string uid;
  };
  std::vector<Row> rows;
  for (const auto& [uid, neighbour] : call.world.neighbours.entries()) {
    rows.push_back({ScoreOf(neighbour["6"], ranking), std::string(uid)});
  }
  for (const auto& [uid, score] : call.world.scores.Of(ranking).entries()) {
    // The player's stored score is skipped because his row is added below from his own record;
    // otherwise he would stand in the list twice.
    if (uid != call.player.uid()) rows.push_back({score.toInt(), std::string(uid)});
  }
  rows.push_back({ScoreOf(call.player.Get("6"), ranking), call.player.uid()});
  std::erase_if(rows, [](const Row& row) { return row.score <= 0; });
  // Stable, so equal scores keep the order of insertion: neighbours, then other players, then the
  // one who asks.
  std::stable_sort(rows.begin(), rows.end(),
                   [](const Row& a, const Row& b) { return a.score > b.score; });
  if (rows.size() > kMost) rows.resize(kMost);
  Value list = Value::List();
  // Stays at zeros when he has no score or falls behind the first 50. Otherwise it holds 1, his
  // place counted from 1, and his score.
  Value own = Value::List({0, 0, 0});
  for (std::size_t i = 0; i < rows.size(); ++i) {
    list.Push(Value::List({i + 1, rows[i].score, rows[i].uid}));
    if (rows[i].uid == call.player.uid()) own = Value::List({1, i + 1, rows[i].score});
  }
  Value answer = call.returndata();
  answer.Set("groupid", group);
  answer.Set("rank_list_" + group, list);
  answer.Set("selfIndex", own);
}

// A gift of a chapter, once: who has earned it finds the marks set.
void ChapterGift(Call& call, int diamonds, bool earned, std::initializer_list<const char*> marks) {
  const int chapter = call.payload["gr_id"].toInt();
  const auto path = [&](const char* mark) { return fmt::format("6.story.g{}{}", chapter, mark); };
  // A chapter without stages is refused as well, so that a made-up number leaves no marks behind.
  if (!earned || common::StageCount(call.world.tables.Get("instance"), chapter) <= 0) {
    throw Refusal("还没有达到要求。");
  }
  // The first mark alone decides whether the gift was taken, so the order in the callers' lists
  // matters: "tgs" is asked, "ssed" is merely set with it.
  if (call.player.Get(path(*marks.begin())).toInt() == 1) throw Refusal("已经领取过了。");
  call.player.Add("0.userMoney", diamonds);
  for (const char* mark : marks) call.player.Set(path(mark), "1");
  std::string found = fmt::format("{}颗钻石", diamonds);
  for (const std::string& clothing : UnpackChests(call.world, call.player)) {
    found += "，还有" + clothing;
  }
  call.Tell("打开箱子：" + found + "！");
}

}  // namespace

void PracticeFight(Call& call) {
  // Built afresh with the kind set here; of the payload, just the hero is taken over.
  const Value upload =
      Value::Record({{"gameType", int{Fight::Practice}}, {"roleid", call.payload["roleid"]}});
  const Fight fight(call.world, upload);
  CheckEntry(call.world, call.player, fight);
  WriteFighter(call, fight);
  call.returndata().Set("combineObject", Value::Record());
}

void Sweep(Call& call) {
  const Fight fight(call.world, call.payload);
  if (fight.kind != Fight::Story) throw Refusal("这里不能扫荡。");
  CheckEntry(call.world, call.player, fight);
  const Value story = call.player.Get("6.story");
  const int grade = std::atoi(common::getGrade(story, fight.place).c_str());
  // 0 means no victory yet. Better grades have smaller numbers: if the VIP entry is 2, grades 1
  // and 2 may be swept and 3 may not.
  if (grade == 0 || grade > VipOf(call, "sdtag").toInt()) throw Refusal("关卡胜利后才可扫荡");
  const double last = base::ParseServerTime(story["sdt"].textOr(""));
  const double pause = VipOf(call, "sdcool").numberOr(0) * 1000;
  const double passed = static_cast<double>(call.world.now()) - last;
  // With "sdcool" 60 the pause is 60000 ms, so a sweep 59 seconds after the last is refused. A
  // last time in the future does not block, or a clock set back could lock sweeps for long.
  if (passed >= 0 && passed < pause) throw Refusal("扫荡还在冷却中。");
  Value result = Value::Record();
  PayAndReward(call.world, call.player, fight, result);
  // Set after the reward, so a sweep refused on the way starts no pause.
  call.player.Set("6.story.sdt", call.world.nowText());
  // The panel reads the gains of the heroes as a list.
  result.Set("gens", Value::ListOf({result["gens"].items().begin(), result["gens"].items().end()}));
  call.Set("returndataNew", result);
}

void BuyPlays(Call& call) {
  Player& player = call.player;
  const common::SharedPlays plays = common::CountSharedPlays(
      call.world.tables.Get("activityInstance"), call.world.tables.Get("pubinfo")["vip"],
      player.Get("0.vipLevel").toInt(), player.Get("6"), static_cast<double>(call.world.now()));
  // A price of zero or less means that no play is for sale, not that it is free.
  if (plays.price <= 0) throw Refusal("不能购买次数。");
  Buy(player, Value::List({Amount(Goods::Diamonds, plays.price)}));
  // Time and number are replaced together, so the count stays tied to the moment of the latest
  // purchase.
  player.Set("6.actTotb", Value::Record({{"t", call.world.nowText()}, {"num", plays.bought + 1}}));
  call.returndata();
}

void ShareReward(Call&) {}

void ChapterPassReward(Call& call) {
  constexpr int kDiamonds = 20;
  // Judged from the stored story; the client just names the chapter.
  const bool earned = common::PassJudge(call.world.tables.Get("instance"),
                                        call.player.Get("6.story"), call.payload["gr_id"].toInt());
  ChapterGift(call, kDiamonds, earned, {"tgs", "ssed"});
}

void ChapterBestReward(Call& call) {
  constexpr int kDiamonds = 50;
  const bool earned = common::SJudge(call.world.tables.Get("instance"), call.player.Get("6.story"),
                                     call.payload["gr_id"].toInt());
  ChapterGift(call, kDiamonds, earned, {"s"});
}

void ActivityReward(Call& call) {
  constexpr int kDiamonds = 30;
  const int activity = call.payload["actid"].toInt();
  // Each activity has its own mark, such as "6.acgift.a7" for activity 7, while the score it is
  // judged by is called "a7".
  const std::string mark = fmt::format("6.acgift.a{}", activity);
  if (ScoreOf(call.player.Get("6"), fmt::format("a{}", activity)) <= 0)
    throw Refusal("还没有达到要求。");
  if (call.player.Get(mark).toInt() == 1) throw Refusal("已经领取过了。");
  call.player.Add("0.userMoney", kDiamonds);
  call.player.Set(mark, "1");
  call.Tell(fmt::format("活动礼物：{}颗钻石！", kDiamonds));
}

void ChapterRanking(Call& call) {
  const int chapter = call.payload["groupid"].toInt();
  // The number is read and written out again, so that the score and the field "rank_list_" get a
  // plain integer whatever the client sent.
  Ranking(call, std::to_string(chapter), fmt::format("s{}", chapter));
}

void ActivityRanking(Call& call) {
  const int activity = call.payload["actid"].toInt();
  Ranking(call, std::to_string(activity), fmt::format("a{}", activity));
}

}  // namespace localserver
