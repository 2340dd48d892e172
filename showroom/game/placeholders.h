// placeholders.h
// Screens that stand in for real ones: pictures with buttons, but true modules of the game. The hub
// leads to the map and to the bag, and the message box shows whatever `AddMsg` is told.
#pragma once

#include "core/game_manager.h"

namespace showroom {

void AddPlaceholders(core::GameManager& game);

}  // namespace showroom
