// known_players.h
// Who has played on the selected server from this device, as the cookie remembers them.
#pragma once

#include "core/game_manager.h"

namespace shell {

struct KnownPlayers {
  explicit KnownPlayers(core::GameManager& game);

  // Records of the cookie; none when there is nobody. Of several guests only the latest can be sure
  // of his key.
  base::Value last, guest, account;
  // He has signed out, and this device knows two games.
  bool mayBeEither = false;
};

// The player signs out by himself: the device keeps what he is known by, as "card" in his record.
//   {name, head, level, stage}
void NoteSignOut(core::GameManager& game);
void NoteSignIn(core::GameManager& game);

}  // namespace shell
