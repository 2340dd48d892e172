// fight_request.h
// With what the map asks for a fight.
#pragma once

#include "map/entry/entry_checks.h"
#include "world/fight_order.h"

namespace map {

// None when there is no hero to fight. `banner`: the pictures for a stage of the story.
std::optional<world::FightOrder> SltInstance(const MapData& data, const Choice& choice,
                                             const Entry& entry, world::Banner banner);

}  // namespace map
