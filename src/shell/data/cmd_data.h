// cmd_data.h
// Where tables and player records are asked for and updated: see `GameManager::GetConData`,
// `GetUsrData` and `GameServer::ReturnUpdata`.
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class CmdData : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace shell
