// wardrobe.h
// A player's clothes: each hero wears one piece, the others hang in the wardrobe that all share.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"
#include "localserver/world.h"

namespace localserver {

// Clothes change places as whole records, since records merge. "fixed" is the level up to which the
// hero has what the clothing gives for good.
base::Value Whole(const base::Value& clothing);

bool Owns(const Player& player, const std::string& id);
// Hangs up a new piece, and answers where.
std::string HangUp(Player& player, const std::string& id);

// The chest for the best grades of a chapter holds what names this "chapter" in "propsConFas".
// Hangs up what is missing of the chests that he has opened, also before they held it; answers the
// names.
std::vector<std::string> UnpackChests(const World& world, Player& player);

}  // namespace localserver
