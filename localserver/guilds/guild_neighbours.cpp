// What the invented neighbours do of themselves, so that nobody stands in an empty hall: they let
// players in, come to those who open a guild of their own, and bring something every day.
#include <fmt/format.h>

#include <algorithm>

#include "common/rules/activity_rules.h"
#include "localserver/calls/call.h"

namespace localserver {

using base::Value;

namespace {

constexpr std::int64_t kMinute = 60'000, kDay = 24 * 60 * kMinute;

class Neighbourhood {
 public:
  Neighbourhood(World& world, const Player& caller)
      : world_(world), caller_(caller), book_(world.guilds.Draft()) {}

  void Act() {
    AnswerCaller();
    for (const Value& guild : book_["all"].items()) Visit(guild);
    if (book_["day"].textOr("") != world_.today()) LiveADay();
    if (!changed_) return;
    world_.guilds.Keep(book_);
    world_.Keep();
  }

 private:
  bool isNeighbour(const std::string& uid) const { return world_.neighbours[uid].isRecord(); }
  int Room(const Value& guild) const {
    const Value& room = world_.tables.Get("gang")["totleNum"];
    return common::EntryByLevel(room, guild["level"].toInt()).toInt();
  }
  void Tell(const Value& guild, const std::string& news) {
    TellGuild(guild, world_.nowText(), news);
    changed_ = true;
  }

  // He has asked to be let in, and their leader reads it now.
  void AnswerCaller() {
    const Value guild = GuildAskedBy(book_, caller_.uid());
    if (!guild.isRecord() || !isNeighbour(LeaderOf(guild))) return;
    if (int(guild["man"].size()) >= Room(guild)) {
      Withdraw(book_, caller_.uid());
      changed_ = true;
      return;
    }
    Join(book_, guild, caller_.uid(), kMember);
    Tell(guild, world_.NameOf(caller_.uid()) + " 住进来了");
  }

  // Two ask in the first minutes of a new guild, then one a day until it is half full.
  void Visit(Value guild) {
    constexpr const char* kWords[] = {"我会修灯泡，也很能吃。让我住进来吧！", "听说你们这里有热汤面？",
                                      "我睡得很轻，适合看门。", "搬家太累了，收留我吧。"};
    constexpr int kFirst = 2;
    const double founded = guild["founded"].numberOr(0);
    if (founded <= 0) return;
    const int came = guild["visitors"].toInt();
    const std::int64_t due = came < kFirst ? (came + 1) * kMinute : (came - kFirst + 1) * kDay;
    const int wanted = int(guild["man"].size() + guild["apply"].size());
    if (double(world_.now()) < founded + double(due) || wanted >= Room(guild) / 2) return;
    const std::string who = Homeless();
    if (who.empty()) return;
    Value(guild["apply"])
        .Set(MemberKey(who), Value::Record({{"at", world_.nowText()},
                                            {"apMsg", kWords[came % std::size(kWords)]}}));
    guild.Set("visitors", came + 1);
    changed_ = true;
  }
  std::string Homeless() const {
    for (const std::string& uid : world_.neighbours.keys()) {
      if (!GuildOf(book_, uid).isRecord() && !GuildAskedBy(book_, uid).isRecord()) return uid;
    }
    return "";
  }

  void LiveADay() {
    book_.Set("day", world_.today());
    changed_ = true;
    for (const Value& guild : book_["all"].items()) {
      for (const std::string& key : guild["man"].keys()) {
        if (isNeighbour(key.substr(1))) Bring(guild, key.substr(1));
      }
      if (isNeighbour(LeaderOf(guild))) Grow(guild);
    }
  }
  void Bring(const Value& guild, const std::string& uid) {
    constexpr struct {
      const char* what;
      int gain;
    } kWays[] = {{"凑了点零钱", 10}, {"端来一碗热汤面", 20}, {"踢馆赢了一场", 20}};
    const auto& [what, gain] = kWays[world_.random.below(int(std::size(kWays)))];
    Contribute(guild, uid, world_.nowText(), gain, gain);
    Tell(guild, fmt::format("{} {}，联盟经验+{}", world_.NameOf(uid), what, gain));
  }
  void Grow(Value guild) {
    const Value& needed = world_.tables.Get("gang")["expArr"];
    const int level = guild["level"].toInt(), owned = guild["exp"].toInt();
    if (level + 1 >= int(needed.size()) || owned < needed[level].toInt()) return;
    guild.Set("exp", owned - needed[level].toInt());
    guild.Set("level", level + 1);
    Tell(guild, fmt::format("联盟升到了{}级，现在能住下{}个人", level + 2, Room(guild)));
  }

  World& world_;
  const Player& caller_;
  Value book_;
  bool changed_ = false;
};

}  // namespace

void LetNeighboursAct(World& world, const Player& caller) {
  try {
    Neighbourhood(world, caller).Act();
  } catch (const Refusal&) {
    world.Undo();  // the disk is full: they try again later, and the heartbeat goes on
  }
}

}  // namespace localserver
