/*
 * Translates the store's notifications into the game's outcomes, by the constants that `Prepare`
 * learns. `Start` only asks; readiness is reported when the store's notification reaches
 * `OnStatus`.
 */
#include "channels/stores/xyzs_ane.h"

namespace channels {

void XyzsAne::Prepare() {
  Learn("XyApiEvent");
  PassOn("invoke", "XYHandleOpenURL");
}

void XyzsAne::Start() { Call("initializeWithAppId", {setting("AppID"), setting("AppKey"), true}); }

void XyzsAne::Buy(const Value& item, const std::string& orderId) {
  // The amount goes as text with two decimals, so a price of 6 is sent as 6.00.
  Call("XYPayWithAmount",
       {base::FixedText(item["price"].toNumber(), 2), item["serverID"].textOr(""), orderId});
}

void XyzsAne::OnStatus(const std::string& code, const std::string&) {
  if (Is(code, "kXYPlatformInitDidFinishedNotification")) {
    // Both settings go by `Try`, so a failure in them does not hold back the report.
    Try("setAppScheme", {"com.xy.sdk.alipay"});
    Try("XYSetDebugModel", {false});
    return Report(ANE_INIT_SUCESS);
  }
  if (Is(code, "kXYPlatformLoginNotification")) {
    Try("XYShowToolBar", {1, true});
    return Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", Try("XYOpenUID")}}));
  }
  // No return here, since the table below still has to report the logout.
  if (Is(code, "kXYPlatformLogoutNotification")) Try("XYHideToolBar");
  // A payment that the player cancels is reported as failed, not as closed.
  ReportAs(code, {{"kXYPlatformLogoutNotification", ANE_LOGINOUT},
                  {"kXYPlatformLeavedNotification", ANE_UI_CLOSE},
                  {"XYPaySuccessWithOrder", ANE_PAY_SUCESS},
                  {"XYPayFailedWithOrder", ANE_PAY_FAIL},
                  {"XYPayDidCancelByUser", ANE_PAY_FAIL}});
}

}  // namespace channels
