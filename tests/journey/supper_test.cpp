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

TEST(Supper, GoesOnAfterAPauseAndAFall) {
  ActivityPlayer player(Activity::Supper);
  ASSERT_TRUE(player.Enter());
  const auto stage = player.program.fights.currentGame();
  const auto hero = stage->hero();
  Catcher catcher(player.driver, player.program.fights.world);
  const auto play = [&](const std::function<bool()>& until) {
    for (int frame = 0; frame < kClock && !until(); ++frame) {
      catcher.Act();
      player.driver.Step();
      player.driver.time.workers.Settle();
    }
    catcher.Rest();
    return until();
  };
  const auto carries = [&] { return hero->catchSlave && hero->playerControlMove(); };
  ASSERT_TRUE(play(carries));
  ASSERT_TRUE(player.Tap("pause"));
  player.Save("pause");
  ASSERT_TRUE(player.Tap("goon"));
  player.Pause(20);
  player.Save("goon");
  ASSERT_TRUE(play(carries));
  hero->SetDie();
  player.Pause(60);
  player.Save("fallen");
  ASSERT_TRUE(player.Tap("sure"));
  player.Pause(20);
  player.Save("stands");
  EXPECT_TRUE(play([&] { return stage->isOver(); }));
  EXPECT_TRUE(stage->win);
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

// The clock is fair to whoever acts a quarter of a second after he has seen, and to nobody who
// needs twice as long.
TEST(Supper, AsksForAQuickEye) {
  constexpr struct {
    int late, least, most;  // ticks; who wins of ten players
  } kRows[] = {{0, 10, 10}, {8, 9, 10}, {15, 0, 3}};
  for (const auto& row : kRows) {
    int wins = 0;
    for (int player = 0; player < 10; ++player) {
      Street street;
      ASSERT_TRUE(street.Enter("supper"));
      street.world().random = base::Random(player);
      Catcher catcher(street.driver(), street.world(), row.late);
      while (street.result == "enter") {
        catcher.Act();
        street.Step();
      }
      wins += street.result == "wid";
    }
    EXPECT_GE(wins, row.least) << row.late;
    EXPECT_LE(wins, row.most) << row.late;
  }
}

}  // namespace
