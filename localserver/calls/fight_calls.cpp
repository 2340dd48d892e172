// The calls of a fight: its ticket, what it asks while it runs, its result, and the comments that
// players write across a stage.
#include <algorithm>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "common/encoding.h"
#include "common/rules/activity_rules.h"
#include "common/rules/hero_formulas.h"
#include "localserver/calls/call.h"
#include "localserver/guilds/guild_fights.h"
#include "localserver/players/fights.h"
#include "localserver/players/goods.h"
#include "localserver/players/missions.h"

namespace localserver {
namespace {

using base::Value;

// The running fight stands in the record beside the parts that clients may read:
// {upload, paid, param, revived, assists}, and when it is over {proof, result}.
constexpr const char* kTicket = "ticket";

// What the class of `WriteSigner` makes of a proof; `param` came with the ticket.
std::string Signed(const std::string& proof, const Value& param) {
  return param.isNothing() ? proof : base::Md5(proof + param.toText());
}

// The class that signs the result, when the content has one; gives its parameter. Where a test's
// own class is sent, the proof itself counts, since nobody here can tell what such a class does.
Value WriteSigner(const Call& call, Value answer) {
  const auto text = call.world.content.Read("server/Sign.as");
  const std::string& other = call.world.signer();
  const std::string source(!other.empty() ? other : text ? text->view() : "");
  const Value param = std::to_string(call.world.now());
  answer.Set("algorithmName", source.empty() ? "" : "Sign");
  answer.Set("algorithm", common::Base64Encode(source));
  answer.Set("algorithmParam", param);
  return text && other.empty() ? param : Value();
}

// The level of a stage, when the content has it; else a refusal.
std::string LevelOf(const Call& call) {
  const auto name = base::SafeName(call.payload["level"].textOr(""));
  if (!name || !call.world.content.Exists("res/world/gamelevel/" + *name + "/data")) {
    throw Refusal("没有这个关卡。");
  }
  return *name;
}

// An item, or all of it in money.
Value PriceOf(const Call& call, const Value& rule, int count) {
  const std::string id = rule["prop"].textOr("");
  const Value items = Value::List({Amount(Goods::Item, count, id)});
  const Value& item = call.world.tables.Get("propsCon")[id];
  const bool hasItems = common::GetPropsNum(id, call.player.Get("2.props")) >= count;
  if (hasItems || rule["userMoney"].toInt() == 0 || !item.isRecord()) return items;
  const Goods money = protocol::MoneyOf(item["buyMoney"].toInt());
  return Value::List({Amount(money, count * item["buyPrice"].toInt())});
}

// Who has lost is told how to get stronger, in 13 characters: by the stage, or else by the house.
// Who has won hears the `wish` for his next grade.
Value AnswerOf(const World& world, const Judgement& judged, const Value& stage,
               const std::string& wish = "") {
  Value answer =
      Value::Record({{"nowRate", judged.rate},
                     {"nowScoce", judged.total},
                     {"expre", "score-ctime*0.01+combo*50-hitTimes*100-deathTimes*1000-yhSkill*50"},
                     {"calcPMKScore", judged.parts}});
  const std::string usual = world.tables.Get("pubinfo")["loseStr"].textOr("");
  if (judged.rate == 0) answer.Set("msg", stage["loseStr"].textOr(usual));
  if (!wish.empty()) answer.Set("msg", wish);
  return answer;
}

void Copy(const Value& from, Value to) {
  for (const auto& [key, value] : from.entries()) to.Set(key, value);
}

// The client missed the answer and sends the same report again: it is told the same.
void RepeatResult(Call& call, const Value& ticket) {
  Copy(ticket["result"], call.returndata());
  for (const char* path : {"0", "1.roles", "2.props", "6", "7.war"}) call.player.Repeat(path);
}

// A practice fight grants nothing. Some only tell how long they took.
void PracticeResult(Call& call) {
  if (call.payload["isWin"].isNothing()) return;
  Value answer = AnswerOf(call.world, Judge(call.payload, Fight::Practice), {});
  if (call.payload["isWin"].toInt() == 1) {
    answer.Set("nowRate", 1);
    answer.Set("noRate", 1);
  }
  Copy(answer, call.returndata());
}

}  // namespace

void WriteFighter(Call& call, const Fight& fight) {
  constexpr int kDigits = 100'000'000;
  Player& player = call.player;
  player.Set("7.war.roleidArr", Value::List({fight.hero}));
  player.Set("7.war.now_s_rand", std::to_string(call.world.random.below(kDigits)));
  player.Set("7.war.r0", FighterOf(call.world, player, fight));
  player.Repeat("7.war");  // the client reads all of it next
}

// The same fight under the same number is the last one again, whose answer the client has missed.
void FightTicket(Call& call) {
  const Fight fight(call.world, call.payload);
  CheckEntry(call.world, call.player, fight);
  const Value last = call.player.Get(kTicket);
  const bool isPaid =
      call.payload.has("k") && base::WriteJson(call.payload) == base::WriteJson(last["upload"]);
  const int paid = isPaid               ? last["paid"].toInt()
                   : fight.isOfGuilds() ? BeginGuildFight(call, fight)
                                        : 0;
  WriteFighter(call, fight);
  Value answer = call.returndata();
  answer.Set("combineObject", Value::Record());
  const Value param = WriteSigner(call, answer);
  call.player.Keep(
      kTicket, Value::Record({{"upload", call.payload.Clone()}, {"paid", paid}, {"param", param}}));
}

void FightResult(Call& call) {
  if (call.payload["gameType"].toInt() == Fight::Practice) return PracticeResult(call);
  Player& player = call.player;
  const Value ticket = player.Get(kTicket);
  const std::string proof = call.payload["now_s_rand_md5"].textOr("");
  if (ticket.has("result") && ticket["proof"].text() == proof) return RepeatResult(call, ticket);
  const std::string secret = player.Get("7.war.now_s_rand").textOr("");
  const bool isOfFight = proof == base::Md5(secret + call.payload["ctime"].toText());
  const bool isSigned = call.payload["algorithm"].textOr(proof) == Signed(proof, ticket["param"]);
  if (!ticket.has("upload") || !isOfFight || !isSigned) throw Refusal("这场战斗的结果无效。");
  const Fight fight(call.world, ticket["upload"]);
  const Judgement judged = Judge(call.payload, fight.kind);
  Value answer = call.returndata();
  Copy(AnswerOf(call.world, judged, fight.stage, WishFor(call.payload, fight.kind)), answer);
  if (judged.rate > 0) {
    PayAndReward(call.world, player, fight, answer);
    CountMission(call.world, player, "win");
  }
  if (judged.rate > 0 && fight.isOfGuilds()) WinGuildFight(call, fight, ticket, answer);
  KeepProgress(call.world, player, fight, judged);
  call.world.scores.Follow(player);
  player.Keep(kTicket, Value::Record({{"proof", proof}, {"result", answer.Clone()}}));
}

// A revival or an assist, paid for while the fight runs.
void FightAsk(Call& call) {
  enum { Revive = 0, Assist = 1 };
  Player& player = call.player;
  const Value ticket = player.Get(kTicket);
  const int type = call.payload["actType"].toInt();
  if (!ticket.has("upload") || (type != Revive && type != Assist)) throw Refusal("没有战斗。");
  const Value& rules = call.world.tables.Get("pubinfo");
  const std::string counter = type == Revive ? "revived" : "assists";
  const int asked = ticket[counter].toInt();
  if (type == Revive) {
    const Value stage = Fight(call.world, ticket["upload"]).stage;
    const int cost = std::max(common::EntryByLevel(stage["relifeCost"], asked).intOr(1), 1);
    const bool free = stage["relifeNoCost"].toInt() == 1;
    if (!free) Buy(player, PriceOf(call, rules["relifeCost"], cost));
  } else {
    const int level = player.Get("0.vipLevel").toInt();
    const int free = common::EntryByLevel(rules["vip"]["yuanZhuFree"], level).toInt();
    if (asked >= free) Buy(player, PriceOf(call, rules["yuanZhuCost"], 1));
  }
  player.Keep(std::string(kTicket) + "." + counter, asked + 1);
}

void StageComments(Call& call) {
  constexpr int kMost = 100;
  const int wanted = std::clamp(call.payload["num"].toInt(), 0, kMost);
  call.returndata().Set("getsubtitle", call.world.comments.Newest(LevelOf(call), wanted));
}

void SendComment(Call& call) {
  constexpr int kGold = 98, kDiamonds = 1;
  const std::string level = LevelOf(call);
  Value comment = base::ParseJson(call.payload["subtitle"].textOr(""));
  if (!comment.isRecord()) throw Refusal("没有内容。");
  const bool isBig = call.payload["size"].toInt() == 1;
  comment.Set("size", isBig ? 1 : 0);
  Buy(call.player,
      Value::List({isBig ? Amount(Goods::Diamonds, kDiamonds) : Amount(Goods::Gold, kGold)}));
  auto file = call.world.comments.With(level, comment);
  if (!file) throw Refusal("没有内容。");
  call.world.Write(std::move(*file));
}

}  // namespace localserver
