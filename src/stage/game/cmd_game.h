// cmd_game.h
// The way into a fight and out of it. Who wants one sends a request:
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

 private:
  void Start(const base::Value& request);
  void LoadName(const base::Value& upload, const base::Value& local);
  void Enter();
  void Close();
  void Leave();  // to where the fight was asked for
};

}  // namespace stage
