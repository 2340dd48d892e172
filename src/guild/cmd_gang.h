// cmd_gang.h
// What data may tell the guild, as {type, …} with the types of `ConstGang`. Most of it is asked of
// the server; the rest leads to the map or home.
#pragma once

#include "core/patterns/base_command.h"

namespace guild {

class CmdGang : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

// The ways out of the guild, which its screens take, too: home, and to the panel of an activity on
// the map, which leads back here.
void Leave(core::GameManager& game);
void OpenActivity(core::GameManager& game, const std::string& id);

}  // namespace guild
