#include "localserver/players/fights.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "common/rules/activity_rules.h"
#include "common/rules/hero_formulas.h"
#include "common/rules/rules.h"
#include "common/time/time_windows.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"

namespace localserver {
namespace {

using base::Value;

constexpr std::size_t kMostItems = 8;  // taken along into one fight

constexpr int kRankingFight = 4;  // the client's `ht`

Fight::Kind KindOf(const Value& upload) {
  if (upload.has("a_gang_id")) return Fight::Hall;
  if (upload["ht"].toInt() == kRankingFight) return Fight::Ranking;
  const int type = upload["gameType"].toInt();
  if (type == Fight::Story || type == Fight::Activity || type == Fight::Practice) {
    return static_cast<Fight::Kind>(type);
  }
  throw Refusal("还没有开放。");
}

Value EachOnce(const Value& ids) {
  Value once = Value::List();
  const auto all = ids.items();
  for (const Value& id : all.first(std::min(all.size(), kMostItems))) {
    const auto known = once.items();
    const auto same = [&](const Value& other) { return other.toText() == id.toText(); };
    if (std::none_of(known.begin(), known.end(), same)) once.Push(id.toText());
  }
  return once;
}

void CheckActivity(const World& world, const Player& player, const Fight& fight) {
  const Value& activities = world.tables.Get("activityInstance");
  const Value progress = player.Get("6");
  const double now = static_cast<double>(world.now());
  if (!common::InTimeArr(now, fight.stage["joinTime"])) throw Refusal("活动还没有开始。");
  if (!common::LogicJudge(player.record(), fight.stage["joinDemand"])) {
    throw Refusal("还不能参加这个活动。");
  }
  const int most = fight.stage["maxTimes"].toInt();
  const bool isUsedUp =
      most > 0 && common::UsedPlays(activities, progress, fight.activity, now) >= most;
  const auto sharedLeft = [&] {
    const Value& vip = world.tables.Get("pubinfo")["vip"];
    const int level = player.Get("0.vipLevel").toInt();
    return common::CountSharedPlays(activities, vip, level, progress, now).left;
  };
  if (isUsedUp || (fight.stage["type"].toInt() == 0 && sharedLeft() <= 0)) {
    throw Refusal("今天的次数已经用完了。");
  }
}

// One more play of this activity, and one of those that all share.
void CountPlay(const World& world, Player& player, const Fight& fight) {
  const Value& activities = world.tables.Get("activityInstance");
  const double now = static_cast<double>(world.now());
  const int used = common::UsedPlays(activities, player.Get("6"), fight.activity, now);
  const std::string path = fmt::format("6.actwar.a{}", fight.activity);
  player.Set(path, Value::Record({{"lastTime", world.nowText()}, {"lastTimes", used + 1}}));
  if (fight.stage["type"].toInt() != 0) return;
  const bool today = player.Get("6.actTotu.t").textOr("").starts_with(world.today());
  const int shared = today ? player.Get("6.actTotu.num").toInt() : 0;
  player.Set("6.actTotu", Value::Record({{"t", world.nowText()}, {"num", shared + 1}}));
}

// The furthest stage that was won opens the next one.
void MoveOn(Player& player, common::StagePlace won) {
  const common::StagePlace last{player.Get("7.war.now_g").toInt(),
                                player.Get("7.war.now_i").toInt()};
  const bool further =
      won.group > last.group || (won.group == last.group && won.instance > last.instance);
  if (!further) return;
  player.Set("7.war.now_g", std::to_string(won.group));
  player.Set("7.war.now_i", std::to_string(won.instance));
}

// The ranking counts the best score of each stage of a chapter.
void KeepScore(const World& world, Player& player, common::StagePlace place, int total) {
  const std::string path = "6.story." + common::StageKey(place) + ".nowScoce";
  if (total <= player.Get(path).toInt()) return;
  player.Set(path, total);
  double sum = 0;
  const Value story = player.Get("6.story");
  for (int i = 0; i < common::StageCount(world.tables.Get("instance"), place.group); ++i) {
    sum += story[common::StageKey({place.group, i})]["nowScoce"].toInt();
  }
  player.Set(fmt::format("6.story.s{}", place.group), sum);
}

}  // namespace

Fight::Fight(const World& world, const Value& upload)
    : kind(KindOf(upload)),
      hero(upload["roleid"].textOr("role0")),
      place{upload["gr_id"].toInt(), upload["in_id"].toInt()},
      activity(upload["actid"].toInt()),
      guild(upload[kind == Hall ? "a_gang_id" : "a_uid"].textOr("")),
      items(EachOnce(upload["propAddArr"])) {
  if (kind == Story) stage = common::StageOf(world.tables.Get("instance"), place);
  if (kind == Activity) {
    stage = world.tables.Get("activityInstance")[fmt::format("instance{}", activity)];
  }
  if (isOfGuilds()) stage = world.tables.Get("gang")[kind == Hall ? "tginstance" : "pwsinstance"];
  if (kind != Practice && !stage.isRecord()) throw Refusal("没有这个关卡。");
}

Value Fight::costs() const {
  Value costs = kind == Activity ? stage["cost"][0].Clone() : Value::List();
  if (!costs.isList()) costs = Value::List();
  if (kind == Story) costs.Push(Amount(Goods::Stamina, stage["costLife"].toInt()));
  for (const Value& id : items.items()) costs.Push(Amount(Goods::Item, 1, id.toText()));
  return costs;
}

void CheckEntry(const World& world, const Player& player, const Fight& fight) {
  const Value owned = player.Get("1.roles." + fight.hero);
  if (owned["state"].toInt() != 1) throw Refusal("这位英雄还不能出战。");
  if (fight.kind == Fight::Story &&
      common::checkLock(world.tables.Get("instance"), player.Get("7.war"), fight.place)) {
    throw Refusal("这个关卡还没有开放。");
  }
  if (fight.kind == Fight::Activity) CheckActivity(world, player, fight);
  CheckCosts(player, fight.costs());
}

Value FighterOf(const World& world, const Player& player, const Fight& fight) {
  // Seconds that the special attack lasts and that a charged one takes.
  constexpr int kSpecialTime = 10, kChargeTime = 10;
  const Value hero = player.Get("1.roles." + fight.hero);
  const Value worth = common::CalculateRoleProperty(hero, world.tables.Get("roleCon"),
                                                    world.tables.Get("propsExCon"));
  Value fighter = Value::Record();
  for (const char* key : {"life", "atk", "def", "crit"}) {
    double raise = 0;  // in per cent
    for (const Value& id : fight.items.items()) {
      raise += world.tables.Get("propsCon")[id.toText()]["buff"][key].numberOr(0);
    }
    fighter.Set(key, std::round(worth[key].toNumber() * (1 + raise / 100)));
  }
  const Value& skills =
      world.tables.Get("roleCon")["role" + hero["id"].toText()]["skillLevelUpCon"];
  const auto seconds = [&](const char* skill, int usual) {
    return skills[skill]["levelSection"][hero[skill].toInt()].intOr(usual);
  };
  fighter.Set("skillLastTimeWs", seconds("wsL", kSpecialTime));
  fighter.Set("skillCodeTimeJj", seconds("ssL", kChargeTime));
  fighter.Set("jumpSkill", hero["jumpSkill"].toInt());
  return fighter;
}

void PayAndReward(World& world, Player& player, const Fight& fight, const Value& result) {
  Pay(player, fight.costs());
  const auto lists = fight.stage["reword"].items();
  for (std::size_t i = 0; i < lists.size(); ++i) {
    const auto entries = lists[i].items();
    if (entries.empty()) continue;
    // The first list is granted whole, of each further one an entry by chance.
    const std::size_t chosen = world.random.below(static_cast<int>(entries.size()));
    for (const Value& entry : i == 0 ? entries : entries.subspan(chosen, 1)) {
      Give(world, player, fight.hero, entry, result);
    }
  }
}

namespace {

// The least quality that earns S, A and B. Only the story's opponents come in such numbers that rows
// of blows tell who fights well.
int GradeOf(int quality, Fight::Kind kind) {
  constexpr std::array kStory{5800, 5400, 4400}, kElsewhere{5000, 4000, 3000};
  const auto& bounds = kind == Fight::Story ? kStory : kElsewhere;
  return 1 + static_cast<int>(
                 std::ranges::count_if(bounds, [&](int least) { return quality < least; }));
}

}  // namespace

Judgement Judge(const Value& report, Fight::Kind kind) {
  constexpr int kMostScore = 1'000'000;
  const auto count = [&](const char* key) {
    return std::clamp<double>(report[key].numberOr(0), 0, kMostScore);
  };
  const auto within = [](double score, double most) {
    return static_cast<int>(std::clamp<double>(score, 0, most));
  };
  const int score = within(count("score"), kMostScore);
  Judgement judged{.rate = 0, .total = score, .parts = Value::Record({{"guanScore", score}})};
  if (report["isWin"].toInt() != 1) return judged;  // who only left early has nothing to show
  const struct {
    const char* key;
    int value;
  } parts[] = {
      {"timeScore", within(1600 - std::max(report["ctime"].numberOr(0), 0.0) / 100, 1600)},
      {"comScore", within(50 * count("combo"), 1000)},
      {"hitScore", within(1000 - 100 * count("hitTimes"), 1000)},
      {"deathScore", within(2000 - 1000 * count("deathTimes"), 2000)},
      {"yhScore", within(1000 - 50 * count("yhSkill"), 1000)},
  };
  int quality = 0;
  for (const auto& [key, value] : parts) {
    judged.parts.Set(key, value);
    quality += value;
  }
  judged.total += quality;
  judged.rate = GradeOf(quality, kind);
  return judged;
}

std::string WishFor(const Value& report, Fight::Kind kind) {
  constexpr struct {
    const char *key, *text;
    int step, most;  // of what is reported, and so many of them
  } kWishes[] = {{"deathTimes", "少倒 {} 次，就是{}", -1, 2},
                 {"hitTimes", "少挨 {} 下，就是{}", -1, 9},
                 {"combo", "多连 {} 下，就是{}", 1, 9},
                 {"yhSkill", "少叫 {} 次帮手，就是{}", -1, 9},
                 {"ctime", "快 {} 秒，就是{}", -1000, 60}};
  const int rate = Judge(report, kind).rate;
  if (rate <= 1) return "";
  const char next = "SABC"[rate - 2];
  for (const auto& [key, text, step, most] : kWishes) {
    Value better = report.Clone();
    for (int count = 1; count <= most; ++count) {
      better.Set(key, std::max(report[key].numberOr(0) + step * count, 0.0));
      if (Judge(better, kind).rate < rate) return fmt::format(fmt::runtime(text), count, next);
    }
  }
  return fmt::format("少挨打，多连击，就是{}", next);
}

void KeepProgress(const World& world, Player& player, const Fight& fight, const Judgement& judged) {
  const bool won = judged.rate > 0;
  if (fight.isOfGuilds()) return;
  if (fight.kind == Fight::Activity) {
    if (!won) return;
    CountPlay(world, player, fight);
    const std::string best = fmt::format("6.actwar.a{}.nowScoce", fight.activity);
    if (judged.total > player.Get(best).toInt()) player.Set(best, judged.total);
    return;
  }
  const std::string path = "6.story." + common::StageKey(fight.place);
  player.Add(path + ".roles." + fight.hero + ".winTimes", won ? 1 : 0);
  if (!won) return;
  const int best = player.Get(path + ".bastJudge").toInt();
  if (best == 0 || judged.rate < best) player.Set(path + ".bastJudge", std::to_string(judged.rate));
  KeepScore(world, player, fight.place, judged.total);
  MoveOn(player, fight.place);
}

}  // namespace localserver
