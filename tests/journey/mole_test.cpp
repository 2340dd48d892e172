// The chase along the mole, from the hub's card to the prize in the bag.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/gunner.h"

namespace {

TEST(Mole, IsWonByWhoShootsAndSteers) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    SCOPED_TRACE(int(hero));
    ActivityPlayer player(Activity::Mole, hero);
    ASSERT_TRUE(player.Enter());
    const auto outcome =
        player.PlayOut(Gunner(player.driver, player.world()), "mole" + std::to_string(int(hero)));
    EXPECT_TRUE(outcome.isHome && outcome.isWon);
    EXPECT_EQ(outcome.wins, 1);
    EXPECT_GE(outcome.quality, player.kA);
    EXPECT_GT(outcome.gold, 0);
    EXPECT_GT(outcome.items, 0);
  }
}

TEST(Mole, IsLostWithIdleHands) {
  ActivityPlayer player(Activity::Mole);
  ASSERT_TRUE(player.Enter());
  const auto outcome = player.PlayOut(ActivityPlayer::Idle());
  EXPECT_TRUE(outcome.isHome && !outcome.isWon);
  EXPECT_EQ(outcome.wins, 0);
}

}  // namespace
