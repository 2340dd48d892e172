// cmd_gang.h
// What the screens of the guild want: {type, …} with the types of `ConstGang`. Most of it is asked of
// the server; the rest leads to the map or home.
#pragma once

#include "core/patterns/base_command.h"

namespace guild {

class CmdGang : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  void OpenActivity(const base::Value& order);
};

}  // namespace guild
