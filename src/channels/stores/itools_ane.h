// itools_ane.h
// Tells of one login several times: each session is checked once. It never says that something was
// paid, only that it was not.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class ItoolsAne : public Store {
 public:
  explicit ItoolsAne(core::GameManager& game)
      : Store(game, "ItoolsAne", "com.oru.ane.itools.ANESDK") {}

  void login() override;
  void enterUserCenter() override { Call("showPlatform"); }
  void logout() override;

 private:
  void Prepare() override { PassOn("exiting", "logout"); }
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
  void OnLogin(const std::string& level);

  std::string session_;  // that of the last login; forgotten when the player goes or comes
};

}  // namespace channels
