// missions.h
// What players do every day, by the table "dayMission". `count` of a mission names what raises its
// count: win, sweep, forge, skill, buy, use, awaken or claim.
#pragma once

#include <string_view>

#include "localserver/world.h"

namespace localserver {

void CountMission(const World& world, Player& player, std::string_view what);
// The same for a call that has just succeeded; most of them count nothing.
void CountMission(const World& world, Player& player, int request);

// Notes with missions that are about heroes who can still do them: what nobody can do isn't given.
void OfferMissions(const World& world, Player& player);

}  // namespace localserver
