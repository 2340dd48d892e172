// cmd_user_account.h
// Leads the title screen's wishes to the one who speaks with the server.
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
