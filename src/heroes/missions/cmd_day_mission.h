// cmd_day_mission.h
// What data may want of the missions: {type, …} with the types of `ConstDayMission`.
#pragma once

#include "core/patterns/base_command.h"

namespace heroes {

class CmdDayMission : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace heroes
