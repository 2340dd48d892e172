/*
 * Signs a guest in at a game server that runs within the program. SignIn points the server list at
 * that server's address, takes the default server and then a line, and AskAccount posts for a
 * session whose reply fills in the uid. These steps hang on callbacks, so SignIn blocks in Await
 * until the uid has come.
 */
#include "showroom/game/guest.h"

#include <chrono>
#include <thread>

#include "core/ground.h"
#include "core/server/game_server.h"
#include "net/server_list.h"
#include "platform/app/application.h"
#include "protocol/constants.h"

namespace showroom {

using base::Value;

Guest::Guest(core::GameManager& game, const std::string& data)
    : game_(game),
      server_({.data = data, .content = platform::storage::Files::UsualPlaces().application}) {}

void Guest::SignIn() {
  net::ServerList& servers = game_.ground.servers;
  servers.SetUrlArr({server_.address() + std::string(protocol::kServerList)});
  servers.refreshList({&game_, [this, &servers](bool) {
                         servers.SetSltServer(servers.GetDefaultServer());
                         servers.SltLine({&game_, [this](bool found) {
                                            if (found) AskAccount();
                                          }});
                       }});
  Await([this] { return !game_.session.uid.empty(); });
}

void Guest::AskAccount() {
  const auto ok = [this](const Value& raw, const net::Request&) {
    const Value reply = core::GameServer::PhpParse(raw);
    game_.SetCurUsr(reply["uid"][0].textOr(""), reply["session"][0].textOr(""));
  };
  const auto err = [this](const std::string& error, const net::Request&) { game_.AddMsg(error); };
  game_.ground.net.LoadURL({.address = game_.ground.servers.sltServer()->getSessionUrl,
                            .method = platform::net::Method::Post,
                            .form = {{"maccode", "showroom"}}},
                           net::TYPE_BINARY, {&game_, ok}, {&game_, err});
}

// Runs what is due on the clock between naps, so callbacks can arrive while the caller blocks.
// After 5000 rounds, five seconds or more, it returns without a word: a failed sign-in shows only
// in a uid that is still empty.
void Guest::Await(const std::function<bool()>& answered) const {
  for (int ms = 0; !answered() && ms < 5000; ++ms) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    game_.ground.app.time.clock.RunDue();
  }
}

}  // namespace showroom
