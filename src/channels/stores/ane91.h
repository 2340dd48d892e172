// ane91.h
// Signs in without a check, tells its results as small XML texts, and signs out whenever a player
// leaves its pages in the middle of the game.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class Ane91 : public Store {
 public:
  explicit Ane91(core::GameManager& game)
      : Store(game, "Ane91", "com.nd.complatform.NdComPlatform") {}

  void login() override { Call("NdLogin", {0}); }
  void enterForumCenter() override { Call("NdEnterAppBBS", {0}); }
  void enterUserCenter() override { Call("NdEnterPlatform", {0}); }
  void logout() override { Call("NdLogout", {0}); }

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
};

}  // namespace channels
