// xyzs_ane.h
// Signs in without a check, and shows a tool bar for as long as the player is in.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class XyzsAne : public Store {
 public:
  explicit XyzsAne(core::GameManager& game) : Store(game, "XyzsAne", "XYAirApi") {}

  void login() override { Call("XYAutoLogin", {0}); }
  void enterForumCenter() override { Call("XYEnterAppBBS", {0}); }
  void enterUserCenter() override { Call("XYEnterUserCenter", {0}); }
  void logout() override { Call("XYLogout", {0}); }

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
};

}  // namespace channels
