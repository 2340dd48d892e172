// proxy_game_set.h
// Speaks with the server about the player's profile and account. What has changed arrives in his
// record; others than who asked hear of it by the notices of ConstGameSet in core/names.h.
#pragma once

#include <string>

#include "core/patterns/base_proxy.h"
#include "platform/draw2d/texture/bitmap.h"

namespace shell {

class ProxyGameSet : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::gameSet,
                                         core::ConstGameSet::proxyGameSet};
  static constexpr int HeadSize = 128;  // pixels, of a head picture that players made themselves

  void ChangeNickName(const std::string& nickName);  // for diamonds
  // The first one. Tells closeSetNickName when the server has taken it.
  void setNickName(const std::string& nickName, base::Callback<> taken = {});
  // Proposes one; tells nickNameGetOk with {nickName}.
  void getRandomNickName(int sex, base::Callback<const std::string&> answer = {});

  void ChangeHeadSystem(int headId);
  void ChangeHeadCustom(const base::Ref<platform::draw2d::Bitmap>& picture);

  // Binds a guest to an address, or gives the account another password; a null `oldpassword` means
  // the first. Tells closeBoundEmail once the server has answered it.
  void bindingAndChange(const std::string& account, const std::string& password,
                        const base::Value& oldpassword, base::Callback<> answered = {});

  // The text on the settings page; none comes when there is trouble.
  void GetInformation(base::Callback<const std::string&> answer);

 private:
  void Change(core::Request request, const base::Value& form, core::Text busy,
              base::Callback<> done = {});
};

}  // namespace shell
