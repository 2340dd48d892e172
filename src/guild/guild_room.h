// guild_room.h
// Enters the guild into the game's modules. Made once, after the shell; the hub's door opens with it.
#pragma once

#include "guild/desk.h"

namespace guild {

class GuildRoom {
 public:
  explicit GuildRoom(shell::Shell& shell);

  WriteLetter writeLetter;  // the mail's dialog
};

}  // namespace guild
