// proxy_game_set.h
// Speaks with the server about the player's profile and account. Who asked hears of it by a notice,
// for which see ConstGameSet in core/names.h; what has changed arrives in the player's record.
#pragma once

#include <string>

#include "core/patterns/base_proxy.h"
#include "platform/draw2d/texture/bitmap.h"

namespace shell {

class ProxyGameSet : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr int HeadSize = 128;  // pixels, of a head picture that players made themselves

  void ChangeNickName(const std::string& nickName);  // for diamonds
  void setNickName(const std::string& nickName);     // the first one: tells closeSetNickName
  void getRandomNickName(int sex);                   // tells nickNameGetOk with {nickName}

  void ChangeHeadSystem(int headId);
  void ChangeHeadCustom(const base::Ref<platform::draw2d::Bitmap>& picture);

  // Binds a guest to an address, or gives the account another password; a null `oldpassword` means
  // the first. Tells closeBoundEmail once the server has answered it.
  void bindingAndChange(const std::string& account, const std::string& password,
                        const base::Value& oldpassword);

  // The text on the settings page; none comes when there is trouble.
  void GetInformation(base::Callback<const std::string&> answer);

 private:
  void SendNickName(const std::string& nickName, base::Callback<const base::Value&> done);
};

}  // namespace shell
