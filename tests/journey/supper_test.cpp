// The last bowl of the night: five people push for it, and who throws them into the nets before the
// clock has run down gets it.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/catcher.h"
#include "tests/journey/street.h"

namespace {

constexpr int kSecond = 30, kClock = 60 * kSecond;  // ticks

class Supper : public testing::TestWithParam<Hero> {};
INSTANTIATE_TEST_SUITE_P(Heroes, Supper, testing::Values(Hero::Xiaobai, Hero::Xiaoju));

TEST_P(Supper, IsWonAndPaid) {
  constexpr int kA = 4000, kScore = 5 * 100, kCoins = 240;
  const std::string name = "supper" + std::to_string(int(GetParam()));
  ActivityPlayer player(Activity::Supper, GetParam());
  ASSERT_TRUE(player.Enter());
  const auto coins = player.program.game.player.account.gold();
  const auto stage = player.program.fights.currentGame();
  Catcher catcher(player.driver, player.program.fights.world);
  for (int frame = 0; frame < kClock && !stage->isOver(); ++frame) {
    catcher.Act();
    player.driver.Step();
    player.driver.time.workers.Settle();
    if (frame % kSecond == 0) player.Save(name + "_" + std::to_string(100 + frame / kSecond));
  }
  EXPECT_TRUE(stage->win);
  ASSERT_TRUE(player.GoHome());
  const base::Value record = player.Own("6.actwar.a1");
  EXPECT_EQ(record["lastTimes"].toInt(), 1);
  EXPECT_GE(record["nowScoce"].toInt(), kScore + kA);
  EXPECT_GE(player.program.game.player.account.gold(), coins + kCoins);
}

TEST(Supper, IsLostWithHandsInOnesLap) {
  ActivityPlayer player(Activity::Supper);
  ASSERT_TRUE(player.Enter());
  const auto stage = player.program.fights.currentGame();
  player.driver.Step(kClock + kSecond);
  EXPECT_TRUE(stage->isOver());
  EXPECT_FALSE(stage->win);
  ASSERT_TRUE(player.GoHome());
  EXPECT_EQ(player.Own("6.actwar.a1")["lastTimes"].toInt(), 0);
}

TEST(Supper, WhoLiesOnTheGroundIsLiftedAndThrownAsAnybodyElse) {
  double lengths[2];
  for (const bool lies : {false, true}) {
    Street street;
    ASSERT_TRUE(street.Enter("supper"));
    const auto hero = street.stage().hero();
    auto* enemy = street.world().scene.GetObject<world::SceneObject>("a1");
    hero->SetPosition({700, 0, 240});
    enemy->SetPosition({750, 0, 240});
    if (lies) enemy->PlayAction("pickUpThrow_1");
    hero->PlayAction("catch", {.angle = 0, .times = 0});
    street.driver().Step(25);
    EXPECT_EQ(enemy->action(), "pickUpThrow");
    hero->PlayAction("throw", {.times = 0});
    while (enemy->action() == "pickUpThrow") street.Step();
    lengths[lies] = enemy->x() - hero->x();
  }
  EXPECT_EQ(lengths[0], lengths[1]);
}

// How late somebody does what he sees, in ticks, and how many of ten such players win.
struct Row {
  int late, least, most;
};

TEST(Supper, AsksForAQuickEye) {
  constexpr int kPlayers = 10;
  for (const auto& [late, least, most] :
       {Row{0, 10, 10}, Row{4, 9, 10}, Row{8, 6, 10}, Row{15, 0, 5}}) {
    int wins = 0;
    for (int seed = 0; seed < kPlayers; ++seed) {
      Street street;
      ASSERT_TRUE(street.Enter("supper"));
      street.world().random = base::Random(seed);
      Catcher catcher(street.driver(), street.world(), late);
      int frame = 0;
      for (; frame < kClock + kSecond && street.result == "enter"; ++frame) {
        catcher.Act();
        street.Step();
      }
      if (std::getenv("TRACE"))
        std::printf("%d: %d frames %d life %.0f\n", late, street.result == "wid", frame,
                    street.stage().hero()->life());
      wins += street.result == "wid";
    }
    EXPECT_GE(wins, least) << late;
    EXPECT_LE(wins, most) << late;
  }
}

}  // namespace
