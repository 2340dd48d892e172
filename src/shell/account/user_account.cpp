/*
 * Leads the player from the title to a sign-in request. A change to the login state shows the
 * title and, if needed, starts the search for a server; a button pressed before one is found waits
 * in pressed_ and is replayed. From there the way goes by the known players, by the channel or by
 * the account dialog, and ends in Login or Register of the proxy. The windows are kept in members,
 * and release() closes them and resets the state so that the title can be shown anew.
 */
#include "shell/account/user_account.h"

#include "base/events/guarded.h"
#include "core/ground.h"
#include "core/player/local_settings.h"
#include "shell/shell.h"
#include "ui/place/sl_window_manager.h"

namespace shell {

using base::Value;

namespace {

constexpr char kView[] = "login";
constexpr char kOwnAccounts[] = "nomal";

}  // namespace

UserAccount::UserAccount(core::GameManager& game, Shell& shell) : BaseUi(game), shell_(shell) {}

void UserAccount::init() {
  opening.Own(AddEventListener(core::ModuleConfige::shell, core::ConstShell::changeState,
                               {this, &UserAccount::OnState}));
  // The present state may have been reached before the listener was added, so it is handled here
  // once by hand.
  refresh();
}

void UserAccount::release() {
  // Makes the next refresh() take the state for a new one; otherwise a return to the same state
  // would show no title.
  state_ = -1;
  if (loginSp_) loginSp_->Dispose();
  loginSp_ = {};
  if (loginSpContain_) {
    shell_.maker.windows->RemoveView(kView);
    loginSpContain_->Dispose();
  }
  loginSpContain_ = {};
  if (slUserAccount_) slUserAccount_->release();
  slUserAccount_ = {};
  if (whoseGame_) whoseGame_->Close();
  whoseGame_ = {};
  pressed_.reset();
}

void UserAccount::refresh() {
  if (loginSp_) loginSp_->setTouchEvent(hasBase());
  // Stores the present state and compares the one before it. A notice that brings no change ends
  // here, so the title is not built twice.
  if (std::exchange(state_, curState()) == curState()) return;
  if (state_ == core::STATE_LOGIN) ShowTitle();
}

// ---- The server

void UserAccount::FindServer() {
  const std::string text = game.configuration.text("useraccount", "refreshServerList");
  // The new tip is held before the old one is cancelled, so a repeated search leaves one tip, and
  // busy_ refers to it.
  std::exchange(busy_, opening.Own(HoldLoadTip(text, 0))).Cancel();
  const auto take = [this](bool found) { OnServers(found); };
  game.ground.servers.refreshList({this, opening.Guard(take)});
}

// A title without a server is no dead end: once the player has read of it, the search goes on.
void UserAccount::OnServers(bool found) {
  busy_.Cancel();
  net::ServerList& servers = game.ground.servers;
  // The default is taken just when nothing is chosen yet; a choice of the player is kept. A server
  // chosen earlier is also enough to go on when this refresh has failed.
  if (found && !servers.sltServer()) servers.SetSltServer(servers.GetDefaultServer(), false);
  if (servers.sltServer()) {
    // The press is taken out before it is replayed, so a later refresh does not carry it out
    // again.
    if (const auto pressed = std::exchange(pressed_, {})) OnButton(*pressed);
    return;
  }
  AddMsg({.info = game.configuration.text("useraccount", "refreshServerListErr"),
          .callBackFun = {this, [this](const core::MsgAnswer&) {
                            // The message may be closed after the login state has been left; then
                            // the search must not start again.
                            if (state_ == core::STATE_LOGIN) FindServer();
                          }}});
}

// ---- The title

bool UserAccount::usesOwnAccounts() const {
  return loginType_.empty() || loginType_ == kOwnAccounts;
}

void UserAccount::ShowTitle() {
  // The title does not wait for the search. OnButton holds back what is pressed in the meantime.
  if (!game.ground.servers.sltServer()) FindServer();
  const core::Configuration& cfg = game.configuration;
  loginType_ = cfg.platformOperatorsCon[cfg.source()]["loginType"].textOr("");
  loginSp_ = base::MakeRef<LoginTitles>(
      shell_.maker, base::Callback<LoginTitles::Button>{this, &UserAccount::OnButton},
      base::Callback<>{this, &UserAccount::OnTitle}, usesOwnAccounts());
}

void UserAccount::OnTitle() {
  // release() may have dropped the title before this call comes.
  if (!loginSp_) return;
  loginSpContain_ = base::MakeRef<ui::SLWindowContain>(shell_.maker);
  loginSpContain_->Add(loginSp_);
  // The larger ratio covers the whole stage and lets the other side run over. With ratios 1.2 and
  // 1.5 the scale is 1.5; 1.2 would leave a strip bare.
  loginSp_->SetScale(std::max(STAGEW() / LoginTitles::resouceWidth,
                              STAGEH() / LoginTitles::resouceHeight));
  shell_.maker.windows->AddToView(kView, loginSpContain_, false);
  loginSp_->setTouchEvent(hasBase());
  // Goes through OnButton like a real press, so that it too waits for a server.
  if (!usesOwnAccounts() && game.settings.GetNoClickLogin() == 1) {
    OnButton(LoginTitles::Button::QuickStart);
  }
}

// Without a server it searches again, and then does what was wanted.
void UserAccount::OnButton(LoginTitles::Button button) {
  if (!game.ground.servers.sltServer()) {
    pressed_ = button;
    return FindServer();
  }
  if (button == LoginTitles::Button::MyAccount) return OpenAccounts();
  usesOwnAccounts() ? QuickStart() : SignInByChannel();
}

// ---- Sign-in with what is known

void UserAccount::QuickStart() {
  const KnownPlayers known(game);
  known.mayBeEither ? AskWhoseGame(known) : SignInAs(known.last);
}

void UserAccount::AskWhoseGame(const KnownPlayers& known) {
  const auto close = [this] {
    // The dialog is closed but whoseGame_ still holds it, so the record passed to `chosen` stays
    // valid for SignInAs.
    whoseGame_->Close();
    loginSp_->showButton();
  };
  whoseGame_ = base::MakeRef<WhoseGame>(shell_.maker);
  whoseGame_->chosen = {this, [this, close](const Value& player) {
                          close();
                          SignInAs(player);
                        }};
  whoseGame_->cancelled = {this, close};
  loginSp_->hideButton();
  whoseGame_->Ask(known);
}

void UserAccount::SignInAs(const Value& player) {
  AccountForm form{.account = player["account"].textOr(""), .uid = player["uid"].textOr("")};
  // Without an account the uid alone goes to Login, and it may be empty too. With an account, a
  // kept password leads to Register, and a missing one to the account dialog.
  if (form.account.empty()) return proxy()->Login(form);
  form.password = game.ground.cookie.getUsrPwd(form.uid).value_or("");
  form.refused = opening.Guard([this] { OpenAccounts(); });  // it may have changed elsewhere
  form.password.empty() ? OpenAccounts() : proxy()->Register(form, true);
}

void UserAccount::SignInByChannel() {
  const auto& login = shell_.slots.channel.Login;
  // Without a channel function a default answer takes the same way, so OnChannel alone decides
  // what follows.
  login.filled() ? login({this, &UserAccount::OnChannel}) : OnChannel({});
}

void UserAccount::OnChannel(const ChannelAnswer& answer) {
  if (answer.code == ChannelAnswer::kOwnAccounts) {
    base::ReportError("sign-in", "the store knows no loginType \"" + loginType_ + '"');
    return QuickStart();
  }
  const core::Configuration& cfg = game.configuration;
  // An answer other than kOwnAccounts counts 560 and then one of 562, 563 and 564. One that is
  // done but lacks a password gives 560 and 563.
  AddNewPlayerCount(560);
  if (answer.code != ChannelAnswer::kDone) {
    AddMsg(cfg.text("useraccount", "platformLoginErr") + std::to_string(answer.code));
    return AddNewPlayerCount(562);
  }
  if (answer.account.empty() || answer.password.empty()) {
    AddMsg(cfg.text("useraccount", "platformMissInfo"));
    return AddNewPlayerCount(563);
  }
  AddNewPlayerCount(564);
  proxy()->Register({.account = answer.account, .password = answer.password}, true);
}

// ---- Sign-in by an account

void UserAccount::OpenAccounts() {
  loginSp_->hideButton();
  // The dialog is made once and then shown again, until release() drops it.
  if (slUserAccount_) return slUserAccount_->Show();
  slUserAccount_ = base::MakeRef<SLUserAccount>(shell_.maker);
  slUserAccount_->loginFun = {this, &UserAccount::OnLogin};
  slUserAccount_->registerFun = {this, &UserAccount::OnRegister};
  slUserAccount_->closeCall = {this, [this] { loginSp_->showButton(); }};
  slUserAccount_->Open();
}

void UserAccount::OnLogin(const AccountForm& form) {
  // The trouble is a key into the "useraccount" texts, which TellAbove looks up; an empty one
  // means that the form may be sent.
  const std::string trouble = TroubleWithLogin(form);
  trouble.empty() ? proxy()->Login(form) : TellAbove(slUserAccount_, trouble);
}

void UserAccount::OnRegister(const AccountForm& form) {
  const std::string trouble = TroubleWithRegistration(form);
  if (!trouble.empty()) return TellAbove(slUserAccount_->registAccount, trouble);
  // The question is asked only if this device knows a guest whose game could be taken along.
  const std::string guest = KnownPlayers(game).guest["uid"].textOr("");
  guest.empty() ? proxy()->Register(form) : OfferToTakeAlong(form, guest);
}

void UserAccount::TellAbove(const base::Ref<Dialog>& window, const std::string& trouble) {
  window->Hide();
  // Holds its own reference, as the member may be emptied while the message is up. A window that
  // was closed meanwhile must not be shown again.
  const auto back = [window](const core::MsgAnswer&) {
    if (window->isOpen()) window->Show();
  };
  AddMsg({.info = game.configuration.text("useraccount", trouble), .callBackFun = {this, back}});
}

void UserAccount::OfferToTakeAlong(const AccountForm& form, const std::string& guest) {
  const core::Configuration& cfg = game.configuration;
  const auto answer = [this, form, guest](const core::MsgAnswer& given) {
    AccountForm next = form;
    // Button 0 registers with the guest's uid, button 1 without it, and a negative one registers
    // nothing.
    if (given.button == 0) next.uid = guest;
    if (given.button >= 0) proxy()->Register(next);
  };
  AddMsg(
      {.info = cfg.text("useraccount", "takeAlong"),
       .title = cfg.text("useraccount", "takeAlongTitle"),
       .btns = {{cfg.text("useraccount", "takeAlongYes"), cfg.text("useraccount", "takeAlongNo")}},
       .callBackFun = {this, answer}});
}

}  // namespace shell
