// guest.h
// A guest at a game server inside this program, from the server list to his account. A picture is
// taken at once, so the page waits while the server answers.
#pragma once

#include <functional>
#include <string>

#include "core/game_manager.h"
#include "localserver/local_server.h"

namespace showroom {

class Guest {
 public:
  // `data`: where the server keeps its players.
  Guest(core::GameManager& game, const std::string& data);

  void SignIn();
  void Await(const std::function<bool()>& answered) const;

 private:
  void AskAccount();

  core::GameManager& game_;
  localserver::LocalServer server_;
};

}  // namespace showroom
