// zfb_ane.h
// A wallet: it sells, and signs nobody in. On the desktop a page of the web takes its place, which
// reports nothing; the wallet itself is on phones only.
#pragma once

#include "channels/stores/store.h"

namespace channels {

class ZfbAne : public Store {
 public:
  explicit ZfbAne(core::GameManager& game) : Store(game, "ZfbAne", "com.oru.ane.zfb.AlipayANE") {}

  void login() override { Call("showUserView"); }
  void pay(const Value& payObject) override;

 private:
  bool needsExtension() const override { return false; }
  void Prepare() override { PassOn("invoke", "AlipayURLHandle_JustIOS"); }
  void Start() override { Report(ANE_INIT_SUCESS); }
  void Buy(const Value& item, const std::string& orderId) override;
  void OnStatus(const std::string& code, const std::string& level) override;

  bool isZFBInit_ = false;
};

}  // namespace channels
