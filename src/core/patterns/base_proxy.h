// base_proxy.h
// The base of every proxy: what a module asks the server for, and keeps.
#pragma once

#include "core/patterns/game_calls.h"
#include "core/server/game_server.h"

namespace core {

class BaseProxy : public CProxy, protected GameCalls {
 public:
  explicit BaseProxy(GameManager& game) : GameCalls(game) {}

 protected:
  // For what the player sees already, or does without: he waits for nothing, and reads of no
  // trouble. Only good answers are heard, by their "returndata".
  void AskQuietly(Request request, const base::Value& form,
                  base::Callback<const base::Value&> answer) const;
};

}  // namespace core
