// ane91.h
// Signs in without a check, tells its results as small XML texts, and signs out whenever a player
// leaves one of its pages, but for that of the sign-in.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class Ane91 : public Store {
 public:
  explicit Ane91(core::GameManager& game)
      : Store(game, "Ane91", "com.nd.complatform.NdComPlatform") {}

  void login() override { Ask("NdLogin"); }
  void enterForumCenter() override { Ask("NdEnterAppBBS"); }
  void enterUserCenter() override { Ask("NdEnterPlatform"); }
  void logout() override { Ask("NdLogout"); }

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;

  // Calls the store, and remembers whether that opens the page of the sign-in.
  void Ask(core::Text wish, std::initializer_list<Value> arguments = {0});

  bool signsIn_ = false;  // the page of the sign-in is open
};

}  // namespace channels
