// user_account.h
// The title screen: finds a game server, shows the title, and turns what the player chooses there
// into a sign-in: at once with what is known of him, or by an account of his own.
#pragma once

#include <optional>
#include <string>

#include "core/patterns/base_ui.h"
#include "shell/account/login_titles.h"
#include "shell/account/proxy_user_account.h"
#include "shell/account/sl_user_account.h"
#include "shell/account/whose_game.h"
#include "shell/slots.h"
#include "ui/place/sl_window_contain.h"

namespace shell {

class Shell;

class UserAccount : public core::BaseUi {
 public:
  UserAccount(core::GameManager& game, Shell& shell);

  void init() override;
  void release() override;
  void refresh() override;

 private:
  void OnState(core::NoticeEvent&) { refresh(); }

  // The server
  void FindServer();
  void OnServers(bool found);

  // The title
  void ShowTitle();
  void OnTitle();
  void OnButton(LoginTitles::Button button);
  bool usesOwnAccounts() const;

  // Sign-in
  void QuickStart();
  void AskWhoseGame(const KnownPlayers& known);
  void SignInAs(const base::Value& player);
  void SignInByChannel();
  void OnChannel(const ChannelAnswer& answer);
  void OpenAccounts();
  void OnLogin(const AccountForm& form);
  void OnRegister(const AccountForm& form);
  void OfferToTakeAlong(const AccountForm& form, const std::string& guest);
  // A window makes room for a message, and comes back however that is closed.
  void TellAbove(const base::Ref<Dialog>& window, const std::string& trouble);
  ui::Ref<ProxyUserAccount> proxy() { return GetProxy<ProxyUserAccount>(); }

  Shell& shell_;
  int state_ = -1;  // the screen that was handled last
  std::string loginType_;
  base::Ref<LoginTitles> loginSp_;
  base::Ref<ui::SLWindowContain> loginSpContain_;
  base::Ref<SLUserAccount> slUserAccount_;
  base::Ref<WhoseGame> whoseGame_;
  base::Handle<> busy_;                         // while it looks for a server
  std::optional<LoginTitles::Button> pressed_;  // before there was a server
};

}  // namespace shell
