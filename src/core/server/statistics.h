// statistics.h
// Counts how far players get. Nobody waits for an answer.
#pragma once

#include <string>

#include "base/numbers/random.h"
#include "core/server/game_server.h"
#include "net/files/cookie.h"

namespace core {

class Statistics {
 public:
  Statistics(GameServer& server, net::CNet& net, net::Cookie& cookie, device::Equipment& equipment,
             const Session& session, const Configuration& configuration, base::Random& random);

  // Where `CountPreLogin` sends to, with "/" at the end; empty: nowhere.
  std::string host;

  void Count(int id);          // by a game call
  void CountPreLogin(int id);  // also before signing in
  // A step of the first run after installing; each counts once.
  void AddNewPlayerCount(int id);

 private:
  bool FindFirstRun();  // and marks the store: the next run is a later one

  GameServer& server_;
  net::CNet& net_;
  net::Cookie& cookie_;
  device::Equipment& equipment_;
  const Session& session_;
  const Configuration& configuration_;
  base::Random& random_;
  int countType_ = -1;  // unknown, 0 first run, 1 later
};

}  // namespace core
