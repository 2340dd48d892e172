#include "shell/account/proxy_user_account.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/server/fresh_address.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "net/server_list.h"
#include "protocol/constants.h"
#include "shell/account/known_players.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using base::Value;

// ---- The way to the server

void ProxyUserAccount::Fail(core::Text key, const std::string& told) {
  busy_.Cancel();
  AddMsg(told.empty() ? game.configuration.text("useraccount", key) : told);
}

void ProxyUserAccount::Distrust(const std::string& address) {
  foundNoLine_ = true;
  if (!address.starts_with("http")) return Fail("lineErr");  // it is none at all
  base::ReportError("sign-in", address + " gets no passwords: it needs https, or its list does");
  Fail("httpsErr");
}

// From one step to the next.
void ProxyUserAccount::Wait() { std::exchange(busy_, HoldLoadTip()).Cancel(); }

void ProxyUserAccount::OnLine(std::function<void()> go) {
  net::ServerList& servers = game.ground.servers;
  if (std::exchange(foundNoLine_, false)) {
    Wait();
    return servers.refreshList({this, game.signedIn.Guard([this, go](bool) { OnLine(go); })});
  }
  if (!servers.sltServer()) return Fail("serverErr");
  const auto sure = [this, go = std::move(go)] {
    game.configuration.verConData.isNothing() ? Fail("verErr") : go();
  };
  if (!servers.sltServer()->sltLine.empty()) return sure();
  Wait();
  const auto tried = [this, sure](bool found) {
    foundNoLine_ = !found;
    found ? sure() : Fail("lineErr");
  };
  servers.SltLine({this, game.signedIn.Guard(tried)});
}

void ProxyUserAccount::Post(const std::string& address, unsigned style, Fields fields,
                            Reply reply) {
  fields.emplace_back("source", game.configuration.source());
  fields.emplace_back("newcompress", "1");
  LoadUrl({.address = address, .method = platform::net::Method::Post, .form = std::move(fields)},
          net::TYPE_BINARY,
          {this, [reply](const Value& raw,
                         const net::Request&) { reply(core::GameServer::PhpParse(raw)); }},
          {this, [reply](const std::string&, const net::Request&) { reply(nullptr); }},
          {.style = net::STYLE_LOADER | style});
}

// ---- Registration

void ProxyUserAccount::Register(const AccountForm& form, bool login) {
  if (!form.uid.empty() && !login) return TakeAlong(form);
  AddNewPlayerCount(565);
  if (!game.ground.servers.sltServer()) AddNewPlayerCount(566);
  if (game.configuration.verConData.isNothing()) AddNewPlayerCount(567);
  OnLine([this, form, login] {
    if (register_.active()) return;
    const net::ServerList& servers = game.ground.servers;
    const auto& server = servers.sltServer();
    if (!servers.MayHearPasswords(server->sltLine)) return Distrust(server->sltLine);
    register_ = game.signedIn.Begin();
    Wait();
    const auto take = [this, form, login](const Value& reply) { OnRegister(form, login, reply); };
    Post(core::FreshAddress("reg.php", game.ground.random), net::STYLE_DOMAIN,
         {{"username", form.account}, {"password", form.password}, {"serverid", server->id()}},
         game.signedIn.Guard(take));
    AddNewPlayerCount(568);
  });
}

void ProxyUserAccount::OnRegister(const AccountForm& form, bool login, const Value& reply) {
  register_.Cancel();
  if (!reply.isRecord()) {
    AddNewPlayerCount(569);
    return Fail("registerErr");
  }
  const bool done = reply["reg"].text() == "ok";
  const bool known = reply["reg"].text() == "err" && reply["errno"].toInt() == 1;
  if (!done && !(known && login)) {
    AddNewPlayerCount(570);
    return Fail("registerErr", reply["errmsg"].textOr(""));
  }
  AccountForm next{.account = form.account, .password = form.password, .refused = form.refused};
  if (done) {
    next.account = reply["username"].textOr("");
    next.password = reply["password"].textOr("");
  } else if (net::ServerList& servers = game.ground.servers; !servers.usrSlt()) {
    // The account plays elsewhere, and the player has not chosen this server himself.
    servers.SetSltServer(servers.GetServerById(reply["serverID"].toText()), true);
  }
  AddNewPlayerCount(571);
  Login(next);
}

