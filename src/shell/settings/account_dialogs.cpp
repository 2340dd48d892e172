#include "shell/settings/account_dialogs.h"

#include "common/rules/account_rules.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "ui/widgets/typing/sl_input_text_field.h"

namespace shell {

AccountDialog::AccountDialog(ui::SLUIMaker& maker, std::string description, std::string second)
    : Dialog(maker, std::move(description)), second_(std::move(second)) {
  tapBeside = {this, [this] { cancelled(); }};
}

// Who has a keyboard types at once, and goes on with Tab.
void AccountDialog::OnShown() {
  if (maker_.game.ground.device.equipment.platForm() != "pc") return;
  const auto first = maker_.GetItemByKey<ui::SLInputTextField>(moduleName(), "combobox");
  if (first) first->Edit();
}

void AccountDialog::OnClick(std::string_view key) {
  if (key == "quxiao") return cancelled();
  if (key == "jizhu") return ShowPasswords(isDisplay_ = !isDisplay_);
  if (key != "queding") return;
  const std::string first = TextOf("combobox"), second = TextOf(second_);
  const std::string trouble = Check(first, second);
  if (trouble.empty()) return confirmed(first, second);
  maker_.game.AddMsg(maker_.game.configuration.text("gameSet", trouble));
}

void AccountDialog::ShowPasswords(bool shown) {
  Set("duihao", "visible", shown);
  Set(second_, "displayAsPassword", !shown);
}

bindEmail::bindEmail(ui::SLUIMaker& maker)
    : AccountDialog(maker, "res/cfg/uiConfig_bindEmail.cfg", "password") {}

std::string bindEmail::Check(const std::string& address, const std::string& password) const {
  if (address.empty() || password.empty()) return "emptyErr";
  return common::isAccount(address) ? "" : "emailAdress";
}

changePassWord::changePassWord(ui::SLUIMaker& maker)
    : AccountDialog(maker, "res/cfg/uiConfig_changePassWord.cfg", "passWord") {}

void changePassWord::OnBuilt() {
  SetLine("userAccount", maker_.game.session.account, {.top = 35, .width = 212, .letters = 20});
}

std::string changePassWord::Check(const std::string& old, const std::string& password) const {
  return old.empty() || password.empty() ? "passEmptyErr" : "";
}

void changePassWord::ShowPasswords(bool shown) {
  AccountDialog::ShowPasswords(shown);
  Set("combobox", "displayAsPassword", !shown);
}

}  // namespace shell
