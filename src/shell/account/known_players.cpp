#include "shell/account/known_players.h"

#include <algorithm>

#include "core/ground.h"
#include "core/player/player.h"
#include "net/files/cookie.h"
#include "net/server_list.h"

namespace shell {

using base::Value;

namespace {

constexpr char kSignedOut[] = "signedOut";

// The stage that he has won last, as the map calls it; "" before the first one.
std::string StageOf(const Value& war) {
  const int group = war["now_g"].intOr(-1), instance = war["now_i"].intOr(-1);
  if (group < 0 || instance < 0) return "";
  return std::to_string(group + 1) + "-" + std::to_string(instance + 1);
}

int HighestLevel(const core::Player& player) {
  int highest = 0;
  for (const core::Hero& hero : player.heroes.all()) highest = std::max(highest, hero.level);
  return highest + 1;
}

}  // namespace

KnownPlayers::KnownPlayers(core::GameManager& game) {
  const net::Cookie& cookie = game.ground.cookie;
  const auto& server = game.ground.servers.sltServer();
  if (!server) return;
  const auto isHere = [&ids = server->idArr](const Value& player) {
    return std::ranges::find(ids, player["serverid"].text()) != ids.end();
  };
  for (const Value& player : cookie.usrsArr().items()) {
    if (!isHere(player)) continue;
    last = player;
    Value& first = player["account"].textOr("").empty() ? guest : account;
    if (first.isNone()) first = player;
  }
  if (const Value latest = cookie.getLastLoginInfo(); isHere(latest)) last = latest;
  const bool signedOut = cookie.baseCookie()[kSignedOut].toBool();
  mayBeEither = signedOut && guest.isRecord() && account.isRecord();
}

void NoteSignOut(core::GameManager& game) {
  net::Cookie& cookie = game.ground.cookie;
  const core::Player& player = game.player;
  Value(cookie.userCookie())
      .Set("card", Value::Record({{"name", player.profile.name()},
                                  {"head", player.profile.head().picture},
                                  {"level", HighestLevel(player)},
                                  {"stage", StageOf(player.progress.ticket())}}));
  cookie.baseCookie().Set(kSignedOut, true);
  cookie.FlushCookie();
}

void NoteSignIn(core::GameManager& game) { game.ground.cookie.baseCookie().Remove(kSignedOut); }

}  // namespace shell
