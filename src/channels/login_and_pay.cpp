#include "channels/login_and_pay.h"

#include "base/events/guarded.h"
#include "base/text/text.h"
#include "common/encoding.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "device/device.h"
#include "device/sharing/we_chat_share.h"
#include "device/statistics/talking_data_manager.h"
#include "device/statistics/umeng_manager.h"
#include "device/system/equipment.h"
#include "net/server_list.h"

namespace channels {

using base::Value;
using shell::ChannelAnswer;

namespace {

constexpr double kPatienceMs = 10'000;
constexpr char kOwnAccounts[] = "nomal";
constexpr char kSharingBuild[] = "Qihoo360_tvqe_android_1";
constexpr char kTestBuild[] = "当前客户端是测试版本，不开启支付功能。";
constexpr char kNoPage[] = "社区还在建设中，敬请期待。";

}  // namespace

LoginAndPay::LoginAndPay(core::GameManager& game, shell::Slots& slots)
    : GameCalls(game), slots_(slots), ane_(base::MakeRef<AneApi>(game)) {
  ane_->callbackHandler = {this, &LoginAndPay::OnOutcome};

  auto& wishes = slots.channel;
  wishes.SetPlatFormCfg = [this](const Value& versions, const Value& operators,
                                 const Value& platforms) {
    SetPlatFormCfg(versions, operators, platforms);
  };
  wishes.propCfg = [this](const Value& items) { SetPropCfg(items); };
  wishes.Login = [this](Answer callback) { Login(std::move(callback)); };
  wishes.Pay = [this](const std::string& item, int number, Answer callback) {
    Pay(item, number, std::move(callback));
  };
  wishes.EnterUserCenter = [this] { EnterUserCenter(); };

  auto& ways = game.slots.channel;
  ways.DoLogout = [this] { DoLogout(); };
  ways.exit = [this] { exit(); };
  ways.EnterForumCenter = [this] { EnterForumCenter(); };
}

LoginAndPay::~LoginAndPay() {
  slots_.channel = {};
  game.slots.channel = {};
  game.ground.device.share.shareByChannel = {};
}

void LoginAndPay::SetPlatFormCfg(const Value& versions, const Value& operators,
                                 const Value& platforms) {
  const Value& row = operators[versions["VersionsID"].textOr("")];
  if (!platforms.isRecord() || !row.isRecord()) return;
  baseCon_ = versions;
  operator_ = row;
  platFormType_ = row["platFormType"].textOr("");
  platFormCfg_ = platforms[platFormType_].Clone();
  platFormCfg_.Set("suffix", row["suffix"]);
  game.ground.device.talkingData.paramObj = versions;
  game.ground.device.talkingData.start();
  if (versions["VersionsID"].text() != kSharingBuild) return;
  game.ground.device.share.shareByChannel = [this](std::string_view title, std::string_view text,
                                                   base::Callback<bool> answer) {
    Share(std::string(title), std::string(text), std::move(answer));
  };
}

void LoginAndPay::SetPropCfg(const Value& items) {
  propCfg_ = items;
  // This store tells by itself of what was paid and never heard of, once somebody listens.
  const bool tells = platFormType_ == "appstore";
  if (!tells && game.ground.cookie.userCookie()["pay"].size() == 0) return;
  const auto resend = [this] { ane_->restoreVerification(); };
  isInit_ ? resend() : Init({resend});
}

// ---- The store gets ready

void LoginAndPay::Init(Wish wish) {
  wish_ = std::move(wish);
  if (!platFormCfg_.isRecord()) return Refuse(Err_no_initcfg);
  AddNewPlayerCount(551);
  ane_->init({platFormType_, platFormCfg_, baseCon_});
}

void LoginAndPay::OnReady() {
  AddNewPlayerCount(553);
  isInit_ = true;
  if (const Wish wish = std::exchange(wish_, {}); wish.go) base::Guarded("store", wish.go);
}

void LoginAndPay::Refuse(int code) {
  const Wish wish = std::exchange(wish_, {});
  if (wish.asker == &LoginAndPay::loginCall_) FinishLogin({.code = code});
  if (wish.asker == &LoginAndPay::payCall_) FinishPay(code);
  std::exchange(shareCall_, {})(false);
}

void LoginAndPay::OnOutcome(AneEvent& event) {
  const core::Text type = event.aneType;
  if (type == ANE_INIT_SUCESS) return OnReady();
  std::exchange(shareCall_, {})(type == ANE_SHARE_SUCESS);
  if (type == ANE_INIT_FAIL) {
    AddNewPlayerCount(554);
    return Refuse(Err_init);
  }
  if (type == ANE_LOGIN_SUCESS) return OnLogin(event);
  if (type == ANE_LOGIN_SUCESS_NOSIGN) return ShowBusy();
  if (type == ANE_LOGIN_FAIL) {
    AddNewPlayerCount(557);
    return FinishLogin({.code = Err_login});
  }
  if (type == ANE_LOGIN_NO) return FinishLogin({.code = ChannelAnswer::kOwnAccounts});
  if (type == ANE_LOGINOUT) return Relogin();
  if (type == ANE_PAY_SUCESS) return OnPaid();
  if (type == ANE_PAY_FAIL) return FinishPay(Err_pay);
  if (type == ANE_PAY_CLOSE) return AskForNews();
  if (type == ANE_EXIT_NO) return AskToLeave();
  if (type == ANE_USERCENTER_NO) return ShowPage("userCenterCur");
  if (type == ANE_FORUMCENTER_NO) return ShowPage("forumCenterCur");
}

// ---- Sign-in

int LoginAndPay::Login(Answer callback) {
  if (!callback) return Err_miss_param;
  loginCall_ = std::move(callback);
  if (!platFormCfg_.isRecord()) {
    FinishLogin({.code = Err_no_initcfg});
    return Err_no_initcfg;
  }
  ShowBusy();
  AddNewPlayerCount(550);
  if (isInit_) {
    AddNewPlayerCount(555);
    ane_->startLoad();
  } else {
    AddNewPlayerCount(552);
    Init({[this] { Login(loginCall_); }, &LoginAndPay::loginCall_});
  }
  return Success;
}

void LoginAndPay::OnLogin(AneEvent& event) {
  AddNewPlayerCount(556);
  const std::string uin = event.data["uin"].textOr("");
  if (!isAtTitle()) return FinishLogin({});  // in the middle of the game it changes nothing
  if (uin.empty()) return FinishLogin({.code = Err_miss_uin});
  const std::string account = base::ReplaceFirst(base::ReplaceFirst(uin, "@", ""), ".", "") +
                              platFormCfg_["suffix"].textOr("");
  AddNewPlayerCount(558);
  game.ground.device.talkingData.setAccount(account);
  AddNewPlayerCount(559);
  FinishLogin({.code = Success, .account = account, .password = MakePassword(account)});
  const auto& server = game.ground.servers.sltServer();
  ane_->setRoleData(Value::Record({{"zoneName", "1"},
                                   {"roleId", uin},
                                   {"roleName", "roleName"},
                                   {"roleLevel", "1"},
                                   {"serverId", server ? server->id() : ""}}));
}

// Whoever asked stays the one who is told: players change accounts inside a store's own pages.
void LoginAndPay::FinishLogin(ChannelAnswer answer) {
  if (isAtTitle() && loginCall_) {
    const Answer call = loginCall_;
    base::Guarded("sign-in by a store", [&] { call(answer); });
  }
  busy_.Cancel();
}

void LoginAndPay::ShowBusy() {
  busy_.Cancel();
  busy_ = scope_.Own(HoldLoadTip());
  patience_.Cancel();
  patience_ = scope_.Own(
      game.ground.app.time.timers.After(kPatienceMs, {this, [this] { busy_.Cancel(); }}));
}

std::string LoginAndPay::MakePassword(const std::string& account) {
  const auto digest = [](const std::string& text) {
    return common::MD5Encode(text, protocol::MD5_CHARS_Encode);
  };
  const std::string digits = digest(common::Base64Encode(account));
  if (digits.empty()) return "";
  std::string swapped;
  for (std::size_t pair = 0; pair < 30; pair += 6) {
    swapped += digits.substr(pair + 3, 3) + digits.substr(pair, 3);
  }
  return digest(swapped).substr(0, 10);
}

// ---- Purchase

void LoginAndPay::Pay(const std::string& item, int number, Answer callback) {
  payCall_ = std::move(callback);
  if (!isInit_) {
    return Init({[this, item, number] { Pay(item, number, payCall_); }, &LoginAndPay::payCall_});
  }
  const Value row = propCfg_[item];
  if (!row.isRecord()) return FinishPay(Err_no_propcfg);
  const auto& server = game.ground.servers.sltServer();
  if (!server || server->sltLine.empty()) return FinishPay(Err_no_server);
  if (baseCon_["canPay"].toInt() == 1) return AddMsg(kTestBuild);
  Buy(row, item, number, game.player.profile.name());
}

void LoginAndPay::Buy(const Value& row, const std::string& item, int number,
                      const std::string& name) {
  const auto& server = game.ground.servers.sltServer();
  device::Equipment& equipment = game.ground.device.equipment;
  const bool isClient = equipment.platForm() != "pc";
  Value pay = row.Clone();
  const std::pair<core::Text, Value> more[] = {
      {"domainURL", server->sltLine},
      {"serverID", server->id()},
      {"serverName", server->name},
      {"propsid", item},
      {"num", number},
      {"uid", game.session.uid},
      {"orusource", game.configuration.source()},
      {"curName", row["name"]},
      {"curBody", row["info"]},
      {"isClient", isClient},
      {"appPackName", ""},
      {"macAddress", equipment.maccode()},
      {"nickName", name.empty() ? game.session.uid : name},
  };
  for (const auto& [key, value] : more) pay.Set(key, value);
  price_ = row["price"].toText();
  ane_->startPay(pay);
  game.ground.device.usage.eventWithLabel("startPay_" + price_);
  // Nobody tells what becomes of a page in the browser: coming back is the moment to ask.
  if (!isClient && !returns_.active()) {
    returns_ =
        scope_.Own(game.ground.app.lifecycle.Listen("activate", {this, &LoginAndPay::OnReturn}));
  }
}

// The shell lets nobody ask until it has heard of the return, too.
void LoginAndPay::OnReturn(base::Event&) {
  scope_.Own(game.ground.app.time.frames.AfterFrames(1, {this, &LoginAndPay::AskForNews}));
}

void LoginAndPay::OnPaid() {
  game.ground.device.usage.eventWithLabel("endPay_" + price_);
  if (!payCall_) AskForNews();
  FinishPay(Success);
}

void LoginAndPay::FinishPay(int code) {
  const Answer call = std::exchange(payCall_, {});
  base::Guarded("payment", [&] { call({.code = code}); });
}

void LoginAndPay::AskForNews() {
  if (game.session.isLogin) game.Heartbeat();
}

// ---- The ways out

void LoginAndPay::DoLogout() {
  const std::string type = operator_["loginType"].textOr("");
  if (type.empty() || type == kOwnAccounts) return Relogin();
  if (leaving_.active()) return;
  // A silent store must not keep the player here.
  leaving_ =
      scope_.Own(game.ground.app.time.timers.After(kPatienceMs, {this, &LoginAndPay::Relogin}));
  ane_->logout();
}

// What was asked for this player must not reach the next one.
void LoginAndPay::Relogin() {
  leaving_.Cancel();
  returns_.Cancel();
  payCall_ = {};
  if (wish_.asker != &LoginAndPay::loginCall_) wish_ = {};
  ane_->Forget();
  DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                Value::Record({{"type", "relogin"}}));
}

