// base_proxy.h
// The base of every proxy: what a module asks the server for, and keeps.
#pragma once

#include "core/patterns/game_calls.h"
#include "core/server/game_server.h"

namespace core {

class BaseProxy : public CProxy, protected GameCalls {
 public:
  explicit BaseProxy(GameManager& game) : GameCalls(game) {}
};

}  // namespace core
