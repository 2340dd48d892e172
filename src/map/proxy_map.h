// proxy_map.h
// Speaks with the server for the map: sweeps, gifts, plays of activities, rankings, guilds. What
// changes for the player arrives in his record. Nothing is sent for no chapter, hero or guild.
#pragma once

#include "core/patterns/base_proxy.h"
#include "core/server/ask.h"

namespace map {

class ProxyMap : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::map, core::ConstMap::proxyMap};
  using Answer = base::Callback<const core::Reply&>;

  void sendShare(const std::string& chapter);
  void BuyFBTime(const Answer& answer = {});
  void GetBang(const std::string& guild, const Answer& answer = {});
  // The reward stands in "returndataNew".
  void GoSweep(const std::string& hero, const std::string& chapter, const std::string& stage,
               const Answer& answer = {});
  // `mapType` 0: of a chapter, 1: of an activity.
  void GetUserList(const std::string& group, const Answer& answer = {}, int mapType = 0);
  // A chapter has two gifts, an activity one.
  enum Gift { ForBestGrades, ForWinning };  // everywhere
  void GetBestJudgeReword(const std::string& group, int mapType = 0, int gift = ForBestGrades);

 private:
  // `busy`: the text beside the busy sign, by its key.
  void Send(core::Request request, const base::Value& form, const char* busy,
            const Answer& answer = {});
};

}  // namespace map
