#include "channels/stores/itools_ane.h"

#include "base/codec/json.h"
#include "base/text/text.h"

namespace channels {

void ItoolsAne::Start() {
  Call("initSDK", {setting("AppID"), setting("AppKey"), true, true, true, true});
  Report(ANE_INIT_SUCESS);
}

void ItoolsAne::login() {
  session_.clear();
  Call("login");
}

void ItoolsAne::logout() {
  session_.clear();
  Call("logout", {0});
}

void ItoolsAne::Buy(const Value& item, const std::string& orderId) {
  Call("pay", {item["curName"], item["price"].toNumber(), orderId});
}

void ItoolsAne::OnStatus(const std::string& code, const std::string& level) {
  if (code == "login" || code == "register") return OnLogin(level);
  if (code == "Logout") session_.clear();
  ReportAs(code, {{"closed", ANE_UI_CLOSE},
                  {"Logout", ANE_LOGINOUT},
                  {"payClosed", ANE_PAY_CLOSE},
                  {"payFail", ANE_PAY_FAIL}});
}

// "id//name//session"
void ItoolsAne::OnLogin(const std::string& level) {
  const auto parts = base::Split(level, "//");
  if (parts.size() < 3 || (parts[2] == session_ && !session_.empty())) return;
  session_ = parts[2];
  const Value player =
      Value::Record({{"uin", parts[0]}, {"session", session_}, {"userName", parts[1]}});
  CheckLogin(session_, {.address = setting("userURL") + "?sessionid=" + Joined(session_)},
             [this, player](const std::string& text) {
               const bool good = base::ParseJson(text)["status"].text() == "success";
               good ? Report(ANE_LOGIN_SUCESS, player) : Report(ANE_LOGIN_FAIL);
             });
}

}  // namespace channels
