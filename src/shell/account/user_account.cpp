#include "shell/account/user_account.h"

#include <algorithm>

#include "core/ground.h"
#include "core/names.h"

namespace shell {

using base::Value;
using namespace core::ConstUserAccount;
using core::ModuleConfige::shell;

void UserAccount::init() {
  AddEventListener(shell, core::ConstShell::changeState, {this, &UserAccount::OnState});
  refresh();
}

void UserAccount::refresh() {
  if (loginSp_ || curState() != core::STATE_LOGIN) return;
  if (!game.ground.servers.sltServer()) FindServers();
  loginSp_ = base::MakeRef<LoginTitles>(
      maker_, base::Callback<LoginTitles::Button>{this, &UserAccount::OnButton},
      base::Callback<>{this, &UserAccount::OnTitle}, false);
}

void UserAccount::OnTitle() {
  const double scale = std::max(maker_.stagew() / 1280.0, maker_.stageh() / 800.0);
  loginSp_->SetScale(scale);
  const auto window = base::MakeRef<ui::SLWindowContain>(maker_);
  window->Add(loginSp_);
  maker_.windows->AddToView(loginModule, window, false);
}

void UserAccount::release() {
  RemoveEventListener(shell, core::ConstShell::changeState, {this, &UserAccount::OnState});
  if (!loginSp_) return;
  maker_.windows->RemoveView(loginModule);
  std::exchange(loginSp_, {})->Dispose();
}

void UserAccount::OnState(core::NoticeEvent&) {
  if (loginSp_) loginSp_->setTouchEvent(hasBase());
}

// ---- Servers

void UserAccount::FindServers() {
  ShowLoadTip(game.configuration.text("useraccount", "refreshServerList"), 0);
  game.ground.servers.refreshList({this, &UserAccount::OnServers});
}

void UserAccount::OnServers(bool found) {
  net::ServerList& servers = game.ground.servers;
  HideLoadTip();
  if (found && !servers.sltServer()) servers.SetSltServer(servers.GetDefaultServer(), false);
  if (servers.sltServer() || !loginSp_) return;
  AddMsg({.info = game.configuration.text("useraccount", "refreshServerListErr"),
          .callBackFun = {this, [this](const core::MsgAnswer&) { FindServers(); }}});
}

// ---- Signing in

void UserAccount::OnButton(LoginTitles::Button button) {
  if (game.ground.servers.sltServer() && button == LoginTitles::Button::QuickStart) QuickStart();
}

// As the player who was last here; else as a guest of this device.
void UserAccount::QuickStart() {
  const net::Cookie& cookie = game.ground.cookie;
  const auto& ids = game.ground.servers.sltServer()->idArr;
  const auto here = [&ids](const Value& player) {
    return std::find(ids.begin(), ids.end(), player["serverid"].textOr("")) != ids.end();
  };
  Value player = cookie.getLastLoginInfo();
  if (!here(player)) {
    player = {};
    for (const Value& known : cookie.usrsArr().items()) {
      if (here(known)) player = known;
    }
  }
  const std::string uid = player["uid"].textOr(""), account = player["account"].textOr("");
  const auto password = account.empty() ? std::nullopt : cookie.getUsrPwd(uid);
  if (password) {
    return Send(Value::Record({{"type", cmdTypeRegister},
                               {"account", account},
                               {"password", *password},
                               {"login", true}}));
  }
  Send(Value::Record({{"type", cmdTypeLogin}, {"uid", account.empty() ? uid : ""}}));
}

void UserAccount::Send(Value order) {
  DispatchEvent(core::ModuleConfige::userAccount, cmdUserAccount, std::move(order));
}

}  // namespace shell
