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
  } kRows[] = {
      {260, true, kPlayers, kPlayers}, {260, false, 0, 0}, {340, false, 0, kPlayers / 2 - 1}};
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

// Before a hero who stands at its edge, too.
TEST(Mole, TheCaptainRollsHisBarrelsOnTheMole) {
  constexpr double kLeft = 900, kRight = 1500, kBegin = 200;
  Street street;
  street.ShowHud();
  ASSERT_TRUE(street.Enter("mole", {.life = Street::kEndless}));
  street.stage().hero()->SetPosition({kRight - 30, 0, kBegin});
  int on = 0, beside = 0;
  for (int i = 0; i < 1300; ++i) {
    street.Step();
    if (auto* captain = street.world().scene.GetObject<world::SceneObject>("captain")) {
      captain->SetLife(1000);  // he throws three at a time then
    }
    street.world().scene.Each([&](world::DisplayObject& object) {
      if (!object.id.starts_with("barrel")) return true;
      const bool lies = object.x() >= kLeft && object.x() <= kRight;
      ++(lies ? on : beside);
      return true;
    });
  }
  EXPECT_GT(on, 0);
  EXPECT_EQ(beside, 0);
}

}  // namespace
