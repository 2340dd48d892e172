// store.h
// What the wrappers of all stores share. What remains of a wrapper are its tables and its calls:
//
//   class HaimaAne : public Store {
//    public:
//     explicit HaimaAne(core::GameManager& game)
//         : Store(game, "HaimaAne", "com.oru.ane.haima.HaimaExtension") {}
//     void login() override { Call("login"); }
//
//    private:
//     void Prepare() override { PassOn("invoke", "handlerOpenUrl"); }
//     void Start() override {
//       Call("init", {config()["AppID"], config()["AppKey"]});
//       Report(ANE_INIT_SUCESS);  // or later, when the store says so
//     }
//     void Buy(const Value& item, const std::string& order) override {
//       Call("pay", {order, item["price"]});
//     }
//     void OnStatus(const std::string& code, const std::string& level) override {
//       if (code == "IPAY_LOGIN_SUCCESS") {
//         return Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", level}}));
//       }
//       ReportAs(code, {{"IPAY_LOGIN_FAIL", ANE_LOGIN_FAIL}, {"IPAY_PAYMENT_FAILED",
//       ANE_PAY_FAIL}});
//     }
//   };
//
// Its row in `ane_api.cpp` brings it into the game, a scripted extension plays the store in tests.
//
// All stores speak by `StatusEvent`, whatever their own way:
//
//   status events        as they are
//   typed callbacks      the callback's type; {code, data} as JSON
//   event classes        the event's type; its `typeEvent`
//   calls of a delegate  the method; its first text
//   transactions         the event's type; {transactions} as JSON
//
// Classes of a store that only hold constants are extensions under their own names (`Learn`).
#pragma once

#include "channels/iane.h"
#include "channels/stores/order_id.h"
#include "core/game_manager.h"
#include "platform/native/extension.h"

namespace channels {

class Store : public IAne {
 public:
  // `extension`: the store's main class.
  Store(core::GameManager& game, core::Text aneName, core::Text extension);

  core::Text aneName() const final { return aneName_; }
  bool isHere() const final { return extension_ || !needsExtension(); }
  void initSDK(const base::Value& config) final;
  // Fetches an order id, and then buys.
  void pay(const base::Value& payObject) override;
  void Forget() override;

 protected:
  using Value = base::Value;

  // ---- What a wrapper fills in

  // Once, when the store's extension has been found: the place for `PassOn` and constants.
  virtual void Prepare() {}
  // Each time the store is to be made ready. Whoever has no "ready" of his own reports it here.
  virtual void Start() = 0;
  virtual void Buy(const Value& /*item*/, const std::string& /*orderId*/) {}
  virtual void OnStatus(const std::string& code, const std::string& level) = 0;
  // The wallet of one channel is used for payments only, and may be missing before.
  virtual bool needsExtension() const { return true; }

  // ---- What it uses

  const Value& config() const { return config_; }
  std::string setting(std::string_view name) const { return config_[name].textOr(""); }

  // Asks the store. A failure is thrown by the function's name alone, since the store's own text
  // may quote tokens. In what the game has asked for it then counts as the failure that fits: of
  // `login` as a failed login, of `Buy` as a failed payment.
  Value Call(core::Text function, std::initializer_list<Value> arguments = {});
  // The same for small things that may fail without changing anything; a failure gives none.
  Value Try(core::Text function, std::initializer_list<Value> arguments = {});
  // When the application's life says so ("activate", "deactivate", "exiting"), the store is told by
  // this function; after "invoke" (on phones, another program has opened this one) with the first
  // argument, if there is one.
  void PassOn(const char* event, core::Text function);

  // Classes of the store that only hold constants, for `Prepare`. A store that has them is
  // understood by the names of these constants; a code that is none of them means nothing.
  void Learn(core::Text className);
  Value Constant(core::Text name) const;
  bool Is(std::string_view code, core::Text name) const;

  void Report(core::Text outcome, Value data = {});
  struct Row {
    core::Text code, outcome;
  };
  // By a table of the store's codes; others say nothing.
  void ReportAs(std::string_view code, std::initializer_list<Row> table);

  // Whether a login is true is told by the store's own server. `proof` is what it looks at, with it
  // the login fails when it is empty, and also without a good answer in 10 s. A new question ends
  // the one before it. An address without a scheme stands behind the server line.
  using Reply = std::function<void(const std::string& reply)>;
  void CheckLogin(const std::string& proof, platform::net::Request request, Reply reply);

  // Empty when it is not safe enough for a token.
  std::string SafeAddressOf(std::string_view address) const;
  // For values that are joined to an address: escapes only what would end them.
  static std::string Joined(std::string_view value);
  static int Hundredths(const Value& price);

  core::GameManager& game;

 private:
  void OnEvent(base::Event& event);

  const core::Text aneName_, extensionName_;
  base::Ref<platform::native::Extension> extension_;
  std::vector<base::Ref<platform::native::Extension>> constants_;  // empty ones are not here
  Value config_;
  OrderId order_;
  base::Handle<> checking_;
};

}  // namespace channels
