/*
 * Signs players in by a session and leaves the verdict to the store's server: the login callback
 * leads through `OnLogin` to `Check`, and the reply to that question decides the final outcome.
 * Apart from `process`, the statuses are told apart by learned constants, so `Prepare` has to come
 * before them. In `process` the store itself asks about an account of the game, and the answer
 * goes back by `processResult`.
 */
#include "channels/stores/uc_ane.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "core/server/fresh_address.h"
#include "device/device.h"
#include "device/system/native_application_manager.h"
#include "shell/account/proxy_user_account.h"

namespace channels {

void UcAne::Prepare() {
  Learn("cn.uc.gamesdk.ane.Constants");
  Learn("cn.uc.gamesdk.ane.StatusCode");
}

void UcAne::Start() {
  const Value log = Constant("LOGLEVEL_DEBUG");
  Call("setLogLevel", {log});
  Call("setOrientation", {Constant("ORIENTATION_LANDSCAPE")});
  Call("setLoginUISwitch", {Constant("UCLOGIN_FACETYPE_USE_WIDGET")});
  // Comes after the settings above. Nothing is reported here, because the result arrives later as
  // `CALLBACKTYE_InitSDK`.
  Call("initSDK", {false, log, config()["gameId"], config()["cpId"], config()["serverid"],
                   config()["servername"], true, false});
}

void UcAne::setRoleData(const Value& role) {
  Try("notifyZone", {role["zoneName"], role["roleId"], role["roleName"]});
}

void UcAne::Buy(const Value& item, const std::string& orderId) {
  Call("pay", {true, item["price"].toNumber(), "0", item["uid"], item["nickName"], "grade", orderId,
               setting("notify_url"), orderId});
}

void UcAne::OnStatus(const std::string& kind, const std::string& level) {
  const Value told = base::ParseJson(level);
  // Parsed before the kind is looked at: for `process` the whole record is the account, for the
  // others it holds the code.
  if (kind == "process") return CheckGameAccount(told);
  const std::string code = told["code"].textOr("");
  if (Is(kind, "CALLBACKTYE_InitSDK")) {
    return Report(Is(code, "SUCCESS") ? ANE_INIT_SUCESS : ANE_INIT_FAIL);
  }
  if (Is(kind, "CALLBACKTYE_Login")) return OnLogin(code);
  if (Is(kind, "CALLBACKTYE_Logout")) {
    // By `Try`, so that a button that can't be hidden does not keep the logout from being
    // reported.
    Try("hideFloatButton");
    return Report(ANE_LOGINOUT);
  }
  if (Is(kind, "CALLBACKTYE_Pay")) {
    return ReportAs(
        code,
        {{"SUCCESS", ANE_PAY_SUCESS}, {"PAY_USER_EXIT", ANE_PAY_CLOSE}, {"FAIL", ANE_PAY_FAIL}});
  }
  // Both must fit. An exit callback with another code reports nothing, and the game goes on.
  if (Is(kind, "CALLBACKTYE_ExitSDK") && Is(code, "SDK_EXIT")) {
    Try("dealloc");
    game.ground.device.life.Exit();
  }
}

// ---- Sign-in

void UcAne::OnLogin(const std::string& code) {
  if (Is(code, "LOGIN_EXIT")) return Report(ANE_UI_CLOSE);
  if (!Is(code, "SUCCESS")) return Report(ANE_LOGIN_FAIL);
  // One login gives two reports: this one at once, and the success or failure when the check is
  // answered.
  Report(ANE_LOGIN_SUCESS_NOSIGN);
  Check();
  Try("createFloatButton");
}

void UcAne::Check() {
  // When the store gives no session this is empty, and `CheckLogin` then fails the login by its
  // rule for an empty proof.
  const std::string session = Try("getSid").textOr("");
  CheckLogin(session,
             {.address = core::FreshAddress(setting("userURL"), game.ground.random),
              .method = platform::net::Method::Post,
              .form = {{"data", session}, {"isDebug", "0"}}},
             [this](const std::string& text) {
               const std::string player = base::ParseJson(text)["ucid"].textOr("");
               // An answer from the server is not enough; without a `ucid` the login fails, and
               // the button stays as it is.
               if (player.empty()) return Report(ANE_LOGIN_FAIL);
               Report(ANE_LOGIN_SUCESS, Value::Record({{"uin", player}}));
               Try("showFloatButton", {0, 0, true});
             });
}

// The player has typed an account of the game into the store's form. `gameUserSid` of the channel's
// settings is what the store knows such players by.
void UcAne::CheckGameAccount(const Value& account) {
  // Sent for a bad account too, since the store waits. Only a good one brings the sid along.
  const auto answer = [this](bool good) {
    Try("processResult", {Constant(good ? "SUCCESS" : "LOGIN_GAME_USER_AUTH_FAIL"),
                          good ? setting("gameUserSid") : ""});
  };
  game.facade
      .retrieveProxy(core::ModuleConfige::userAccount, core::ConstUserAccount::proxyUserAccount)
      .as<shell::ProxyUserAccount>()
      ->Check(
          {.account = account["account"].textOr(""), .password = account["password"].textOr("")},
          {this, answer});
}

}  // namespace channels
