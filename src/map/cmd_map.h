// cmd_map.h
// What data may tell the map: to open a stage, to start a fight, to close, and what to ask of the
// server.
#pragma once

#include <functional>

#include "core/patterns/base_command.h"

namespace world {
struct FightOrder;
}

namespace map {

using FightSlot = std::function<void(world::FightOrder)>;  // begins it

class CmdMap : public core::BaseCommand {
 public:
  CmdMap(core::GameManager& game, const FightSlot& fight) : BaseCommand(game), fight_(fight) {}
  void execute(core::NoticeEvent& event) override;

 private:
  void AskServer(std::string_view type, const base::Value& order);

  const FightSlot& fight_;  // of the room
};

// The ways out of the map, which its screen takes, too: into a fight, and back, by a call of data's
// or to a state; below 0: the hub.
void BeginFight(core::GameManager& game, const FightSlot& fight, world::FightOrder order);
void Leave(core::GameManager& game, const base::Value& closeOpen, int backState);

}  // namespace map
