// guild_fights.h
// Fights of guilds against each other: a challenge in the other one's hall, or for its place in the
// ranking. Their diamonds are taken with the ticket.
#pragma once

#include "localserver/calls/call.h"
#include "localserver/players/fights.h"

namespace localserver {

// Refuses who may not fight; counts the fight and gives the diamonds that were paid.
int BeginGuildFight(Call& call, const Fight& fight);
// What it brings to the member and his guild, noted in `result` with the other rewards. Whoever has
// left meanwhile brings nothing home to it.
void WinGuildFight(Call& call, const Fight& fight, const base::Value& ticket, base::Value result);

}  // namespace localserver
