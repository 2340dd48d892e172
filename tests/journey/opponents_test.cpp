// What opponents ask of a player: nothing in the first stages but that he strikes, and from the
// first captain on that he sees what is coming. Each row is played by sixteen players of the same
// habits.
#include <gtest/gtest.h>

#include "localserver/players/fights.h"
#include "tests/journey/players/street.h"

namespace {

using base::Value;
using Habit = Beginner::Habit;

constexpr int kPlayers = 16, kSecond = 30;  // ticks

class Row {
 public:
  Row(int stage, Habit habit, const Street::Hero& hero)
      : stage_(stage), habit_(habit), hero_(hero) {}
  // Of who comes by the story alone.
  Row(int stage, Habit habit) : Row(stage, habit, Street::Hero::OfLevel((stage - 1) / 2)) {}

  // True when this player wins it.
  bool Fight(int player, int attempt = 1) {
    EXPECT_TRUE(street.Enter("level" + std::to_string(stage_), hero_));
    street.world().random = base::Random(player + kPlayers * attempt);
    frames = street.Play(300 * kSecond, habit_);
    return street.result == "wid";
  }
  int Wins(int rounds = 1) {
    int wins = 0;
    for (int i = 0; i < kPlayers * rounds; ++i) wins += Fight(i % kPlayers, 1 + i / kPlayers);
    return wins;
  }

  Street street;
  int frames = 0;  // of the last fight

 private:
  const int stage_;
  const Habit habit_;
  const Street::Hero hero_;
};

TEST(Opponents, BringDownWhoStandsStill) {
  Row row(2, Habit::Stands);
  for (int player = 0; player < kPlayers; ++player) {
    EXPECT_FALSE(row.Fight(player));
    EXPECT_LT(row.frames, 60 * kSecond);
  }
}

TEST(Opponents, BlindStrikingEndsAtTheFirstCaptain) {
  EXPECT_EQ(Row(1, Habit::Strikes).Wins(), kPlayers);
  EXPECT_LT(Row(3, Habit::Strikes).Wins(), kPlayers / 2);
  EXPECT_GT(Row(3, Habit::StepsAside).Wins(), kPlayers / 2);
}

// Even for who has forged his coat after each defeat. Of ten who only strike four win, so it takes
// many to tell.
TEST(Opponents, TheLastCaptainIsNoWeakerOne) {
  constexpr Street::Hero kForged{.life = 360, .attack = 34, .defence = 18};
  constexpr int kRounds = 6;
  EXPECT_LT(Row(6, Habit::Strikes, kForged).Wins(kRounds), kRounds * kPlayers / 2);
  EXPECT_GT(Row(6, Habit::StepsAside, kForged).Wins(), kPlayers / 2);
}

TEST(Opponents, BlindStrikingWinsTheSecondStageButNoA) {
  constexpr int kA = 2;
  Row row(2, Habit::Strikes);
  int good = 0;
  for (int player = 0; player < kPlayers; ++player) {
    EXPECT_TRUE(row.Fight(player));
    const Value told = row.street.stage().GetFightResult();
    const Value report = Value::Record({{"isWin", 1},
                                        {"ctime", told["time"]},
                                        {"combo", row.street.combo},
                                        {"hitTimes", told["hitedTimes"]}});
    good += localserver::Judge(report, localserver::Fight::Story).rate <= kA;
  }
  EXPECT_LT(good, kPlayers / 2);
}

class EachStage : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Opponents, EachStage, testing::Range(1, 7));

TEST_P(EachStage, IsWonByTheSecondTryOfWhoStepsOutOfMarkedGround) {
  Row row(GetParam(), Habit::StepsAside);
  int stuck = 0;
  for (int player = 0; player < kPlayers; ++player) {
    stuck += !row.Fight(player) && !row.Fight(player, 2);
  }
  EXPECT_LE(stuck, kPlayers / 4);  // luck has its part: one in ten needs a third
}

}  // namespace
