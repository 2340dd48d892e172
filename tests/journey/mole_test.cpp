// The chase along the mole, from the hub's card to the prize in the bag.
#include <gtest/gtest.h>

#include "tests/journey/players/activity_player.h"
#include "tests/journey/players/gunner.h"
#include "tests/journey/players/street.h"

namespace {

TEST(Mole, IsWonByWhoShootsAndSteers) { ExpectWins<Gunner>(Activity::Mole, kA); }

TEST(Mole, IsLostWithIdleHands) { ExpectLoss(Activity::Mole); }

// Whoever stands still and shoots loses crates, and the barrels find him, even with much more life.
TEST(Mole, WantsThatOneSteers) {
  constexpr int kPlayers = 6;
  constexpr struct {
    double life;
    bool steers;
    int least, most;  // wins
  } kRows[] = {{260, true, kPlayers, kPlayers}, {260, false, 0, 0}, {340, false, 0, kPlayers / 2 - 1}};
  for (const auto& row : kRows) {
    int wins = 0;
    for (int player = 0; player < kPlayers; ++player) {
      Street street;
      street.ShowHud();
      ASSERT_TRUE(street.Enter("mole", {.life = row.life}));
      street.world().random = base::Random(player);
      const base::Ref<stage::GameCopyBase> stage(&street.stage());
      Gunner gunner(street.driver(), street.world(), row.steers);
      while (!stage->isOver()) {
        gunner.Act();
        street.Step();
      }
      wins += stage->win;
    }
    EXPECT_GE(wins, row.least) << row.life << row.steers;
    EXPECT_LE(wins, row.most) << row.life << row.steers;
  }
}

}  // namespace
