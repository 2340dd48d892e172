#include "shell/account/proxy_user_account.h"

#include "core/ground.h"
#include "core/names.h"
#include "core/server/fresh_address.h"
#include "protocol/constants.h"

namespace shell {

using base::Value;
using namespace core::ConstUserAccount;

namespace {

// Passwords go over a safe line, or to this device.
bool isSafe(const std::string& address) {
  for (const char* start : {"https://", "http://127.0.0.1:", "http://127.0.0.1/",
                            "http://localhost:", "http://localhost/"}) {
    if (address.starts_with(start)) return true;
  }
  return false;
}

}  // namespace

void CmdUserAccount::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const auto proxy =
      GetProxy<ProxyUserAccount>(core::ModuleConfige::userAccount, proxyUserAccount);
  const std::string account = body["account"].textOr(""), password = body["password"].textOr("");
  if (body["type"].text() == cmdTypeRegister) {
    proxy->Register(account, password, body["login"].toBool());
  } else if (body["type"].text() == cmdTypeLogin) {
    proxy->Login(body["uid"].textOr(""), account, password);
  }
}

void ProxyUserAccount::Tell(const char* text) {
  HideLoadTip();
  AddMsg(game.configuration.text("useraccount", text));
}

void ProxyUserAccount::Prepare(std::function<void()> go) {
  const auto& server = game.ground.servers.sltServer();
  if (!server) return Tell("serverErr");
  if (!server->sltLine.empty()) {
    return game.configuration.verConData.isRecord() ? go() : Tell("verErr");
  }
  game.ground.servers.SltLine({this, [this, go](bool found) {
                                 if (!found) return Tell("lineErr");
                                 Prepare(go);
                               }});
}

void ProxyUserAccount::Send(const std::string& address, Form form, unsigned style, Answer answer) {
  const auto& server = game.ground.servers.sltServer();
  if (!password_.empty() && !isSafe(style & net::STYLE_DOMAIN ? server->sltLine : address)) {
    return Tell("lineErr");
  }
  form.emplace_back("source", game.configuration.source());
  form.emplace_back("newcompress", "1");
  busy_ = true;
  ShowLoadTip();
  const auto ok = [this, answer](const Value& raw, const net::Request&) {
    busy_ = false;
    (this->*answer)(core::GameServer::PhpParse(raw));
  };
  const auto err = [this, answer](const std::string&, const net::Request&) {
    busy_ = false;
    (this->*answer)(nullptr);
  };
  game.ground.net.LoadURL({.address = address,
                           .method = platform::net::Method::Post,
                           .form = std::move(form)},
                          net::TYPE_BINARY, {this, ok}, {this, err}, {.style = style});
}

void ProxyUserAccount::Refuse(const Value& told, const char* usual) {
  HideLoadTip();
  const std::string text = told["errmsg"].textOr("");
  AddMsg(text.empty() ? game.configuration.text("useraccount", usual) : text);
}

// ---- Registration

void ProxyUserAccount::Register(const std::string& account, const std::string& password,
                                bool login) {
  AddNewPlayerCount(565);
  Prepare([this, account, password, login] {
    if (busy_) return;
    account_ = account;
    password_ = password;
    regLogin_ = login;
    AddNewPlayerCount(568);
    Send(core::FreshAddress("reg.php", game.ground.random),
         {{"username", account},
          {"password", password},
          {"serverid", game.ground.servers.sltServer()->id()}},
         net::STYLE_LOADER | net::STYLE_DOMAIN, &ProxyUserAccount::OnRegistered);
  });
}

void ProxyUserAccount::OnRegistered(const Value& reply) {
  const std::string_view result = reply["reg"].text();
  const bool exists = result == "err" && reply["errno"].toInt() == 1 && regLogin_;
  if (result != "ok" && !exists) {
    AddNewPlayerCount(reply.isRecord() ? 570 : 569);
    return Refuse(reply, "registerErr");
  }
  AddNewPlayerCount(571);
  if (exists) {
    // The account plays on another server than the one that happened to be chosen.
    net::ServerList& servers = game.ground.servers;
    const auto home = servers.GetServerById(reply["serverID"].textOr(""));
    if (home && !servers.usrSlt()) servers.SetSltServer(home);
    return Login("", account_, password_);
  }
  Login("", reply["username"].textOr(account_), reply["password"].textOr(password_));
}

// ---- Signing in

void ProxyUserAccount::Login(const std::string& uid, const std::string& account,
                             const std::string& password) {
  Prepare([this, uid, account, password] {
    if (busy_) return;
    account_ = account;
    password_ = password;
    const auto& server = game.ground.servers.sltServer();
    Form form = {{"uid", uid},
                 {"maccode", game.ground.device.equipment.maccode()},
                 {"lang", game.configuration.languageVer()},
                 {"version", std::string(protocol::ver)},
                 {"serverID", server->id()}};
    if (!account.empty()) form.emplace_back("username", account);
    if (!password.empty()) form.emplace_back("pwd", password);
    Send(server->getSessionUrl, std::move(form), net::STYLE_LOADER, &ProxyUserAccount::OnLogin);
  });
}

void ProxyUserAccount::OnLogin(const Value& reply) {
  HideLoadTip();
  const Value &uids = reply["uid"], &sessions = reply["session"];
  if (reply["login"].text() != "ok" || uids.size() == 0 || sessions.size() == 0) {
    return Refuse(reply, "loginErr");
  }
  game.ground.device.sounds.StopBgm();
  if (uids.size() > 1) {
    return DispatchEvent(core::ModuleConfige::userAccount, cmdUserAccount,
                         Value::Record(
                             {{"type", cmdTypeChooseUid}, {"uid", uids}, {"session", sessions}}));
  }
  game.SetCurUsr(uids[0].toText(), sessions[0].toText(), reply["newuser"][0].toBool(), account_,
                 password_);
}

}  // namespace shell
