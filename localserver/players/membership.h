// membership.h
// What a player has paid in all makes him a member of a higher level, by the lists of "pubinfo"
// under "vip": an entry for each level, from 0.
#pragma once

#include "localserver/world.h"

namespace localserver {

// Raises him to the level of "paid" that he has reached, with as much stamina as "maxTl" allows
// there. Nobody loses what he has when the lists change.
void FollowPayments(const World& world, Player& player);

}  // namespace localserver
