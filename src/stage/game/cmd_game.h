// cmd_game.h
// The door for data to the fights. Who wants one sends a request:
//
//   {upload}     goes to the server with the ticket: who fights where
//   {local}      stays here: gameId, the name of the level, and what the stage shall know
//   {closeOpen}  a call to make at the end, in place of the way back to the map
#pragma once

#include "core/patterns/base_command.h"

namespace stage {

class CmdGame : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace stage
