// cmd_map.h
// What data may tell the map: to open a stage, to start a fight, to close, and what to ask of the
// server.
#pragma once

#include "core/patterns/base_command.h"

namespace map {

class CmdMap : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  void AskServer(std::string_view type, const base::Value& order);
};

// The ways out of the map, which its screen takes, too: into a fight, and back, by a call of data's
// or to a state; below 0: the hub.
void BeginFight(core::GameManager& game, const base::Value& request);
void Leave(core::GameManager& game, const base::Value& closeOpen, int backState);

}  // namespace map
