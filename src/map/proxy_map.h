// proxy_map.h
// Speaks with the server for the map: sweeps, gifts, plays of activities, rankings, guilds. A
// callback is a function of data; it hears the answer, or a text when there is none. Each call is
// false when it lacks what it needs, and nothing is sent then.
#pragma once

#include "core/patterns/base_proxy.h"

namespace map {

using base::Value;

class ProxyMap : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  bool sendShare(const std::string& chapter);
  bool BuyFBTime(const Value& callBack);
  bool GetBang(const Value& payload, const Value& callBack);
  bool GoSweep(const Value& payload, const Value& callBack);
  // `mapType` 0: of a chapter, 1: of an activity.
  bool GetUserList(const std::string& group, const Value& callBack, int mapType = 0);
  // `kind` 0: for the best grade everywhere, 1: for having won everywhere. Activities have one gift.
  bool GetBestJudgeReword(const std::string& group, int mapType = 0, int kind = 0);

 private:
  struct Manner {
    const char* tip = nullptr;  // the text of the busy sign; null: there is none
    const char* answer = "returndata";
    bool tellsDamage = false, tellsSilence = false;  // to the callback, as a text
  };
  bool Send(core::Request request, const Value& payload, const Value& callBack, Manner manner);
  void OnReply(const Value& reply, const Value& callBack, const Manner& manner);
};

}  // namespace map