// When the address is refused, he reads why and plays on as a guest.
void ProxyUserAccount::TakeAlong(const AccountForm& form) {
  Login({.uid = form.uid}, [this, form] {
    GetProxy<ProxyGameSet>()->bindingAndChange(form.account, form.password, nullptr);
  });
}

// ---- Sign-in

void ProxyUserAccount::Login(const AccountForm& form, std::function<void()> then) {
  OnLine([this, form, then = std::move(then)] {
    if (login_.active()) return;
    const bool isGuest = form.account.empty();
    if (isGuest && game.ground.device.equipment.maccode().empty()) {
      return Fail(game.ground.files.storage().mayWrite() ? "noRoom" : "notOurs");
    }
    const net::ServerList& servers = game.ground.servers;
    const std::string& service = servers.sltServer()->getSessionUrl;
    if (!servers.MayHearPasswords(service)) return Distrust(service);
    login_ = game.signedIn.Begin();
    Wait();
    const auto take = [this, form, then](const Value& reply) {
      if (OnLogin(form, reply) && then) then();
    };
    Post(service, 0, LoginFields(form), game.signedIn.Guard(take));
  });
}

ProxyUserAccount::Fields ProxyUserAccount::LoginFields(const AccountForm& form) const {
  Fields fields = {{"uid", form.uid},
                   {"maccode", game.ground.device.equipment.maccode()},
                   {"lang", game.configuration.languageVer()},
                   {"version", std::string(protocol::ver)},
                   {"serverID", game.ground.servers.sltServer()->id()}};
  if (!form.account.empty()) fields.emplace_back("username", form.account);
  if (!form.password.empty()) fields.emplace_back("pwd", form.password);
  if (form.anew) fields.emplace_back("anew", "1");
  return fields;
}

void ProxyUserAccount::Check(const AccountForm& form, base::Callback<bool> answer) {
  const net::ServerList& servers = game.ground.servers;
  const auto& server = servers.sltServer();
  if (!server || form.account.empty() || !servers.MayHearPasswords(server->getSessionUrl)) {
    return answer(false);
  }
  Post(server->getSessionUrl, 0, LoginFields(form),
       [answer](const Value& reply) { answer(reply["login"].text() == "ok"); });
}

void ProxyUserAccount::AskAnew(const AccountForm& form, const std::string& why) {
  const core::Configuration& cfg = game.configuration;
  AddMsg({.info = why,
          .btns = {{cfg.text("base", "btn_ok"), cfg.text("base", "btn_cancle")}},
          .callBackFun = {this, [this, form](const core::MsgAnswer& answer) {
                            constexpr int kYes = 0;
                            AccountForm next = form;
                            next.anew = true;
                            if (answer.button == kYes) Login(next);
                          }}});
}

bool ProxyUserAccount::OnLogin(const AccountForm& form, const Value& reply) {
  login_.Cancel();
  foundNoLine_ = !reply.isRecord();
  busy_.Cancel();
  const Value &uids = reply["uid"], &sessions = reply["session"];
  if (reply["login"].text() != "ok" || uids.size() == 0 || !uids.isList() || !sessions.isList()) {
    OnRefusal(form, reply);
    return false;
  }
  game.ground.device.sounds.StopBgm();
  const std::size_t player = LastHere(uids);
  NoteSignIn(game);
  game.SetCurUsr(uids[player].toText(), sessions[player].toText(),
                 reply["newuser"][player].toInt() != 0, form.account,
                 form.savePassword ? form.password : "");
  game.session.password = form.password;  // for this run, also when it is not to be kept
  return true;
}

void ProxyUserAccount::OnRefusal(const AccountForm& form, const Value& reply) {
  const std::string why = reply["errmsg"].textOr("");
  if (why.empty()) return Fail("loginErr");
  if (reply["anew"].toBool()) return AskAnew(form, why);
  AddMsg({.info = why,
          .callBackFun = [refused = form.refused](const core::MsgAnswer&) { refused(); }});
}

// Of several players of one account the one who played here last, else the first.
std::size_t ProxyUserAccount::LastHere(const Value& uids) const {
  for (const Value& known : game.ground.cookie.usrsArr().items()) {
    const auto all = uids.items();
    const auto found = std::ranges::find(all, known["uid"].toText(), &Value::toText);
    if (found != all.end()) return std::size_t(found - all.begin());
  }
  return 0;
}

}  // namespace shell
