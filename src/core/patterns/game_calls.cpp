#include "core/patterns/game_calls.h"

#include "core/ground.h"
#include "core/server/statistics.h"

namespace core {

void GameCalls::AddNewPlayerCount(int id) { game.statistics.AddNewPlayerCount(id); }

int GameCalls::LoadUrl(net::Request request, net::Type type, net::CNet::Ok ok, net::CNet::Err err,
                       net::LoadOptions options) {
  return game.ground.net.LoadURL(std::move(request), type, std::move(ok), std::move(err),
                                 std::move(options));
}

int GameCalls::KillURL(int id) { return game.ground.net.KillURL(id); }

}  // namespace core
