#include "shell/account/cmd_user_account.h"

#include "shell/account/proxy_user_account.h"

namespace shell {

using namespace core::ConstUserAccount;

void CmdUserAccount::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const auto proxy = GetProxy<ProxyUserAccount>();
  const AccountForm form{.account = body["account"].textOr(""),
                         .password = body["password"].textOr(""),
                         .uid = body["uid"].textOr(""),
                         .savePassword = body["savepwd"].intOr(1) != 0};
  if (body["type"].text() == cmdTypeRegister) proxy->Register(form, body["login"].toBool());
  if (body["type"].text() == cmdTypeLogin) proxy->Login(form);
}

}  // namespace shell