void LoginAndPay::AskToLeave() {
  game.session.isExiting = true;
  const auto answer = [this](const core::MsgAnswer& answer) {
    game.session.isExiting = false;
    if (answer.button == 0) game.ground.device.life.Exit();
  };
  const core::Configuration& texts = game.configuration;
  AddMsg({.info = texts.text("base", "exit_game"),
          .headId = 0,
          .btns = {{texts.text("base", "btn_ok"), texts.text("base", "btn_cancle")}},
          .callBackFun = {this, answer}});
}

// ---- Pages

void LoginAndPay::EnterUserCenter() {
  isInit_ ? ane_->enterUserCenter() : Init({[this] { EnterUserCenter(); }});
}

void LoginAndPay::EnterForumCenter() {
  isInit_ ? ane_->enterForumCenter() : Init({[this] { EnterForumCenter(); }});
}

// Stands in for what the store does not have.
void LoginAndPay::ShowPage(core::Text address) {
  if (!baseCon_.isRecord()) return;
  const std::string page = baseCon_[address].textOr("");
  page.empty() ? AddMsg(kNoPage) : game.RunWebSystem(page);
}

// The next thing that the store says is the answer, whatever it is.
void LoginAndPay::Share(std::string title, std::string text, base::Callback<bool> answer) {
  shareCall_ = std::move(answer);
  const auto share = [this, title, text] { ane_->weixinShare(title, text); };
  isInit_ ? share() : Init({share});
}

void LoginAndPay::gotoShop() {
  const std::string page = operator_["appstore"].textOr("");
  const platform::app::DeviceFacts& facts = game.ground.app.device.facts;
  if (facts.android()) game.ground.device.services.gotoShop(page);
  if (facts.ios()) game.RunWebSystem(page);
}

}  // namespace channels
