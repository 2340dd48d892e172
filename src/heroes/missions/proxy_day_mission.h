// proxy_day_mission.h
// The missions' calls to the server. What they bring arrives in the player's record; the notice
// `getReward` {index} tells others that a reward was handed out.
#pragma once

#include "core/patterns/base_proxy.h"

namespace heroes {

class ProxyDayMission : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::dayMission,
                                         core::ConstDayMission::proxyDayMission};
  using Answer = base::Callback<const core::Reply&>;

  void getMissionReward(int index, const Answer& answer = {});
  void getAnotherBoy();
  void getGameWard();
};

}  // namespace heroes
