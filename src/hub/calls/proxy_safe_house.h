// proxy_safe_house.h
// The hub's calls to the server. What they change comes back as changes of the player's record; the
// two that fetch data for a practice fight answer by notices, for which see ConstSafeHouse.
#pragma once

#include "core/patterns/base_proxy.h"

namespace hub {

class ProxySafeHouse : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  void FillLife();      // all stamina, for diamonds
  void offlineAward();  // what was earned while the player was away
  void ReportWartime(int seconds);

  // Each is answered once, with nothing when something went wrong: {result} and {danmu}.
  void fightData(const std::string& roleId);
  void danmuData(const std::string& gameId, int count = 20);

 private:
  void Send(core::Request type, const base::Value& payload);
  void OnReply(const base::Value& reply);
  void OnFightData(const base::Value& reply);
  void OnDanmuData(const base::Value& reply);
};

}  // namespace hub
