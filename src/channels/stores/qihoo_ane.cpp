#include "channels/stores/qihoo_ane.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/native_application_manager.h"

namespace channels {

void QihooAne::Start() {
  Call("init");
  Report(ANE_INIT_SUCESS);
}

void QihooAne::login() {
  Call("login", {true, false, true, true, "", "", false, true, false, false});
}

void QihooAne::weixinShare(std::string_view title, std::string_view text) {
  Call("weixinShare", {title, text, "", "", "", true});
}

void QihooAne::Buy(const Value& item, const std::string& orderId) {
  Call("pay",
       {Hundredths(item["price"]), orderId, setting("notify_url"), item["curName"], item["propsid"],
        true, true, "10", setting("AppName"), item["nickName"], item["uid"], orderId, orderId});
}

void QihooAne::OnStatus(const std::string& code, const std::string& level) {
  const Value told = base::ParseJson(level);
  if (Is(code, "LOGIN_SUCESS_TOKEN")) return OnToken(told["data"]["access_token"].textOr(""));
  if (Is(code, "LOGIN_SUCESS")) {
    return Report(ANE_LOGIN_SUCESS,
                  Value::Record({{"uin", id_}, {"name", name_}, {"session", token_}}));
  }
  if (Is(code, "EXIT_OK")) {
    Try("destroy");
    return game.ground.device.life.Exit();
  }
  if (Is(code, "LOGOUT_RESULT")) {
    if (told.isRecord() && told["erron"].toInt() == 0) Report(ANE_LOGINOUT);
    return;
  }
  if (Is(code, "WEIXIN_SHARE")) {
    return Report(told["errno"].toInt() == 1 ? ANE_SHARE_SUCESS : ANE_SHARE_FAIL);
  }
  ReportAs(code, {{"LOGIN_FAIL", ANE_LOGIN_FAIL},
                  {"EXIT_CLOSEUI", ANE_UI_CLOSE},
                  {"PAY_SUCESS", ANE_PAY_SUCESS},
                  {"PAY_FAILED", ANE_PAY_FAIL}});
}

// The store takes the answer as it came, and tells of the login once it has read it.
void QihooAne::OnToken(const std::string& token) {
  Report(ANE_LOGIN_SUCESS_NOSIGN);
  token_ = token;
  id_ = name_ = "";
  CheckLogin(token,
             {.address = setting("userURL") + "?act=get_user&app_key=" + Joined(setting("AppKey")) +
                         "&token=" + Joined(token) +
                         "&k=" + base::NumberToText(game.ground.random.next())},
             [this](const std::string& text) {
               Call("setUserInfo", {text});
               const Value player = base::ParseJson(text);
               id_ = player["id"].textOr("");
               name_ = player["name"].textOr("");
               if (id_.empty()) Report(ANE_LOGIN_FAIL);
             });
}

}  // namespace channels
