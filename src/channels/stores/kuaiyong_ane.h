// kuaiyong_ane.h
// The store calls a delegate's methods, whose names arrive as codes. It never says whether
// something was paid, only that its payment screen was closed.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class KuaiyongAne : public Store {
 public:
  explicit KuaiyongAne(core::GameManager& game)
      : Store(game, "KuaiyongAne", "com.kuaiyong.sdk.KY_FlashSDK") {}

  void login() override { Call("showUserView"); }
  void enterUserCenter() override { Call("setUpUser"); }
  void logout() override { Call("userLogOut"); }

 private:
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
  void Check(const std::string& token);
};

}  // namespace channels
