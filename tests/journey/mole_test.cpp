// The chase along the mole, from the hub's card to the prize in the bag.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/gunner.h"

namespace {

// Frames until the outcome; a picture every few seconds.
int Chase(ActivityPlayer& player, Gunner::Habit habit, const std::string& pictures) {
  constexpr int kMost = 30 * 120, kPicture = 90;
  const auto stage = player.program.fights.currentGame();
  Gunner gunner(player.driver, player.program.fights.world, habit);
  int frames = 0;
  for (; frames < kMost && !stage->isOver(); ++frames) {
    if (frames % kPicture == 0) player.Save(pictures + std::to_string(1000 + frames / 30));
    gunner.Act();
    player.driver.Step();
    player.driver.time.workers.Settle();
  }
  gunner.Rest();
  return frames;
}

int CountItems(ActivityPlayer& player) {
  int count = 0;
  for (const auto& [place, item] : player.Own("2.props").entries()) count += item["num"].toInt();
  return count;
}

TEST(Mole, IsWonByWhoShootsAndSteers) {
  for (const Hero hero : {Hero::Xiaobai, Hero::Xiaoju}) {
    SCOPED_TRACE(int(hero));
    ActivityPlayer player(Activity::Mole, hero);
    ASSERT_TRUE(player.Enter());
    const int money = player.Own("0.gameMoney").toInt(), items = CountItems(player);
    const auto stage = player.program.fights.currentGame();
    const int frames = Chase(player, Gunner::Habit::Shoots, "mole" + std::to_string(int(hero)));
    ASSERT_TRUE(stage->win);
    EXPECT_LT(frames, 30 * 60) << "longer would cost him the S";
    const double shot = stage->hero()->score();
    ASSERT_TRUE(player.GoHome());

    constexpr int kLeastForA = 4000;
    const base::Value record = player.Own("6.actwar.a4");
    EXPECT_EQ(record["lastTimes"].toInt(), 1);
    EXPECT_GE(record["nowScoce"].toInt() - shot, kLeastForA);
    EXPECT_GT(player.Own("0.gameMoney").toInt(), money);
    EXPECT_GT(CountItems(player), items);
  }
}

TEST(Mole, IsLostWithIdleHands) {
  ActivityPlayer player(Activity::Mole);
  ASSERT_TRUE(player.Enter());
  const auto stage = player.program.fights.currentGame();
  Chase(player, Gunner::Habit::Stands, "idle");
  EXPECT_TRUE(stage->isOver() && !stage->win);
  ASSERT_TRUE(player.GoHome());
  EXPECT_FALSE(player.Own("6.actwar.a4").isRecord()) << "only a win counts";
}

}  // namespace
