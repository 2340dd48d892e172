// qihoo_ane.h
// Signs in by a token, whose player the store's own server names to both the store and the game. It
// can also share.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class QihooAne : public Store {
 public:
  explicit QihooAne(core::GameManager& game)
      : Store(game, "QihooAne", "com.oru.ane.qihoosocial.QihooSocialANE") {}

  void login() override;
  void enterForumCenter() override { Call("openBBS", {true}); }
  void logout() override { Call("logout"); }
  void exit() override { Call("exit"); }
  void weixinShare(std::string_view title, std::string_view text) override;

 private:
  void Prepare() override { Learn("com.oru.ane.qihoosocial.QihooConstants"); }
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
  void OnToken(const std::string& token);

  std::string token_, id_, name_;  // of the player who is signed in there
};

}  // namespace channels
