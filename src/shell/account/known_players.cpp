#include "shell/account/known_players.h"

#include <algorithm>

#include "base/codec/codec.h"
#include "core/ground.h"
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

int HighestLevel(const Value& roles) {
  int highest = 0;
  for (const auto& [name, role] : roles.entries()) {
    highest = std::max(highest, role["level"].toInt());
  }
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
  const auto keep = [&cookie](const Value&, const Value& parts) {
    const Value& own = parts[0];
    Value(cookie.userCookie())
        .Set("card", Value::Record({{"name", base::DecodeBase64(own["nickName"].textOr(""))},
                                    {"head", own["headPic"].toInt()},
                                    {"level", HighestLevel(parts[1])},
                                    {"stage", StageOf(parts[2])}}));
  };
  game.GetUsrData({"4", "1.roles", "7.war"}, {&game, keep});
  cookie.baseCookie().Set(kSignedOut, true);
  cookie.FlushCookie();
}

void NoteSignIn(core::GameManager& game) { game.ground.cookie.baseCookie().Remove(kSignedOut); }

}  // namespace shell
