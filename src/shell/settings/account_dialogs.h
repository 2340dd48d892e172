// account_dialogs.h
// Two dialogs about the own account: a guest binds it to an e-mail address, and whoever has one
// changes the password. They check what was typed; the owner sends it and closes them.
#pragma once

#include <string>

#include "shell/dialog.h"

namespace shell {

class AccountDialog : public Dialog {
 public:
  // The two texts that were typed.
  base::Callback<const std::string&, const std::string&> confirmed;
  base::Callback<> cancelled;

 protected:
  // `second`: the key of the lower field. The upper one is "combobox".
  AccountDialog(ui::SLUIMaker& maker, std::string description, std::string second);

  void OnShown() override;
  void OnClick(std::string_view key) override;
  // What is wrong, as the key of a text in the section "gameSet"; "": nothing.
  virtual std::string Check(const std::string& first, const std::string& second) const = 0;
  virtual void ShowPasswords(bool shown);

 private:
  const std::string second_;
  bool isDisplay_ = false;  // passwords are readable
};

class bindEmail : public AccountDialog {
 public:
  explicit bindEmail(ui::SLUIMaker& maker);

 private:
  std::string Check(const std::string& address, const std::string& password) const override;
};

class changePassWord : public AccountDialog {
 public:
  explicit changePassWord(ui::SLUIMaker& maker);

 private:
  void OnBuilt() override;
  std::string Check(const std::string& old, const std::string& password) const override;
  void ShowPasswords(bool shown) override;
};

}  // namespace shell
