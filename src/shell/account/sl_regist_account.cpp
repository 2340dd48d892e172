#include "shell/account/sl_regist_account.h"

namespace shell {

SLRegistAccount::SLRegistAccount(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/cfgRegistAccount..cfg") {
  cancelItem = "quxiao";
}

void SLRegistAccount::OnBuilt() { ShowPassword(false); }

void SLRegistAccount::ShowPassword(bool shown) {
  isDisplay_ = shown;
  Set("duihao", "visible", shown);
  Set("password", "displayAsPassword", !shown);
}

void SLRegistAccount::OnClick(std::string_view key) {
  if (key == "quxiao") cancelFun();
  if (key == "jizhu") ShowPassword(!isDisplay_);
  if (key != "zhuce") return;
  const std::string password = TextOf("password");
  registerFun({.account = TextOf("account"), .password = password, .again = password});
}

}  // namespace shell
