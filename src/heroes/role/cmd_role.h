// cmd_role.h
// What the screen of a hero wants: {type, …} with the types of `ConstRole`.
#pragma once

#include "core/patterns/base_command.h"

namespace heroes {

class CmdRole : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace heroes
