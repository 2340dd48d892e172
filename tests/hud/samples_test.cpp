// The scripts of docs/scripts.md that play a part in a fight.
#include <gtest/gtest.h>

#include "ai/game_world.h"
#include "camera/camera.h"
#include "tests/hud/hud_game.h"
#include "tests/support/fight/sample_fights.h"

namespace {

// Plays sample scripts as real fights with the AI attached, and checks how they run and end. Play
// signs in, lets BringSampleFight complete the order and only then begins the fight. Opponents are
// found by the ids that the scripts give them, and must be in the scene when asked for, as
// Opponent does not check.
struct Samples : testing::Test, HudGame {
  void Play(std::string_view name) {
    ASSERT_TRUE(SignIn());
    mind.Attach(fights.desk);
    world::FightOrder order{.hero = {.id = "guest_0", .url = "hero0", .attack = 24, .life = 260},
                            .brief = {.wasHere = true}};
    BringSampleFight(name, ground.files, order);
    Begin(order);
    ASSERT_TRUE(Begins());
  }
  world::SceneObject& Opponent(const char* id) {
    return *fights.world.scene.GetObject<world::SceneObject>(id);
  }

  ai::GameWorld mind{fights.world};
};

TEST_F(Samples, TheDuelIsWonWhenThreeHaveFallen) {
  Play("duel");
  for (const char* opponent : {"first", "second", "third"}) {
    EXPECT_EQ(result, "enter");
    Opponent(opponent).SetDie();
    // Time for the next opponent to appear, or after the third for the result to change from
    // "enter".
    Step(120);
  }
  EXPECT_EQ(result, "wid");
  const base::Weak<stage::GameCopyBase> stage(fights.currentGame());
  fights.world.Empty();
  Step();
  EXPECT_FALSE(stage);  // though its script held it
}

TEST_F(Samples, TheCowardChargesAndRunsAwayWhenHeIsHalfBeaten) {
  Play("coward");
  world::SceneObject& coward = Opponent("first");
  const auto distance = [&] { return std::abs(coward.x() - hero().x()); };
  const double before = distance();
  Step(30);
  EXPECT_LT(distance(), before - 50);
  ASSERT_TRUE(Until([&] { return hero().life() < hero().maxLife(); }));
  // One below half: of 100 he keeps 49.
  coward.SetLife(coward.maxLife() / 2 - 1);
  const double near = distance();
  Step(60);
  EXPECT_GT(distance(), near + 50);
}

TEST_F(Samples, TheCameraLooksDown) {
  Play("above");
  Step(2);
  const auto camera = fights.world.scene.camera().as<camera::Camera>();
  const world::Vector at = hero().place();
  // 900 up and 300 back in z: above a hero at x 400, z 320 it stands at (400, 900, 20).
  EXPECT_EQ(camera->position(), (world::Vector{at.x, 900, at.z - 300}));
  EXPECT_EQ(camera->lookAt(), (world::Vector{at.x, 0, at.z}));
}

}  // namespace
