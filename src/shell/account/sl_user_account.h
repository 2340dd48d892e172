// sl_user_account.h
// The dialog in which players sign in by an account: those that have played here are offered with
// their passwords. From here a new account is made, and another server chosen.
#pragma once

#include "shell/account/account_form.h"
#include "shell/account/sl_regist_account.h"
#include "shell/account/sl_select_server.h"
#include "shell/dialog.h"

namespace shell {

class SLUserAccount : public Dialog {
 public:
  explicit SLUserAccount(ui::SLUIMaker& maker);

  void release();

  base::Callback<const AccountForm&> loginFun, registerFun;
  base::Callback<> closeCall;  // the player has tapped beside it

  const base::Ref<SLRegistAccount> registAccount;

  const base::PropertyTable& properties() const override;

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void sleep();

  base::Value KnownAccounts() const;
  void Fill(const std::string& account);  // and its password
  void InputChangeCall(const std::string& account);
  void DeleteItemCall(const std::string& account);
  void Forget(const std::string& account);
  void ShowServer();
  void OpenServers();
  void OnServer(bool confirmed, int index);

  const base::Ref<SLSelectServer> selectServer_;
};

}  // namespace shell
