// base_proxy.h
// The base of every proxy, with the game calls.
//
//   void ProxyMap::BuyPlays() {
//     Ask(Request::BUY_PLAYS, Value::Record(), {this, &ProxyMap::OnPlays}, {.tip = "…"});
//   }
#pragma once

#include <optional>

#include "core/patterns/game_calls.h"
#include "core/server/game_server.h"

namespace core {

struct AskOptions {
  std::optional<std::string> tip = {};  // the busy sign is shown meanwhile, with this text
  std::uint32_t tipColour = kTipColour;  // of the layer below it; 0: none is seen
  base::Callback<> failed = {};
};

class BaseProxy : public CProxy, protected GameCalls {
 public:
  explicit BaseProxy(GameManager& game) : GameCalls(game) {}

 protected:
  // A call with the usual care: tells the player what went wrong, carries out the reply's updates
  // and acts, and then gives the whole reply to `done`. `failed` is called after the player was
  // told.
  int Ask(Request type, const base::Value& info, base::Callback<const base::Value&> done,
          AskOptions options = {});
  // The same care for a reply at hand: the reply, or null when the player was told of an error.
  base::Value TakeReply(const base::Value& raw);

  // A call whose reply the module treats by rules of its own. `done` gets it as it is, null when it
  // is damaged; `failed` is called when none came. Neither tells the player anything.
  //
  //   void ProxyBag::OnReply(const Value& reply) {
  //     ReturnUpdata(reply["update"]);
  //     ReturnAct(reply["act"]);
  //   }
  int Call(Request type, const base::Value& info, base::Callback<const base::Value&> done,
           AskOptions options = {});

  // The parts of both. See game_server.h.
  int ServerInterface(Request type, const base::Value& info, GameServer::Ok ok,
                      GameServer::Err err) {
    return game.server.ServerInterface(type, info, std::move(ok), std::move(err));
  }
  static base::Value PhpParse(const base::Value& reply) { return GameServer::PhpParse(reply); }
  void ReturnUpdata(const base::Value& update) { game.server.ReturnUpdata(update); }
  void ReturnAct(const base::Value& act) { game.server.ReturnAct(act); }

 private:
  int Send(Request type, const base::Value& info, base::Callback<const base::Value&> answered,
           AskOptions options);
};

}  // namespace core
