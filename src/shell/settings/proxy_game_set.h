// proxy_game_set.h
// Speaks with the server about the player's profile. Who asked hears of it by a notice, for which
// see ConstGameSet in core/names.h.
#pragma once

#include <string>

#include "core/patterns/base_proxy.h"

namespace shell {

class ProxyGameSet : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  void ChangeNickName(const std::string& nickName);  // for diamonds
  void setNickName(const std::string& nickName);     // the first one: tells closeSetNickName
  void getRandomNickName(int sex);                   // tells nickNameGetOk with {nickName}

 private:
  void SendNickName(const std::string& nickName, base::Callback<const base::Value&> done);
};

}  // namespace shell
