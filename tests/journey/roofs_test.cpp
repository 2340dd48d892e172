// A race over the roofs to the cable car.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/runner.h"

namespace {

class RoofsPlayer : public ActivityPlayer {
 public:
  explicit RoofsPlayer(Hero hero = Hero::Xiaobai) : ActivityPlayer(Activity::Roofs, hero) {}

  stage::GameCopyBase& race() { return *program.fights.currentGame(); }
  world::SceneObject& hero() { return *race().hero(); }
  // Until the outcome, or until he falls.
  void Run(bool tries = true) {
    constexpr int kMost = 90 * 30;  // ticks
    Runner runner(driver, program.fights.world);
    for (int tick = 0; tick < kMost && !race().isOver() && hero().life() > 0; ++tick) {
      if (tries) runner.Act();
      driver.Step();
      driver.time.workers.Settle();
    }
    runner.Rest();
  }
};

TEST(Roofs, AreRunByWhoJumpsAndStrikes) {
  for (const Hero who : {Hero::Xiaobai, Hero::Xiaoju}) {
    RoofsPlayer player(who);
    ASSERT_TRUE(player.Enter());
    const double gold = player.Own("0.gameMoney").toNumber();
    player.Run();
    EXPECT_TRUE(player.race().isOver() && player.race().win);
    const int score = player.hero().score();
    ASSERT_TRUE(player.GoHome());
    constexpr int kA = 4000, kReward = 400;  // the least quality of an A
    const base::Value played = player.Own("6.actwar.a0");
    EXPECT_EQ(played["lastTimes"].toInt(), 1);
    EXPECT_GE(played["nowScoce"].toInt(), score + kA);
    EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold + kReward);
  }
}

// He runs into everything, stands up once, and has had enough the second time.
TEST(Roofs, AreLostWithHandsInTheLap) {
  constexpr platform::app::SurfacePoint kStandUp{874, 460}, kGiveUp{700, 460}, kPause{1068, 68};
  RoofsPlayer player;
  ASSERT_TRUE(player.Enter());
  const auto falls = [&] {
    player.Run(false);
    const bool isAsked = player.Await([&] { return player.Shows("还能打！"); });
    player.Pause(30);
    player.Save("fallen");
    return isAsked;
  };
  ASSERT_TRUE(falls());
  player.driver.Tap(kStandUp);
  player.Pause(15);
  player.driver.Tap(kPause);
  player.Pause();
  player.Save("paused");
  const double x = player.hero().x();
  ASSERT_TRUE(player.Tap("goon"));
  player.Pause(15);
  EXPECT_GT(player.hero().x(), x);
  ASSERT_TRUE(falls());
  player.driver.Tap(kGiveUp);
  player.Pause();
  EXPECT_TRUE(player.race().isOver() && !player.race().win);
  ASSERT_TRUE(player.GoHome());
  EXPECT_TRUE(player.Own("6.actwar.a0").isNothing());
}

}  // namespace
