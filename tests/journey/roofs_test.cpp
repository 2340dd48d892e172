// A race over the roofs to the cable car.
#include <gtest/gtest.h>

#include "tests/journey/players/activity_player.h"
#include "tests/journey/players/runner.h"
#include "tests/journey/players/street.h"

namespace {

TEST(Roofs, AreWonByWhoJumpsAndStrikes) { ExpectWins<Runner>(Activity::Roofs, kS); }

// He runs into everything, stands up once, and has had enough the second time.
TEST(Roofs, AreLostWithHandsInTheLap) {
  ActivityPlayer player(Activity::Roofs);
  ASSERT_TRUE(player.Enter());
  const auto hero = player.stage().hero();
  const auto falls = [&] { return hero->life() <= 0; };
  ASSERT_TRUE(player.PlayWith(ActivityPlayer::Idle(), falls));
  ASSERT_TRUE(player.Tap("sure"));
  ASSERT_TRUE(player.Tap("pause"));
  const double x = hero->x();
  player.Pause();
  EXPECT_EQ(hero->x(), x);
  player.Save("paused");
  ASSERT_TRUE(player.Tap("goon"));
  EXPECT_GT(hero->x(), x);
  ASSERT_TRUE(player.PlayWith(ActivityPlayer::Idle(), falls));
  ASSERT_TRUE(player.Tap("cancel"));
  const auto outcome = player.PlayOut(ActivityPlayer::Idle());
  EXPECT_TRUE(outcome.isHome && !outcome.isWon);
  EXPECT_EQ(outcome.wins, 0);
}

// What counts is a look at what comes: there are four tenths of a second for each jump and blow. A
// tap is enough for what is low.
TEST(Roofs, ForgiveALittle) {
  constexpr struct {
    Runner::Habit habit;
    const char* result;
  } kRows[] = {
      {{.reach = 50}, "faled"},
      {{.reach = 80}, "wid"},
      {{.reach = 190}, "wid"},
      {{.reach = 260}, "faled"},
      {{.press = 3}, "wid"},
      {{.press = 5}, "wid"},
      {{.press = 10}, "wid"},
      {{.press = 3, .byFingers = true}, "wid"},
      {{.press = 5, .byFingers = true}, "wid"},
      {{.press = 10, .byFingers = true}, "wid"},
  };
  for (const auto& [habit, result] : kRows) {
    Street street;
    ASSERT_TRUE(street.Enter("roofs"));
    Runner runner(street.driver(), street.world(), habit);
    while (street.result == "enter") {
      runner.Act();
      street.Step();
    }
    EXPECT_EQ(street.result, result)
        << habit.reach << " " << habit.press << (habit.byFingers ? " by fingers" : " by keys");
  }
}

}  // namespace
