#include "channels/stores/pp_ane.h"

#include "base/codec/json.h"

namespace channels {

void PpAne::Prepare() {
  for (const char* holder :
       {"ppEvents.PPClosePageViewEvent", "ppEvents.PPCloseWebViewEvent", "ppEvents.PPLoginEvent",
        "ppEvents.PPLogOffEvent", "ppEvents.PPPayEvent", "ppEvents.PPVerifyingUpdatePassEvent",
        "PPAppConfig"}) {
    Learn(holder);
  }
  PassOn("invoke", "alixPayResult");
}

void PpAne::Start() {
  Call("initSDKPlatform", {setting("AppID"), setting("AppKey"), 10, true, true, true, true,
                           "关闭充值提示语", true, true, true, true});
  Report(ANE_INIT_SUCESS);
}

void PpAne::Buy(const Value& item, const std::string& orderId) {
  Call("exchangeGoods", {base::FixedText(item["price"].toNumber(), 2), orderId, item["curName"],
                         "0", item["serverID"]});
}

void PpAne::OnStatus(const std::string& code, const std::string& level) {
  if (Is(code, "PP_LOGIN_EVENT")) return Check(level);
  if (Is(code, "PP_PAY_EVENT")) return Report(isPaid(level) ? ANE_PAY_SUCESS : ANE_PAY_FAIL);
  if (Is(code, "PP_VERIFYINGUPDATEPASS_EVENT")) return login();
  ReportAs(code, {{"PP_LOGOFF_EVENT", ANE_LOGINOUT},
                  {"PP_CLOSEPAGEVIEW_EVENT", ANE_UI_CLOSE},
                  {"PP_CLOSEWEBVIEW_EVENT", ANE_UI_CLOSE}});
}

// The code for "paid" may be 0, which is also what a text without a number in it reads as.
bool PpAne::isPaid(const std::string& code) const {
  const Value paid = Constant("PPPayResultCodeSucceed");
  return !code.empty() && !paid.isNothing() && base::TextToNumber(code) == paid.toNumber();
}

void PpAne::Check(const std::string& token) {
  Try("getUserInfoSecurity");
  CheckLogin(
      token,
      {.address = setting("userURL"),
       .method = platform::net::Method::Post,
       .form = {{"token_key", token}}},
      [this, token](const std::string& text) {
        const Value reply = base::ParseJson(text);
        if (reply["status"].textOr("") != "0") return Report(ANE_LOGIN_FAIL);
        Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", reply["userid"]}, {"session", token}}));
      });
}

}  // namespace channels
