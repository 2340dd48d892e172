// cmd_bag.h
// What the bag wants: {type, …} with the types of `ConstBag`.
#pragma once

#include "core/patterns/base_command.h"

namespace heroes {

class CmdBag : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace heroes
