// uc_ane.h
// Signs in by a session that the store's own server checks, and also with accounts of the game: the
// store asks whether they are good, and waits for the answer. A button floats above the game.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class UcAne : public Store {
 public:
  explicit UcAne(core::GameManager& game) : Store(game, "UcAne", "cn.uc.gamesdk.ane.UCGameSDK") {}

  void login() override { Call("login", {false, ""}); }
  void enterForumCenter() override { Call("enterUI", {"bbs"}); }
  void enterUserCenter() override { Call("enterUserCenter"); }
  void logout() override { Call("logout"); }
  void exit() override { Call("exitSDK"); }
  void setRoleData(const Value& role) override;

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  // `level` is {code, data} as JSON.
  void OnStatus(const std::string& code, const std::string& level) override;
  void OnLogin(const std::string& code);
  void Check();
  void CheckGameAccount(const Value& account);
};

}  // namespace channels
