// cmd_map.h
// What the map is told, by its screen and by others: to start a fight, to open a stage that another
// screen hands in, to close, and what to ask of the server.
#pragma once

#include "core/patterns/base_command.h"

namespace map {

class CmdMap : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  void Close(const base::Value& order);
  void StartFight(const base::Value& order);
  void ShowStage(const base::Value& order);
  bool AskServer(std::string_view type, const base::Value& order);
};

}  // namespace map
