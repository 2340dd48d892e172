// sl_regist_account.h
// The panel on which a new account is made. Its password is typed once; the player may look at it.
#pragma once

#include "shell/account/account_form.h"
#include "shell/dialog.h"

namespace shell {

class SLRegistAccount : public Dialog {
 public:
  explicit SLRegistAccount(ui::SLUIMaker& maker);

  base::Callback<const AccountForm&> registerFun;
  base::Callback<> cancelFun;

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void ShowPassword(bool shown);

  bool isDisplay_ = false;  // the password is readable
};

}  // namespace shell
