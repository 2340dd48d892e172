// proxy_chat_room.h
// Tells the server whom the player follows and blocks. Its answer changes the player's record,
// which `UserData` watches.
#pragma once

#include "core/patterns/base_proxy.h"
#include "protocol/request.h"

namespace social {

class ProxyChatRoom : public core::BaseProxy {
 public:
  enum Act { kAdd, kRemove };
  using BaseProxy::BaseProxy;

  void Attention(const std::string& uid, Act act) { Send(core::Request::USER_ATTENTION, uid, act); }
  void BlackList(const std::string& uid, Act act) { Send(core::Request::USER_BLACKLIST, uid, act); }

 private:
  void Send(core::Request type, const std::string& uid, Act act);
};

}  // namespace social
