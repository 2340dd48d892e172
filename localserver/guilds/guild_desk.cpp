#include "localserver/guilds/guild_desk.h"

#include "common/rules/activity_rules.h"
#include "localserver/players/goods.h"

namespace localserver {

using base::Value;

GuildDesk::GuildDesk(Call& call)
    : book(call.world.guilds.Draft()), guild(GuildOf(book, call.player.uid())), call_(call) {}

int GuildDesk::Room(const Value& of) const {
  return common::EntryByLevel(rules()["totleNum"], of["level"].toInt()).toInt();
}

void GuildDesk::Need(GuildJob least) const {
  if (!guild.isRecord()) throw Refusal("你还没有联盟。");
  if (job() >= least) return;
  throw Refusal(least == kLeader ? "只有帮主才能这样做。" : "只有帮主和长老才能这样做。");
}

void GuildDesk::Keep(const Value& costs) {
  CheckCosts(call_.player, costs);
  call_.world.guilds.Keep(book);
  Pay(call_.player, costs);
}

void GuildDesk::Show() {
  call_.returndata().Set("bang_obj", PictureOfGuild(call_.world, guild, true));
}

Value PictureOfGuild(World& world, const Value& guild, bool isMember) {
  Value all =
      Value::Record({{"mastname", world.NameOf(LeaderOf(guild))}, {"num", guild["man"].size()}});
  for (const char* key : {"name", "level", "pic", "info"}) all.Set(key, guild[key]);
  Value picture = Value::Record({{"all", all}, {"man", guild["man"].Clone()}});
  if (!isMember) return picture;
  picture.Set("sel",
              Value::Record({{"exp", guild["exp"].toInt()}, {"tip", guild["tip"].textOr("")}}));
  for (const char* key : {"apply", "record", "pwstime"}) {
    picture.Set(key, guild[key].isRecord() ? guild[key].Clone() : Value::Record());
  }
  return picture;
}

}  // namespace localserver
