#include "guild/guild_room.h"

#include "core/module_parts.h"
#include "guild/cmd_gang.h"
#include "guild/gang.h"
#include "guild/proxy_gang.h"

namespace guild {

GuildRoom::GuildRoom(shell::Shell& shell) {
  shell.game.Module(core::ModuleConfige::gang)
      .Ui<Gang>(shell, writeLetter)
      .Command<CmdGang>(ConstGang::cmdGang)
      .Proxy<ProxyGang>(ConstGang::proxyGang);
}

}  // namespace guild
