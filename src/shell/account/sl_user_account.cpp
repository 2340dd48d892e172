/*
 * Runs the sign-in dialog and the two dialogs reached from it, registration and server choice. It
 * hides itself while one of these is in front and shows itself again when they report back. What
 * the player entered goes out through loginFun and registerFun; the signing in itself is left to
 * the owner. Accounts and passwords are read from the cookie each time they are needed, so nothing
 * here has to be kept in step with it.
 */
#include "shell/account/sl_user_account.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"

namespace shell {

using base::Value;

SLUserAccount::SLUserAccount(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/cfgAccountMain.cfg"),
      registAccount(base::MakeRef<SLRegistAccount>(maker)),
      selectServer_(base::MakeRef<SLSelectServer>(maker)) {
  tapBeside = {this, &SLUserAccount::sleep};
  // Passes the form on through a lambda, so the owner may set registerFun after this constructor
  // has run.
  registAccount->registerFun = {this, [this](const AccountForm& form) { registerFun(form); }};
  registAccount->cancelFun = {this, [this] {
                                registAccount->Hide();
                                Show();
                              }};
  selectServer_->clickCallback = {this, &SLUserAccount::OnServer};
}

const base::PropertyTable& SLUserAccount::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLUserAccount>("SLUserAccount")
          .Method<&SLUserAccount::InputChangeCall>("InputChangeCall", base::kData)
          .Method<&SLUserAccount::DeleteItemCall>("DeleteItemCall", base::kData);
  return table;
}

// ---- Showing

void SLUserAccount::OnBuilt() {
  ShowServer();
  const Value accounts = KnownAccounts();
  Set("combobox", "SetSelectGroup", accounts);
  // Offers the first known account, with its password, from the start. With no known account both
  // fields stay as the layout has them.
  if (accounts.size() > 0) Fill(accounts[0].toText());
}

void SLUserAccount::sleep() {
  // The owner hears of it first, and the dialog is then hidden, not closed, so it can be brought
  // back with Show().
  closeCall();
  Hide();
}

void SLUserAccount::release() {
  // The two other dialogs are opened from here, so they are closed from here as well.
  registAccount->Close();
  selectServer_->Close();
  Close();
}

// ---- Accounts that are known here

Value SLUserAccount::KnownAccounts() const {
  Value accounts = Value::List();
  for (const Value& player : maker_.game.ground.cookie.usrsArr().items()) {
    const std::string_view account = player["account"].text();
    const auto known = accounts.items();
    const bool again = std::any_of(known.begin(), known.end(),
                                   [&](const Value& each) { return each.text() == account; });
    // Several players may share one account. It is listed once, at the place of its first record,
    // and records without an account are left out.
    if (!account.empty() && !again) accounts.Push(account);
  }
  return accounts;
}

void SLUserAccount::Fill(const std::string& account) {
  Set("combobox", "text", account);
  InputChangeCall(account);
}

void SLUserAccount::InputChangeCall(const std::string& account) {
  std::string password;
  const net::Cookie& cookie = maker_.game.ground.cookie;
  for (const Value& player : cookie.usrsArr().items()) {
    if (player["account"].text() != account) continue;
    // The first record of the account decides, even if no password is kept for it. An account that
    // is not known leaves the password empty, which clears that of the account shown before.
    password = cookie.getUsrPwd(player["uid"].textOr("")).value_or("");
    break;
  }
  Set("passWord", "text", password);
}

// The list has let go of it already.
void SLUserAccount::DeleteItemCall(const std::string& account) {
  const core::Configuration& cfg = maker_.game.configuration;
  const auto answer = [this, account](const core::MsgAnswer& given) {
    if (given.button == 0) return Forget(account);
    if (!isOpen()) return;
    // Nothing was deleted from the cookie, so reading the accounts anew puts the entry back in the
    // list. It is then selected again with its password.
    Set("combobox", "SetSelectGroup", KnownAccounts());
    Fill(account);
  };
  maker_.game.AddMsg({.info = account + "<br><br>" + cfg.text("useraccount", "forgetAccount"),
                      .btns = {{"删除", "取消"}},
                      .callBackFun = {this, answer}});
}

void SLUserAccount::Forget(const std::string& account) {
  net::Cookie& cookie = maker_.game.ground.cookie;
  const Value players = cookie.usrsArr();
  // All uids of the account are gathered first and deleted afterwards, so that no record is
  // removed while the records are being walked.
  std::vector<std::string> forgotten;
  for (const Value& player : players.items()) {
    if (player["account"].text() == account) forgotten.push_back(player["uid"].textOr(""));
  }
  for (const std::string& uid : forgotten) cookie.dltUsr(uid);
}

// ---- Touches

void SLUserAccount::OnClick(std::string_view key) {
  if (key == "help") {
    maker_.game.AddMsg(maker_.game.configuration.text("useraccount", "findPsw"));
  } else if (key == "jizhu") {
    // Whether the tick is visible is itself the setting: "denglu" reads it below as savePassword.
    Set("duihao", "visible", !isVisible("duihao"));
  } else if (key == "zhuce") {
    Hide();
    // Cancelling merely hides the registration, so a second visit finds it open and has to show
    // it, not open it again.
    registAccount->isOpen() ? registAccount->Show() : registAccount->Open();
  } else if (key == "denglu") {
    loginFun({.account = TextOf("combobox"),
              .password = TextOf("passWord"),
              .savePassword = isVisible("duihao")});
  } else if (key == "server") {
    OpenServers();
  }
}

void SLUserAccount::ShowServer() {
  const auto& server = maker_.game.ground.servers.sltServer();
  SetLine("serverName", server ? server->name : "", {.top = 33, .width = 180, .letters = 24});
}

void SLUserAccount::OpenServers() {
  Hide();
  const net::ServerList& servers = maker_.game.ground.servers;
  const std::string name = servers.sltServer() ? servers.sltServer()->name : "";
  // One name serves as both the last and the present server; it is empty while none is chosen.
  selectServer_->Init(servers.list(), name, name);
}

void SLUserAccount::OnServer(bool confirmed, int index) {
  // The dialog comes back whether or not a server was confirmed, since OpenServers hid it.
  selectServer_->Hide();
  Show();
  net::ServerList& servers = maker_.game.ground.servers;
  if (!confirmed || index >= int(servers.list().size())) return;
  servers.SetSltServer(servers.list()[index]);
  ShowServer();
}

}  // namespace shell
