// base_command.h
// The base of every command: `execute` looks at `event.body["type"]`.
#pragma once

#include "core/patterns/game_calls.h"

namespace core {

class BaseCommand : public CCommand, protected GameCalls {
 public:
  explicit BaseCommand(GameManager& game) : GameCalls(game) {}
};

}  // namespace core
