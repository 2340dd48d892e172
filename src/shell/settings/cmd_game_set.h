// cmd_game_set.h
// What players change of themselves, as dialogs and settings ask for it:
//
//   {type: cmdTypeNickName, nickName, setName}   setName: it is the first one
//   {type: getRandomUserName, sex}
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class CmdGameSet : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace shell
