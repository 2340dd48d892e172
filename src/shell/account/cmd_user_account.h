// cmd_user_account.h
// What data may ask: to sign somebody in, or to register him.
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class CmdUserAccount : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  // {type, uid, account, password, savepwd, login}: see ConstUserAccount in core/names.h.
  void execute(core::NoticeEvent& event) override;
};

}  // namespace shell
