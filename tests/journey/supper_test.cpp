// The last bowl of the night: five people push for it, and who throws them into the nets before the
// clock has run down gets it.
#include <gtest/gtest.h>

#include "control/special/game_user_input_catch.h"
#include "tests/journey/players/activity_player.h"
#include "tests/journey/players/catcher.h"
#include "tests/journey/players/street.h"

namespace {

// Plays the supper whole and in small scenes, to hold its rules on catching, throwing, aiming and
// fairness. Whole games run through ActivityPlayer, or through a Street that a Catcher plays until
// its result is no longer "enter". The small scenes put the hero and the opponent "a1" at fixed
// places, start a catch, step the clock until he is held, and only then throw or drop him.
TEST(Supper, IsWonByWhoThrowsAllIntoTheNets) { ExpectWins<Catcher>(Activity::Supper, kA); }

TEST(Supper, IsLostWithHandsInTheLap) { ExpectLoss(Activity::Supper); }

TEST(Supper, GoesOnAfterAPauseAndAFall) {
  ActivityPlayer player(Activity::Supper);
  ASSERT_TRUE(player.Enter());
  Catcher catcher(player.driver, player.world());
  const auto hero = player.stage().hero();
  // Holding somebody is not enough: the pause and the fall should come while the player can also
  // steer the hero.
  const auto carries = [&] { return hero->catchSlave && hero->playerControlMove(); };
  ASSERT_TRUE(player.PlayWith(catcher, carries));
  ASSERT_TRUE(player.Tap("pause") && player.Tap("goon"));
  ASSERT_TRUE(player.PlayWith(catcher, carries));
  // The blow takes exactly the life he has left, so he falls whatever his life was, and has to let
  // go of the one he carries.
  hero->Hited({.life = hero->life()});
  EXPECT_FALSE(hero->catchSlave);
  ASSERT_TRUE(player.Tap("sure"));
  EXPECT_TRUE(player.PlayOut(catcher).isWon);
}

TEST(Supper, WhoLiesOnTheGroundIsLiftedAndThrownAsAnybodyElse) {
  double lengths[2];
  // The flag is also the index: lengths[0] is for one who stood, lengths[1] for one who lay.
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
    // Measured from the hero once the flight is over, since the catch may have moved both of them.
    lengths[lies] = enemy->x() - hero->x();
  }
  EXPECT_EQ(lengths[0], lengths[1]);
}

// From wherever he throws: the light doesn't lie.
TEST(Supper, ANetIsLitWhereAThrowCounts) {
  constexpr double kNet = 170, kMiddle = 320;
  int caught = 0, throws = 0;
  // Seven distances, 60 to 420, at two offsets make 14 throws; the last check wants more than 14 /
  // 4 = 3 of them caught.
  for (double away = 60; away < 480; away += 60) {
    for (const double aside : {0, 70}) {
      Street street;
      ASSERT_TRUE(street.Enter("supper"));
      const auto hero = street.stage().hero();
      auto* enemy = street.world().scene.GetObject<world::SceneObject>("a1");
      hero->SetPosition({kNet + away, 0, kMiddle + aside});
      // The opponent stands 40 farther from the net than the hero, who therefore turns his back on
      // it to catch him and has to turn by 180 before he can aim.
      enemy->SetPosition({kNet + away + 40, 0, kMiddle + aside});
      hero->PlayAction("catch", {.angle = 0, .times = 0});
      street.driver().Step(25);
      const auto device = hero->input().as<control::GameUserInputCatch>();
      EXPECT_EQ(device->aimedNet(), nullptr);  // he looks away from it
      hero->PlayAction("catchReadySide", {.angle = 180});
      // The light is read before the key is pressed, because the throw itself changes what is
      // aimed at.
      const auto* aimed = device->aimedNet();
      EXPECT_TRUE(!aimed || aimed->id == "net0");
      street.driver().Key('I');
      while (!enemy->action().ends_with("_1")) street.Step();
      // Of the five, four are left if this one went into the net. Light and catch must agree both
      // ways: a lit net that misses is as wrong as a dark one that catches.
      EXPECT_EQ(aimed != nullptr, device->left() == 4) << away << " " << aside;
      caught += device->left() == 4;
      ++throws;
    }
  }
  EXPECT_GT(caught, throws / 4);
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
    // A throw waits the full 25 ticks, while a drop comes after 8, early in the catch; the next
    // check makes sure that he is held in both cases.
    street.driver().Step(throws ? 25 : 8);
    ASSERT_EQ(hero->catchSlave.get(), enemy);
    throws ? void(hero->PlayAction("throw", {.times = 0})) : hero->Drop();
    while (enemy->catchMaster || enemy->action() == "pickUpThrow") street.Step();
    // He starts at 468, two short of the kerb, and may come to rest at 471 at most, where the
    // player can still reach him.
    EXPECT_LE(enemy->z(), kKerb + 1) << throws;
  }
}

// Keys lead along the street and across it, wherever the camera looks: it may not turn far away.
TEST(Supper, KeysLeadAboutWhereTheyPoint) {
  constexpr double kAcross = 270, kMost = 50;
  Street street;
  ASSERT_TRUE(street.Enter("supper"));
  Catcher catcher(street.driver(), street.world());
  while (street.result == "enter") {
    const auto camera = street.world().scene.camera().as<camera::Camera>();
    // The angle has to stay between 220 and 320 in each tick of the game, not just at its end.
    ASSERT_LT(std::abs(camera->angle() - kAcross), kMost) << street.stage().hero()->x();
    catcher.Act();
    street.Step();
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
      // The player's number is the seed, so the same ten evenings are played for each delay and
      // the rows differ only in how late the Catcher acts.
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
