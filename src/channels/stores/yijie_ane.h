// yijie_ane.h
// One door to many stores: it tells from which of them the player comes. The store itself asks its
// server whether a login is true.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class YijieAne : public Store {
 public:
  explicit YijieAne(core::GameManager& game)
      : Store(game, "YijieAne", "cn.snowfish.ganga.ane.SFOnlineHelper") {}

  void login() override { Call("login", {"Login"}); }
  void logout() override;
  void exit() override { Call("exitSDK"); }
  void setRoleData(const Value& role) override;
  void Forget() override;

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  // `level` is {code, data} as JSON.
  void OnStatus(const std::string& code, const std::string& level) override;

  void OnLogin(const Value& login);
  void OnChecked(const Value& reply);
  void OnExit(const Value& answer);
  // Is it one of the two names that this constant has had?
  bool IsCallback(const std::string& code, const char* name) const;

  std::string userName_, channelUserId_, token_;  // of the player who is signed in there
  std::string orderId_;                           // of the last purchase
  // The answers to checks have no name. They come in the order of the questions, and only the last
  // one speaks for the player above.
  int checks_ = 0;
  base::TimerHandle patience_;  // with the last check
};

}  // namespace channels
