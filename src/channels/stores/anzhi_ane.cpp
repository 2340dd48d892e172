#include "channels/stores/anzhi_ane.h"

#include "base/codec/json.h"

namespace channels {

void AnzhiAne::Prepare() {
  PassOn("exiting", "destroyFloaticon");
  PassOn("deactivate", "dismissFloaticon");
  PassOn("activate", "showFloaticon");
}

void AnzhiAne::Start() {
  Call("init", {setting("AppKey"), setting("AppSecret"), setting("AppName"), 0, "Anzhi", false});
}

void AnzhiAne::Buy(const Value& item, const std::string& orderId) {
  Call("pay", {orderId, item["price"].toNumber(), setting("AppName")});
}

void AnzhiAne::OnStatus(const std::string& code, const std::string& level) {
  if (code == "key_pay") {
    const Value result = base::ParseJson(level);
    if (result.isNothing()) return Report(ANE_PAY_CLOSE);
    const int told = result["code"].toInt();
    return Report(told == 200 || told == 201 ? ANE_PAY_SUCESS : ANE_PAY_FAIL);
  }
  if (code == "key_login_sucess") {
    const Value player = base::ParseJson(level);
    if (player.isNothing()) return Report(ANE_LOGIN_FAIL);
    return Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", player["uid"]}}));
  }
  ReportAs(code, {{"ininSdkCallcack", ANE_INIT_SUCESS},
                  {"keybackCall", ANE_UI_CLOSE},
                  {"key_logout", ANE_LOGINOUT},
                  {"key_login_failed", ANE_LOGIN_FAIL}});
}

}  // namespace channels
