// proxy_safe_house.h
// The hub's calls to the server. What they change comes back as changes of the player's record.
#pragma once

#include "core/patterns/base_proxy.h"

namespace hub {

class ProxySafeHouse : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::safehouse,
                                         core::ConstSafeHouse::proxySafeHouse};

  void FillLife();      // all stamina, for diamonds
  void offlineAward();  // what was earned while the player was away
  void ReportWartime(int seconds);

  // For a practice fight: what the server adds to the stage, and its comments. Each is answered
  // once, with nothing when something went wrong; "safehouse" + `proxyFightData` {result} and
  // `proxyDanmuData` {danmu} tell others of it.
  using Answer = base::Callback<const base::Value&>;
  void fightData(const std::string& roleId, const Answer& answer = {});
  void danmuData(const std::string& gameId, const Answer& answer = {});
};

}  // namespace hub
