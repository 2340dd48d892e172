// proxy_chat_room.h
// Tells the server whom the player follows and blocks. Its answer changes his record, which
// `UserData` reads.
#pragma once

#include "core/patterns/base_proxy.h"

namespace social {

class ProxyChatRoom : public core::BaseProxy {
 public:
  enum Act { kAdd, kRemove };
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::chatroom,
                                         core::ConstChatRoom::proxyChatroom};

  void Attention(const std::string& uid, Act act);
  void BlackList(const std::string& uid, Act act);
  // If the player is sure.
  void AskToBlock(const std::string& uid, const std::string& name);
};

}  // namespace social
