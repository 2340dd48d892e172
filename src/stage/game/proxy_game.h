// proxy_game.h
// The way into a fight and out of it: asks the server for the ticket, which brings the hero's
// strength with it, opens the fight, hands in how it went for a reward, and leads back to where it
// was asked for.
//
//   GetProxy<ProxyGame>()->Start({.level = "level1", .upload = …});
#pragma once

#include <string>

#include "core/patterns/base_proxy.h"
#include "core/server/ask.h"
#include "world/fight_order.h"

namespace stage {

class ProxyGame : public core::BaseProxy {
 public:
  static constexpr core::ProxyName kName{core::ModuleConfige::game, core::ConstGame::proxyGame};
  using BaseProxy::BaseProxy;

  // Nothing happens while the server is asked about another one.
  void Start(world::FightOrder order);
  void Enter();  // the screen, which takes the order
  const world::FightOrder& order();

  // The reward, or nothing when there is none. "game" + `evtTypeGameOver` tells it, too.
  void GameComplete(const base::Value& result, base::Callback<const base::Value&> reward = {});
  void Close();

 private:
  void ReportFirstFight(bool ended);
  void AskTicket();
  void OnTicket(const core::Reply& reply);
  void PrepareMonsters(const base::Value& monsters);
  void FetchFiles(const base::Value& files);
  void OnResult(const core::Reply& reply);
  void AskAgain();
  void GiveReward(const base::Value& result);
  void LeadBack(const world::FightOrder& order);

  base::Handle<> exchange_;  // with the server, while one runs
  world::FightOrder order_;
  struct Ticket {
    std::string fight;
    double number = 0;
  } ticket_;                  // that was asked for and didn't come
  base::Value algorithmCfg_;  // how the result is to be signed
  base::Value gameResult_;    // that is being handed in
  base::Callback<const base::Value&> reward_;
};

}  // namespace stage
