// cmd_safe_house.h
// What data may want of the hub: {type, …} with the types of `ConstSafeHouse`.
#pragma once

#include "core/patterns/base_command.h"
#include "hub/calls/doors.h"

namespace hub {

class CmdSafeHouse : public core::BaseCommand {
 public:
  explicit CmdSafeHouse(core::GameManager& game) : BaseCommand(game), doors_(game) {}
  void execute(core::NoticeEvent& event) override;

 private:
  Doors doors_;
};

}  // namespace hub
