// pp_ane.h
// Signs in by a token that the store's own server knows, and sells. Its centre is also its forum.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class PpAne : public Store {
 public:
  explicit PpAne(core::GameManager& game) : Store(game, "PpAne", "PPAne") {}

  void login() override { Call("showLoginView"); }
  void enterForumCenter() override { Call("showCenterView"); }
  void enterUserCenter() override { Call("showCenterView"); }
  void logout() override { Call("logout", {0}); }

 private:
  void Prepare() override;
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
  void Check(const std::string& token);
  bool isPaid(const std::string& code) const;
};

}  // namespace channels
