// anzhi_ane.h
// Signs in, sells, and floats an icon above the game.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class AnzhiAne : public Store {
 public:
  explicit AnzhiAne(core::GameManager& game)
      : Store(game, "AnzhiAne", "com.oru.ane.anzhi.AnzhiExtension") {}

  void login() override { Call("login", {true}); }
  void enterUserCenter() override { Call("viewUserInfo"); }
  void logout() override { Call("logout"); }
  void exit() override { Report(ANE_EXIT_NO); }

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
};

}  // namespace channels
