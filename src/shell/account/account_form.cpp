#include "shell/account/account_form.h"

#include "common/rules/account_rules.h"

namespace shell {

namespace {

using Rule = bool (*)(std::string_view text);

std::string Check(const std::string& text, Rule rule, const char* missing, const char* broken) {
  if (text.empty()) return missing;
  return rule(text) ? "" : broken;
}

std::string CheckAccount(const AccountForm& form) {
  return Check(form.account, common::isAccount, "loginMissAccount", "loginEmailErr");
}

}  // namespace

std::string TroubleWithLogin(const AccountForm& form) {
  const std::string trouble = CheckAccount(form);
  return trouble.empty() ? Check(form.password, common::isPassword, "needPwd", "pwdErr") : trouble;
}

std::string TroubleWithRegistration(const AccountForm& form) {
  for (const std::string& trouble :
       {CheckAccount(form), Check(form.password, common::isPassword, "needNewPwd", "newPwdErr"),
        Check(form.again, common::isPassword, "newPwdCheck", "newPwdCheckErr")}) {
    if (!trouble.empty()) return trouble;
  }
  return form.password == form.again ? "" : "pwdNotSame";
}

}  // namespace shell
