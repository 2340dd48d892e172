#include "localserver/guilds/guild_fights.h"

#include <fmt/format.h>

#include <algorithm>

#include "localserver/guilds/guild_desk.h"
#include "localserver/players/goods.h"

namespace localserver {

using base::Value;

namespace {

std::size_t RankOf(const GuildDesk& desk, const std::string& id) {
  const auto ranks = RanksOf(desk.book);
  return std::ranges::find(ranks, id) - ranks.begin();
}

int CountOf(const Value& date, const Value& times, const World& world) {
  return date.textOr("").starts_with(world.today()) ? std::max(times.toInt(), 0) : 0;
}

const Value& Opponent(const GuildDesk& desk, const Fight& fight) {
  const Value& other = desk.book["all"][fight.guild];
  if (!other.isRecord()) throw Refusal("这个联盟已经解散了。");
  if (fight.guild == desk.guild["id"].toText()) throw Refusal("不能和自己的联盟打。");
  return other;
}

int BeginHall(Call& call, GuildDesk& desk) {
  const int count = CountOf(call.player.Get("0.gang.tgt"), call.player.Get("0.gang.tgn"), call.world);
  if (count >= desk.rules()["tgneednum"].toInt()) throw Refusal("本日踢馆次数已达上限");
  const Value& costs = desk.rules()["tgneed" + std::to_string(count)];
  const int diamonds = costs.size() ? costs[costs.size() - 1]["num"].toInt() : 0;
  Buy(call.player, Value::List({Amount(Goods::Diamonds, diamonds)}));
  call.player.Set("0.gang.tgn", count + 1);
  call.player.Set("0.gang.tgt", call.world.nowText());
  return diamonds;
}

int BeginRanking(Call& call, const Fight& fight, GuildDesk& desk) {
  desk.Need(kLeader);
  const std::size_t own = RankOf(desk, desk.guild["id"].toText()), other = RankOf(desk, fight.guild);
  if (own != other + 1) throw Refusal("名次变了，只能挑战上面的一名。");
  if (other >= kFoughtRanks) throw Refusal("先让联盟长大，前十名才打排位战。");
  const Value pause = desk.guild["pwstime"];
  const int count = CountOf(pause["lastTime"], pause["times"], call.world);
  if (count >= desk.rules()["pwsTimes"][desk.guild["level"].toInt()].toInt()) {
    throw Refusal("今天的排位战已经打完了。");
  }
  const Value costs = Value::List({Amount(Goods::Diamonds, desk.rules()["pwsNeed"][0]["num"].toInt())});
  desk.guild.Set("pwstime",
                 Value::Record({{"lastTime", call.world.nowText()}, {"times", count + 1}}));
  desk.Keep(costs);
  return costs[0]["num"].toInt();
}

// The winner stands where the loser stood. Who comes among the first three may want to tell others.
void TakePlace(GuildDesk& desk, const std::string& loser) {
  constexpr std::size_t kFamous = 3;
  auto ranks = RanksOf(desk.book);
  const std::string own = desk.guild["id"].toText();
  const auto mine = std::ranges::find(ranks, own), theirs = std::ranges::find(ranks, loser);
  if (theirs == ranks.end() || mine != theirs + 1) return;  // the places have changed meanwhile
  std::iter_swap(mine, theirs);
  const std::size_t rank = theirs - ranks.begin();
  if (rank + 1 == kFamous) desk.guild.Set("isNews", 1);
  ranks.resize(std::min(ranks.size(), kFoughtRanks));
  Value places = Value::List();
  for (const std::string& id : ranks) places.Push(id);
  desk.book.Set("ranks", places);
}

}  // namespace

int BeginGuildFight(Call& call, const Fight& fight) {
  GuildDesk desk(call);
  desk.Need();
  Opponent(desk, fight);
  return fight.kind == Fight::Hall ? BeginHall(call, desk) : BeginRanking(call, fight, desk);
}

void WinGuildFight(Call& call, const Fight& fight, const Value& ticket, Value result) {
  const bool isHall = fight.kind == Fight::Hall;
  const int gain = isHall ? 10 : 20, experience = isHall ? 20 : 50;
  if (isHall) {  // the card promises it
    const int paid = ticket["paid"].toInt();
    call.player.Add("0.userMoney", paid);
    result.Set("userMoney", result["userMoney"].toInt() + paid);
  }
  GuildDesk desk(call);
  if (!desk.guild.isRecord()) return;
  const std::string other = desk.book["all"][fight.guild]["name"].textOr("老对手");
  Contribute(desk.guild, desk.me(), call.world.nowText(), gain, experience);
  desk.Tell(fmt::format("{} {}赢了「{}」，联盟经验+{}", desk.MyName(), isHall ? "踢馆" : "排位战", other,
                        experience));
  if (!isHall) TakePlace(desk, fight.guild);
  desk.Keep();
  result.Set("gangcont", gain);
  result.Set("gangexp", experience);
}

}  // namespace localserver
