// A race over the roofs to the cable car.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/runner.h"
#include "tests/journey/street.h"

namespace {

class RoofsPlayer : public ActivityPlayer {
 public:
  explicit RoofsPlayer(Hero hero = Hero::Xiaobai) : ActivityPlayer(Activity::Roofs, hero) {}

  stage::GameCopyBase& race() { return *program.fights.currentGame(); }
  world::SceneObject& hero() { return *race().hero(); }
  // Until the outcome, or until he falls. A picture every few seconds.
  void Run(bool tries = true) {
    constexpr int kMost = 90 * 30, kPicture = 60;  // ticks
    Runner runner(driver, program.fights.world);
    for (int tick = 0; tick < kMost && !race().isOver() && hero().life() > 0; ++tick) {
      if (tries && tick % kPicture == 0) Save("run" + std::to_string(1000 + tick));
      if (tries) runner.Act();
      driver.Step();
      driver.time.workers.Settle();
    }
    runner.Rest();
  }
  int Food() {
    int count = 0;
    for (const char* prize : {"prop1", "prop2", "prop3"}) {
      count += program.game.player.items.Count(prize);
    }
    return count;
  }
};

TEST(Roofs, AreWonByWhoJumpsAndStrikes) {
  for (const Hero who : {Hero::Xiaobai, Hero::Xiaoju}) {
    SCOPED_TRACE(int(who));
    RoofsPlayer player(who);
    ASSERT_TRUE(player.Enter());
    const double gold = player.Own("0.gameMoney").toNumber();
    const int food = player.Food();
    player.Run();
    ASSERT_TRUE(player.race().isOver() && player.race().win);
    const int score = player.hero().score();
    ASSERT_TRUE(player.GoHome());
    constexpr int kS = 5000, kReward = 400;  // the least quality of an S: nothing has hurt him
    const base::Value played = player.Own("6.actwar.a0");
    EXPECT_EQ(played["lastTimes"].toInt(), 1);
    EXPECT_GE(played["nowScoce"].toInt(), score + kS);
    EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold + kReward);
    EXPECT_GT(player.Food(), food);
  }
}

// He runs into everything, stands up once, and has had enough the second time.
TEST(Roofs, AreLostWithHandsInTheLap) {
  RoofsPlayer player;
  ASSERT_TRUE(player.Enter());
  player.Run(false);
  ASSERT_TRUE(player.Tap("sure"));
  ASSERT_TRUE(player.Tap("pause"));
  const double x = player.hero().x();
  player.Pause();
  EXPECT_EQ(player.hero().x(), x);
  player.Save("paused");
  ASSERT_TRUE(player.Tap("goon"));
  EXPECT_GT(player.hero().x(), x);
  player.Run(false);
  ASSERT_TRUE(player.Tap("cancel"));
  player.Pause();
  EXPECT_TRUE(player.race().isOver() && !player.race().win);
  ASSERT_TRUE(player.GoHome());
  EXPECT_TRUE(player.Own("6.actwar.a0").isNothing());
}

// What counts is a look at what comes: there are four tenths of a second for each jump and blow.
TEST(Roofs, ForgiveALittle) {
  constexpr std::pair<double, const char*> kRows[] = {
      {50, "faled"}, {80, "wid"}, {190, "wid"}, {260, "faled"}};
  for (const auto& [reach, result] : kRows) {
    Street street;
    ASSERT_TRUE(street.Enter("roofs"));
    Runner runner(street.driver(), street.world(), reach);
    while (street.result == "enter") {
      runner.Act();
      street.Step();
    }
    EXPECT_EQ(street.result, result) << reach;
  }
}

}  // namespace
