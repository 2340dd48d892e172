// proxy_day_mission.h
// The missions' calls to the server. What they bring arrives in the player's record; the notice
// `getReward` {index} tells that a reward was handed out.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyDayMission : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  void getMissionReward(int index);
  void getAnotherBoy();
  void getGameWard();

 private:
  void Send(const base::Value& body, base::Callback<const base::Value&> done = {});
};

}  // namespace heroes
