/*
 * Sells in two ways: an order with `isClient` goes through `Store::pay` to `Buy` and the wallet,
 * any other opens a web page with the order's fields in its address.
 */
#include "channels/stores/zfb_ane.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "platform/app/application.h"

namespace channels {

void ZfbAne::pay(const Value& payObject) {
  if (payObject["isClient"].toBool()) return Store::pay(payObject);
  const std::string page = SafeAddress(config()["buyURL"].text(), payObject["domainURL"].text());
  if (page.empty()) return Report(ANE_PAY_FAIL);
  // An address that already has a query is continued with an ampersand instead of starting a
  // second one.
  const char joint = page.find('?') == page.npos ? '?' : '&';
  game.RunWebSystem(page + joint + QueryOf(OrderFields(payObject)));
}

void ZfbAne::Buy(const Value& item, const std::string& orderId) {
  if (!isZFBInit_) Call("AlipayInit");
  // Set after the call, so an `AlipayInit` that throws is tried again at the next purchase.
  isZFBInit_ = true;
  Call("AlipayPay",
       {orderId, item["curName"], item["curBody"], item["price"].toNumber(), setting("partner"),
        setting("seller"), setting("privatekey"), item["appPackName"], setting("notify_url")});
}

void ZfbAne::OnStatus(const std::string& code, const std::string& level) {
  if (code != "alipay") return;
  const Value result = base::ParseJson(level);
  // Text that is not JSON is ignored, but an empty one goes on and counts as a failed payment.
  if (!level.empty() && result.isNothing()) return;
  Report(result["resultStatus"].textOr("") == "9000" ? ANE_PAY_SUCESS : ANE_PAY_FAIL);
}

}  // namespace channels
