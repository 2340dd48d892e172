#include "channels/stores/kuaiyong_ane.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "core/server/fresh_address.h"

namespace channels {

void KuaiyongAne::Start() {
  Call("initSDK");
  Call("setDelegate");
  Call("changeLogOption", {1});
  Report(ANE_INIT_SUCESS);
}

void KuaiyongAne::Buy(const Value& item, const std::string& orderId) {
  Call("showPay", {orderId, base::NumberToText(item["price"].toNumber()), setting("AppID"), "",
                   item["curName"], setting("AppKey"), item["orusource"]});
}

void KuaiyongAne::OnStatus(const std::string& code, const std::string& level) {
  for (const char* method : {"loginCallBack", "quickLogCallBack", "userLoginWithserviceTokenKey",
                             "quickGameWithserviceTokenKey"}) {
    if (code == method) return Check(level);
  }
  ReportAs(code, {{"logOutCallBack", ANE_LOGINOUT},
                  {"userLoginOut", ANE_LOGINOUT},
                  {"closePayCallback", ANE_PAY_CLOSE}});
}

void KuaiyongAne::Check(const std::string& token) {
  CheckLogin(token,
             {.address = core::FreshAddress(setting("userURL"), game.ground.random),
              .method = platform::net::Method::Post,
              .form = {{"tokenKey", token}}},
             [this, token](const std::string& text) {
               const Value reply = base::ParseJson(text);
               if (reply["code"].textOr("") != "0" || !reply.has("data")) {
                 return Report(ANE_LOGIN_FAIL);
               }
               Report(ANE_LOGIN_SUCESS,
                      Value::Record({{"uin", reply["data"]["guid"]}, {"session", token}}));
             });
}

}  // namespace channels
