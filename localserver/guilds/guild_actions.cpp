// What a guild does together: its activities and gifts, its growth, and what its place brings.
#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "common/encoding.h"
#include "localserver/guilds/guild_desk.h"
#include "localserver/players/goods.h"
#include "localserver/players/letters.h"

namespace localserver {

using base::Value;

namespace {

// Each activity tells the name of its picture, which travels inside the reply.
void Activities(Call& call) {
  const auto file = call.world.content.Read("server/guildActivities.json");
  const Value told = file ? base::ParseJson(file->view()) : Value();
  for (Value activity : told["active"].items()) {
    const auto picture = call.world.content.Read("server/" + activity["picture"].textOr("") + ".png");
    activity.Remove("picture");
    if (picture) activity.Set("className", common::Base64Encode(picture->view()));
  }
  call.returndata().Set("groupActive", told);
}

// Into the post of every member, the writer's too.
void WriteLetter(Call& call) {
  constexpr std::size_t kLongest = 300;
  constexpr int kFromPlayers = 1;
  GuildDesk desk(call);
  desk.Need(kElder);
  const std::string text = call.payload["msg"].textOr("");
  if (text.empty() || base::Utf16Length(text) > kLongest) throw Refusal("信要写1到300个字。");
  Buy(call.player, desk.rules()["emailNeed"]);
  for (const std::string& key : desk.guild["man"].keys()) {
    const std::string uid = key.substr(1);
    Player* player = call.world.Change(uid);
    if (!player) continue;
    Letters(call.world, *player)
        .Receive(Value::Record({{"title", desk.guild["name"].toText() + "的来信"},
                                {"msg", text},
                                {"msgType", kFromPlayers},
                                {"userName", desk.MyName()}}));
  }
}

void RaiseLevel(Call& call) {
  GuildDesk desk(call);
  desk.Need(kLeader);
  const Value& needed = desk.rules()["expArr"];
  const int level = desk.guild["level"].toInt();
  const int cost = needed[level].toInt(), owned = desk.guild["exp"].toInt();
  if (level + 1 >= int(needed.size())) throw Refusal("联盟已经是最高等级了。");
  if (owned < cost) throw Refusal("联盟的经验还不够。");
  desk.guild.Set("level", level + 1);
  desk.guild.Set("exp", owned - cost);
  desk.Tell(fmt::format("联盟升到了{}级，现在能住下{}个人", level + 2, desk.Room(desk.guild)));
  desk.Keep();
}

// Weeks begin on Monday; the first of January 1970 was a Thursday.
std::int64_t WeekOf(std::int64_t epochMs) {
  constexpr std::int64_t kDay = 86'400'000;
  return (epochMs / kDay + 3) / 7;
}

// Once a week, for all members.
void RankingReward(Call& call) {
  constexpr int kDiamonds[] = {30, 20, 15, 10, 10};
  constexpr int kOthers = 5;
  GuildDesk desk(call);
  desk.Need(kLeader);
  const std::int64_t week = WeekOf(call.world.now());
  if (desk.guild["rewarded"].toInt64() == week) throw Refusal("这周的奖励已经结算过了，下周再来吧。");
  const auto ranks = RanksOf(desk.book);
  const std::size_t rank = std::ranges::find(ranks, desk.guild["id"].toText()) - ranks.begin();
  const int diamonds = rank < std::size(kDiamonds) ? kDiamonds[rank] : kOthers;
  desk.guild.Set("rewarded", week);
  desk.Tell(fmt::format("这周排在第{}名，每人得到{}钻石", rank + 1, diamonds));
  desk.Keep();
  for (const std::string& key : desk.guild["man"].keys()) {
    Player* player = call.world.Change(key.substr(1));
    if (player) player->Add("0.userMoney", diamonds);
  }
  call.Act(fmt::format("msg|本周第{}名，每人得到{}钻石！", rank + 1, diamonds));
}

// Does the leader want others to hear that his guild is among the best?
void AnswerNews(Call& call) {
  constexpr int kYes = 1;
  GuildDesk desk(call);
  desk.Need(kLeader);
  if (desk.guild["isNews"].toInt() != 1) return;
  desk.guild.Remove("isNews");
  const bool tells = call.payload["publicCheck"].toInt() == kYes;
  if (tells) desk.Tell(desk.MyName() + " 让全城都知道了我们的名次");
  desk.Keep(tells ? desk.rules()["pubCost"] : Value::List());
}

}  // namespace

void GuildAction(Call& call) {
  constexpr struct {
    int number;
    CallFunction function;
  } kActions[] = {{0, WriteLetter}, {5, AnswerNews}, {6, Activities}, {7, RankingReward}, {23, RaiseLevel}};
  const Value& wanted = call.payload["ht"];
  for (const auto& [number, function] : kActions) {
    if (!wanted.isNothing() && wanted.toInt() == number) return function(call);
  }
  throw Refusal("还没有开放。");
}

// The panel first; each of its buttons asks again, with the gift that it stands for.
void GuildGift(Call& call) {
  constexpr int kMostADay = 3;
  const struct {
    Value cost;
    int gain;
    const char* news;
  } kGifts[] = {{Amount(Goods::Gold, 500), 10, "凑了点零钱"},
                {Amount(Goods::Item, 1, "prop1"), 20, "端来一碗热汤面"},
                {Amount(Goods::Diamonds, 5), 30, "豪气了一把"}};
  GuildDesk desk(call);
  desk.Need();
  const Value& wanted = call.payload["gift"];
  if (wanted.isNothing()) {
    const auto file = call.world.content.Read("res/cfg/gangGift.cfg");
    const Value panel = file ? base::ParseJson(file->view()) : Value();
    if (!panel.isRecord()) throw Refusal("这里正在打扫，请稍后再来。");
    Value(panel).Set("moduleName", call.payload["moduleName"].textOr("gangGift"));
    return call.Act("crateUI|" + base::WriteJson(panel).value());
  }
  const int number = wanted.toInt();
  if (number < 0 || number >= int(std::size(kGifts))) throw Refusal("没有这份心意。");
  const int given = call.player.Get("0.gang.gift").toInt();
  if (given >= kMostADay) throw Refusal("今天已经添过三份了，明天再来吧。");
  const auto& [cost, gain, news] = kGifts[number];
  Contribute(desk.guild, desk.me(), call.world.nowText(), gain, gain);
  desk.Tell(fmt::format("{} {}，联盟经验+{}", desk.MyName(), news, gain));
  desk.Keep(Value::List({cost}));
  call.player.Set("0.gang.gift", given + 1);
  call.player.Set("0.gang.day", call.world.today());
  call.Act(fmt::format("msg|谢谢！联盟经验+{}，今天还能添{}份。", gain, kMostADay - given - 1));
}

}  // namespace localserver
