// cmd_shop.h
// What shop and bag want of the trade: {type, …} with the types of `ConstShop`.
#pragma once

#include "core/patterns/base_command.h"

namespace heroes {

class CmdShop : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace heroes
