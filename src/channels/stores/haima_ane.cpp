#include "channels/stores/haima_ane.h"

#include "base/text/text.h"
#include "core/ground.h"
#include "platform/app/application.h"

namespace channels {

// Before version 8. The third word of "Desktop Linux 6.1" is the version; one that cannot be read
// counts as old.
bool HaimaAne::isOldSystem() const {
  constexpr double kNew = 8;
  const auto words = base::Split(game.ground.app.device.facts.system, " ");
  return words.size() < 3 || !(base::ParseInt(words[2], 10) >= kNew);
}

void HaimaAne::Start() {
  Call("init", {setting("AppID"), setting("AppKey"), isOldSystem()});
  Report(ANE_INIT_SUCESS);
}

void HaimaAne::Buy(const Value& item, const std::string& orderId) {
  const Value& number = config()["outprops"][item["propsid"].textOr("")];
  Call("pay", {orderId, number.toBool() ? number.toInt() : 1, setting("notify_url"),
               item["price"].toNumber(), item["curName"]});
}

void HaimaAne::OnStatus(const std::string& code, const std::string& level) {
  if (code == "IPAY_LOGIN_SUCCESS") {
    return Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", level}}));
  }
  ReportAs(code, {{"IPAY_LOGIN_FAIL", ANE_LOGIN_FAIL},
                  {"IPAY_LOGIN_CANCEL", ANE_LOGIN_FAIL},
                  {"IPAY_PAYMENT_SUCCESS", ANE_PAY_SUCESS},
                  {"IPAY_PAYMENT_CANCELED", ANE_PAY_FAIL},
                  {"IPAY_PAYMENT_FAILED", ANE_PAY_FAIL}});
}

}  // namespace channels
