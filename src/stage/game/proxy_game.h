// proxy_game.h
// Speaks with the server about a fight: asks for the ticket, which brings the hero's strength with
// it, and hands in the result, which brings the reward.
#pragma once

#include <optional>
#include <string>

#include "core/patterns/base_proxy.h"

namespace stage {

class ProxyGame : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // Comments and ticket; tells "game" + `cmdDoGame` when the fight may begin, or `cmdCloseGame`.
  void GameRequest(const base::Value& upload, const base::Value& local);
  // Tells "game" + `evtTypeGameOver` {type, result}.
  void GameComplete(const base::Value& result);
  // The first fight of a new player began, or ended.
  void SaveFirstGameState(bool ended);

 private:
  bool BeginExchange();
  void AskTicket();
  void OnTicket(const base::Value& reply);
  void PrepareMonsters(const base::Value& monsters);
  void OnResult(const base::Value& reply);
  void OnResultLost();
  void SetGameResult(const base::Value& result);
  void Tell(std::string_view order);
  // The reply's acts may have led back to the title.
  bool isSignedOut() const { return curState() == core::STATE_LOGIN; }

  std::optional<std::string> exchange_;  // the sign-in of the one that runs
  base::Value upload_, danmu_;
  base::Value algorithmCfg_;  // how the result is to be signed
  base::Value gameResult_;    // that is being handed in
};

}  // namespace stage
