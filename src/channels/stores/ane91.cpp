#include "channels/stores/ane91.h"

#include <utility>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "base/text/text.h"

namespace channels {

namespace {

// The text of an element below the root; "" when it is missing.
std::string Element(const std::string& xml, std::string_view name) {
  const auto root = base::ParseXml(xml);
  const base::XmlNode* element = root ? root->child(name) : nullptr;
  return element ? std::string(base::Trim(element->text)) : "";
}

bool isGood(const std::string& xml) {
  const std::string result = base::ToLower(Element(xml, "result"));
  return result == "1" || result == "true";
}

// "prop601" is number 601 there.
int NumberIn(std::string_view id) {
  const auto digits = id.find_first_of("0123456789");
  return digits == id.npos ? 0 : base::Value(base::ParseInt(id.substr(digits), 10)).toInt();
}

}  // namespace

void Ane91::Prepare() {
  Learn("com.nd.complatform.NdComPlatformEvents");
  PassOn("exiting", "NdLogout");
  PassOn("activate", "NdPause");
}

void Ane91::Start() {
  Call("NdInitSDK", {setting("AppID"), setting("AppKey"), 1});
  Call("NdSetScreenOrientation", {4});
  Call("NdSetAutoRotation", {false});
}

void Ane91::Buy(const Value& item, const std::string& orderId) {
  const Value note = Value::Record(
      {{"uid", item["uid"].toNumber()},
       {"transactionId", orderId},
       {"downServerUrl", base::EscapeUri(item["domainURL"].textOr("") + "sendmoney.php")},
       {"serverID", item["serverID"].textOr("")},
       {"serverName", item["serverName"].textOr("")},
       {"orusource", item["orusource"].textOr("")}});
  const double price = item["price"].toNumber();
  Ask("NdUniPayAsyn", {orderId, NumberIn(item["propsid"].text()), item["curName"], price, price,
                       item["num"], base::WriteJson(note).value_or("")});
}

void Ane91::Ask(core::Text wish, std::initializer_list<Value> arguments) {
  signsIn_ = wish == "NdLogin";
  Call(wish, arguments);
}

void Ane91::OnStatus(const std::string& code, const std::string& level) {
  if (Is(code, "kNdCPLoginNotification")) {
    const std::string error = Element(level, "error");  // a missing one is no good sign
    if (!isGood(level) || error.empty() || base::TextToNumber(error) != 0) {
      return Report(ANE_LOGIN_FAIL);
    }
    return Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", Try("loginUin")},
                                                   {"session", Try("sessionId")},
                                                   {"userName", Try("nickName")}}));
  }
  if (Is(code, "kNdCPBuyResultNotification")) {
    return Report(isGood(level) ? ANE_PAY_SUCESS : ANE_PAY_FAIL);
  }
  if (Is(code, "kNdCPLeavePlatformNotification")) {
    // The page of the sign-in may close when the player is in already.
    return Report(std::exchange(signsIn_, false) ? ANE_UI_CLOSE : ANE_LOGINOUT);
  }
  ReportAs(code, {{"kNdCPInitDidFinishNotification", ANE_INIT_SUCESS},
                  {"kNdCPSessionInvalidNotification", ANE_LOGINOUT}});
}

}  // namespace channels
