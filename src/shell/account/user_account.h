// user_account.h
// The screen before the game: the title with its two buttons.
#pragma once

#include "core/patterns/base_ui.h"
#include "shell/account/login_titles.h"

namespace shell {

class UserAccount : public core::BaseUi {
 public:
  UserAccount(core::GameManager& game, ui::SLUIMaker& maker) : BaseUi(game), maker_(maker) {}
  void init() override;
  void refresh() override;
  void release() override;

 private:
  static constexpr char loginModule[] = "login";

  void FindServers();
  void OnServers(bool found);
  void OnTitle();
  void OnButton(LoginTitles::Button button);
  void QuickStart();
  void OnState(core::NoticeEvent&);
  void Send(base::Value order);

  ui::SLUIMaker& maker_;
  base::Ref<LoginTitles> loginSp_;
};

}  // namespace shell
