// cmd_grow.h
// What the screen of a sleeping hero wants: {type, …} with the types of `ConstGrow`.
#pragma once

#include "core/patterns/base_command.h"

namespace heroes {

class CmdGrow : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace heroes
