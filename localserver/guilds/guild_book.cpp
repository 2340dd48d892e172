#include "localserver/guilds/guild_book.h"

#include <algorithm>
#include <tuple>

#include "base/codec/json.h"
#include "localserver/world.h"

namespace localserver {
namespace {

using base::Value;

constexpr const char* kFile = "guilds.json";
constexpr std::size_t kMostNews = 200;

// The guild whose list `key` names this player.
Value GuildWith(const Value& book, const char* key, const std::string& uid) {
  const std::string who = MemberKey(uid);
  for (const Value& guild : book["all"].items()) {
    if (guild[key].has(who)) return guild;
  }
  return {};
}

void RemoveRank(Value ranks, const std::string& id) {
  for (std::size_t i = 0; i < ranks.size(); ++i) {
    if (ranks[i].toText() == id) return void(ranks.Remove(std::to_string(i)));
  }
}

// Writes it when it is another one; what was never there need not become nothing.
void Align(Player& player, const std::string& path, const Value& value) {
  const Value known = player.Get(path);
  if (value.isNothing()) {
    if (!known.isNothing()) player.Delete(path);
  } else if (known.toText() != value.toText()) {
    player.Set(path, value);
  }
}

}  // namespace

GuildBook::GuildBook(const std::string& folder, const platform::storage::Folder& content) {
  platform::storage::KeptFiles files{platform::storage::Folder(folder)};
  const auto take = [this](std::string_view text) {
    data_ = base::ParseJson(text);
    return data_["all"].isRecord();
  };
  using Found = platform::storage::KeptFiles::Found;
  const Found found = files.Read(kFile, take);
  if (found == Found::Whole) return;
  if (found == Found::Damaged) files.PutAside(kFile);
  const auto first = content.Read("server/guilds.json");
  if (first && take(first->view())) return;
  data_ = Value::Record({{"next", 1}, {"ranks", Value::List()}, {"all", Value::Record()}});
}

void GuildBook::Keep(const Value& draft) {
  if (!isChanged()) before_ = data_;
  data_ = draft;
}

void GuildBook::Undo() {
  if (isChanged()) data_ = before_;
  Settle();
}

platform::storage::KeptFiles::File GuildBook::file() const {
  return {kFile, base::WriteJson(data_).value()};
}

// ---- Who belongs where

Value GuildOf(const Value& book, const std::string& uid) { return GuildWith(book, "man", uid); }
Value GuildAskedBy(const Value& book, const std::string& uid) {
  return GuildWith(book, "apply", uid);
}

GuildJob JobOf(const Value& guild, const std::string& uid) {
  return static_cast<GuildJob>(guild["man"][MemberKey(uid)]["job"].toInt());
}

std::string LeaderOf(const Value& guild) {
  for (const auto& [key, member] : guild["man"].entries()) {
    if (member["job"].toInt() == kLeader) return std::string(key.substr(1));
  }
  return "";
}

std::vector<std::string> RanksOf(const Value& book) {
  std::vector<std::string> ranks;
  for (const Value& id : book["ranks"].items()) ranks.push_back(id.toText());
  const std::size_t fought = ranks.size();
  for (const std::string& id : book["all"].keys()) {
    if (std::find(ranks.begin(), ranks.begin() + fought, id) == ranks.begin() + fought) {
      ranks.push_back(id);
    }
  }
  const auto worth = [&](const std::string& id) {
    const Value& guild = book["all"][id];
    return std::tuple(guild["level"].toInt(), guild["man"].size(), guild["name"].toText());
  };
  std::sort(ranks.begin() + fought, ranks.end(),
            [&](const std::string& a, const std::string& b) { return worth(a) > worth(b); });
  return ranks;
}

// ---- Changes

void Withdraw(Value book, const std::string& uid) {
  Value(GuildAskedBy(book, uid)["apply"]).Remove(MemberKey(uid));
}

void Join(Value book, Value guild, const std::string& uid, GuildJob job) {
  Withdraw(book, uid);
  Value(guild["man"])
      .Set(MemberKey(uid), Value::Record({{"job", std::to_string(job)}, {"ctbt", 0}}));
}

void EndGuild(Value book, const std::string& id) {
  Value(book["all"]).Remove(id);
  RemoveRank(book["ranks"], id);
}

void TellGuild(Value guild, const std::string& time, const std::string& news) {
  if (!guild["log"].isList()) guild.Set("log", Value::List());
  Value log = guild["log"];
  log.Push(Value::List({time, news}));
  if (log.size() > kMostNews) log.Remove("0");
}

void Contribute(Value guild, const std::string& uid, const std::string& time, int gain,
                int experience) {
  Value member = guild["man"][MemberKey(uid)];
  if (!member.isRecord()) return;
  const bool sameDay = member["ctbt_time"].textOr("").starts_with(time.substr(0, 10));
  member.Set("ctbt_today", (sameDay ? member["ctbt_today"].toInt() : 0) + gain);
  member.Set("ctbt", member["ctbt"].toInt() + gain);
  member.Set("ctbt_time", time);
  guild.Set("exp", guild["exp"].toInt() + experience);
}

// ---- The player's own record

void AlignGuild(World& world, Player& player) {
  const Value& book = world.guilds.data();
  const std::string& uid = player.uid();
  const Value guild = GuildOf(book, uid);
  Align(player, "0.gang.id", guild["id"]);
  Align(player, "0.gang.apply", guild.isRecord() ? Value() : GuildAskedBy(book, uid)["id"]);
  // His guild has come among the best: does he want others to hear of it?
  const bool asks = guild["isNews"].toInt() == 1 && JobOf(guild, uid) == kLeader;
  if (asks || player.Get("0.gang.PBC").toInt() == 1) player.Set("0.gang.PBC", asks ? 1 : 0);

  const std::string day = player.Get("0.gang.day").textOr("");
  if (day.empty() || day == world.today()) return;
  player.Set("0.gang.gift", 0);
  player.Set("0.gang.day", world.today());
}

}  // namespace localserver
