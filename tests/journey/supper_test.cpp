// The last bowl of the night: five people push for it, and who throws them into the nets before the
// clock has run down gets it.
#include <gtest/gtest.h>

#include "tests/journey/activity_player.h"
#include "tests/journey/catcher.h"
#include "tests/journey/street.h"

namespace {

constexpr int kSecond = 30, kClock = 60 * kSecond;  // ticks

struct Guest : ActivityPlayer {
  explicit Guest(Hero hero = Hero::Xiaobai) : ActivityPlayer(Activity::Supper, hero) {}

  // Hands off once it came about, which is the answer.
  bool PlayUntil(const std::function<bool()>& there, const std::string& pictures = "") {
    Catcher catcher(driver, program.fights.world);
    for (int frame = 0; frame < kClock && !there(); ++frame) {
      catcher.Act();
      driver.Step();
      driver.time.workers.Settle();
      if (!pictures.empty() && frame % kSecond == 0) Save(pictures + std::to_string(1000 + frame));
    }
    const bool came = there();
    catcher.Rest();
    return came;
  }
  stage::GameCopyBase& stage() { return *program.fights.currentGame(); }
  int Food() {
    int count = 0;
    for (const char* prize : {"prop1", "prop2", "prop3"})
      count += program.game.player.items.Count(prize);
    return count;
  }
};

class Supper : public testing::TestWithParam<Hero> {};
INSTANTIATE_TEST_SUITE_P(Heroes, Supper, testing::Values(Hero::Xiaobai, Hero::Xiaoju));

TEST_P(Supper, IsWonAndPaid) {
  constexpr int kA = 4000, kScore = 5 * 100, kCoins = 240;
  const std::string name = "supper" + std::to_string(int(GetParam())) + "_";
  Guest guest(GetParam());
  ASSERT_TRUE(guest.Enter());
  const core::Account& account = guest.program.game.player.account;
  const auto coins = account.gold();
  const int food = guest.Food();
  EXPECT_TRUE(guest.PlayUntil([&] { return guest.stage().isOver(); }, name));
  EXPECT_TRUE(guest.stage().win);
  guest.Pause(20);
  guest.Save(name + "won");
  ASSERT_TRUE(guest.GoHome());
  const base::Value record = guest.Own("6.actwar.a1");
  EXPECT_EQ(record["lastTimes"].toInt(), 1);
  EXPECT_GE(record["nowScoce"].toInt(), kScore + kA);
  EXPECT_GE(account.gold(), coins + kCoins);
  EXPECT_GT(guest.Food(), food);
}

TEST(Supper, IsLostWithHandsInOnesLap) {
  Guest guest;
  ASSERT_TRUE(guest.Enter());
  const auto stage = guest.program.fights.currentGame();
  guest.driver.Step(kClock + kSecond);
  EXPECT_TRUE(stage->isOver());
  EXPECT_FALSE(stage->win);
  ASSERT_TRUE(guest.GoHome());
  EXPECT_EQ(guest.Own("6.actwar.a1")["lastTimes"].toInt(), 0);
}

TEST(Supper, GoesOnAfterAPauseAndAFall) {
  Guest guest;
  ASSERT_TRUE(guest.Enter());
  const auto hero = guest.stage().hero();
  const auto carries = [&] { return hero->catchSlave && hero->playerControlMove(); };
  ASSERT_TRUE(guest.PlayUntil(carries));
  ASSERT_TRUE(guest.Tap("pause") && guest.Tap("goon"));
  ASSERT_TRUE(guest.PlayUntil(carries));
  hero->Hited({.life = hero->life()});
  EXPECT_FALSE(hero->catchSlave);
  ASSERT_TRUE(guest.Tap("sure"));
  EXPECT_TRUE(guest.PlayUntil([&] { return guest.stage().isOver(); }));
  EXPECT_TRUE(guest.stage().win);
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

TEST(Supper, NobodyIsLostBehindTheStall) {
  constexpr double kKerb = 470;
  for (const bool throws : {false, true}) {
    Street street;
    ASSERT_TRUE(street.Enter("supper"));
    const auto hero = street.stage().hero();
    auto* enemy = street.world().scene.GetObject<world::SceneObject>("a1");
    hero->SetPosition({600, 0, kKerb - 5});
    enemy->SetPosition({600, 0, kKerb - 2});
    hero->PlayAction("catch", {.angle = 270, .times = 0});
    street.driver().Step(throws ? 25 : 8);
    ASSERT_EQ(hero->catchSlave.get(), enemy);
    throws ? void(hero->PlayAction("throw", {.times = 0})) : hero->Drop();
    while (enemy->catchMaster || enemy->action() == "pickUpThrow") street.Step();
    EXPECT_LE(enemy->z(), kKerb + 1) << throws;
  }
}

// Who acts at once always wins, and who needs half a second from what he sees to what he does still
// wins every second time.
TEST(Supper, IsFairToSlowHands) {
  constexpr struct {
    int late, wins;  // ticks; of ten players
  } kRows[] = {{0, 10}, {8, 10}, {15, 5}};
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
    EXPECT_GE(wins, row.wins) << row.late;
  }
}

}  // namespace
