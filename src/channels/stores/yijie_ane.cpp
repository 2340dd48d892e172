/*
 * Signs in through the store and then lets it ask its server whether the login is true. `OnLogin`
 * keeps the player's data, sends the question and starts a timer; `OnChecked` or that timer gives
 * the final outcome. Purchases go out in `Buy`, whose order id is kept until `OnStatus` hears of
 * their success.
 */
#include "channels/stores/yijie_ane.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/statistics/talking_data_manager.h"
#include "platform/app/application.h"

namespace channels {

void YijieAne::Prepare() {
  Learn("cn.snowfish.ganga.ane.Constants");
  PassOn("activate", "onResume");
  PassOn("deactivate", "onPause");
  PassOn("exiting", "onDestroy");
}

void YijieAne::Start() {
  Call("initSDK");
  Call("onResume");
  // Reached only when both calls went through, since a failing `Call` throws. No callback is
  // awaited.
  Report(ANE_INIT_SUCESS);
}

void YijieAne::logout() {
  // With this setting the store is not asked, so the logout is reported at once instead of by its
  // callback.
  if (setting("VersionsID") == "Pps_tvqe_android") return Report(ANE_LOGINOUT);
  Call("logout");
}

void YijieAne::setRoleData(const Value& role) {
  Try("setRoleData",
      {role["roleId"], role["roleName"], role["roleLevel"], role["serverId"], role["zoneName"]});
}

void YijieAne::Forget() {
  Store::Forget();
  // Otherwise the timer could still report a failed login. `checks_` stays as it is, because
  // answers under way must still be counted off.
  patience_.Cancel();
}

// ---- Purchase

void YijieAne::Buy(const Value& item, const std::string& orderId) {
  orderId_ = orderId;
  const bool oppo = item["orusource"].text() == "Oppo_tvqe_android";
  const std::string name = oppo ? "钻石" : item["curName"].textOr("");
  // The store takes hundredths, so a price of 6 goes as 600, while the statistics below get the 6
  // itself.
  const int amount = Hundredths(item["price"]);
  if (config()["payType"].toInt() == 1) {
    // An item that `outprops` does not list goes under the code 1.
    const std::string code = config()["outprops"][item["propsid"].textOr("")].textOr("1");
    Call("payExtend", {amount, name, code, "", 1, orderId, setting("notify_url")});
  } else {
    Call("pay", {amount, name, 1, orderId, setting("notify_url")});
  }
  // A payment call that fails has thrown before this line, so only purchases handed to the store
  // are counted as requested.
  game.ground.device.talkingData.OnChargeRequest(orderId, name, item["price"].toNumber(), "CNY", 1,
                                                 aneName());
}

// ---- What the store says

bool YijieAne::IsCallback(const std::string& code, const char* name) const {
  return Is(code, std::string("CALLBACKTYE_") + name) ||
         Is(code, std::string("CALLBACKTYPE_") + name);
}

void YijieAne::OnStatus(const std::string& code, const std::string& level) {
  const Value data = base::ParseJson(level)["data"];
  if (Is(code, "CALLBACKTYPE_LoginSuccess")) return OnLogin(data);
  if (IsCallback(code, "LoginFailed")) {
    return Report(ANE_LOGIN_FAIL, Value::Record({{"msg", data.textOr("")}}));
  }
  if (IsCallback(code, "Logout")) return Report(ANE_LOGINOUT);
  if (IsCallback(code, "PaySuccess")) {
    Report(ANE_PAY_SUCESS);
    return game.ground.device.talkingData.OnChargeSuccess(orderId_);
  }
  if (IsCallback(code, "PayFailed")) return Report(ANE_PAY_FAIL);
  if (IsCallback(code, "ExecuteHttpGet")) return OnChecked(data);
  if (Is(code, "CALLBACKTYPE_Exit")) return OnExit(data);
}

void YijieAne::OnLogin(const Value& login) {
  const std::string user = login["channelUserId"].textOr(""),
                    channel = login["channelId"].textOr("");
  // Only a change of player logs the earlier one out first: after player 7, a login of 9 reports
  // `ANE_LOGINOUT`, another login of 7 does not, nor does the very first.
  const bool another = !channelUserId_.empty() && channelUserId_ != user;
  if (another) Report(ANE_LOGINOUT);
  patience_.Cancel();  // the check of the login before says nothing of this one
  userName_ = login["userName"].textOr("");
  channelUserId_ = user;
  token_ = login["token"].textOr("");
  Report(ANE_LOGIN_SUCESS_NOSIGN);
  const std::string address =
      SafeAddressOf(setting("userURL") + "?app=" + Joined(login["productCode"].textOr("")) +
                    "&sdk=" + Joined(channel) + "&uin=" + Joined(user) + "&sess=" + Joined(token_));
  // Fails before a question is sent, so `checks_` must not grow. The timer is already cancelled,
  // which keeps answers to older questions silent.
  if (channel.empty() || token_.empty() || address.empty()) return Report(ANE_LOGIN_FAIL);
  const auto ask = [&] { Call("executeHttpGet", {address}); };
  // The throw of `Call` is caught here, so the login fails at once and no answer is counted that
  // will not come.
  if (!base::Guarded(aneName(), ask)) return Report(ANE_LOGIN_FAIL);
  ++checks_;
  constexpr double kPatienceMs = 10'000;
  patience_ = game.ground.app.time.timers.After(kPatienceMs, {this, [this] {
                                                                checks_ = 0;
                                                                Report(ANE_LOGIN_FAIL);
                                                              }});
}

void YijieAne::OnChecked(const Value& reply) {
  // Two quick logins leave `checks_` at 2: the first answer lowers it to 1 and is dropped, the
  // second makes it 0 and is judged. The count goes down before the timer is looked at, so answers
  // to a cancelled check are counted off as well.
  if (checks_ == 0 || --checks_ > 0 || !patience_.active()) return;
  patience_.Cancel();
  if (reply.text() != "SUCCESS") return Report(ANE_LOGIN_FAIL);
  Report(ANE_LOGIN_SUCESS,
         Value::Record({{"uin", channelUserId_}, {"session", token_}, {"userName", userName_}}));
}

void YijieAne::OnExit(const Value& answer) {
  // Any other answer means that the game goes on, and it is told so.
  if (answer.text() == "onSDKExitSuccess") return game.ground.device.life.Exit();
  Report(ANE_EXIT_NO);
}

}  // namespace channels
