// haima_ane.h
// Signs in without a check, and sells by numbers of its own. It has no way to sign out.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class HaimaAne : public Store {
 public:
  explicit HaimaAne(core::GameManager& game)
      : Store(game, "HaimaAne", "com.oru.ane.haima.HaimaExtension") {}

  void login() override { Call("login"); }
  void logout() override { Report(ANE_LOGINOUT); }

 private:
  void Prepare() override { PassOn("invoke", "handlerOpenUrl"); }
  void Start() override;
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;
  bool isOldSystem() const;
};

}  // namespace channels
