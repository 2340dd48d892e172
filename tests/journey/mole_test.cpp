// The chase along the mole, from the hub's card to the prize in the bag.
#include <gtest/gtest.h>

#include "tests/journey/players/activity_player.h"
#include "tests/journey/players/gunner.h"

namespace {

TEST(Mole, IsWonByWhoShootsAndSteers) { ExpectWins<Gunner>(Activity::Mole, kA); }

TEST(Mole, IsLostWithIdleHands) { ExpectLoss(Activity::Mole); }

}  // namespace
