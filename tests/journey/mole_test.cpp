// The chase along the mole, from the hub's card to the prize in the bag.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/gunner.h"

namespace {

TEST(Mole, IsWonByWhoShootsAndSteers) { ExpectWins<Gunner>(Activity::Mole, kA); }

TEST(Mole, IsLostWithIdleHands) { ExpectLoss(Activity::Mole); }

}  // namespace
