// guild_desk.h
// One call about guilds: a draft of the book, the caller's guild in it, and what he may do there.
//
//   GuildDesk desk(call);
//   desk.Need(kElder);
//   desk.guild.Set("tip", text);
//   desk.Keep(costs);
#pragma once

#include "localserver/calls/call.h"

namespace localserver {

class GuildDesk {
 public:
  explicit GuildDesk(Call& call);

  base::Value book;
  base::Value guild;  // the caller's; none without one

  const std::string& me() const { return call_.player.uid(); }
  std::string MyName() const { return call_.world.NameOf(me()); }
  GuildJob job() const { return JobOf(guild, me()); }
  const base::Value& rules() const { return call_.world.tables.Get("gang"); }
  int Room(const base::Value& of) const;  // how many members it may have

  // Refuses who has no guild, or no such job in it.
  void Need(GuildJob least = kMember) const;
  // For its news.
  void Tell(const std::string& news) { TellGuild(guild, call_.world.nowText(), news); }

  // From now on the draft counts; only then the costs are taken.
  void Keep(const base::Value& costs = base::Value::List());
  // Gives the caller his guild as it is now.
  void Show();

 private:
  Call& call_;
};

// What a client shows of a guild; strangers read neither its notice nor its applications.
base::Value PictureOfGuild(World& world, const base::Value& guild, bool isMember);

}  // namespace localserver
