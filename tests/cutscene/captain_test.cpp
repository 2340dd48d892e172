// The captain's entrance, as players see it, and what they do to it.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "tests/cutscene/cinema.h"
#include "tests/support/errors.h"

namespace {

using base::Value;

struct Captain : testing::Test, Cinema {
  void SetUp() override { ASSERT_TRUE(SignIn()); }

  // Dereferenced without a check, so the captain must have come before this is called.
  world::SceneObject& captain() { return *fights.world.scene.GetObject<world::SceneObject>("c1"); }
  // All that a film might leave behind.
  std::string Traces() {
    // Returned as text, so that a difference names the count that has grown.
    const auto& layers = ground.device.layers;
    return fmt::format("{} figures, {} nodes over the scene, {} on top, {} textures",
                       fights.world.scene.count(), layers.stelvoContain->count(),
                       layers.ctn->count(), platform::draw2d::Texture::sources());
  }
  // The fight goes on as if there had been no film.
  void ExpectFight(const std::string& when) {
    auto& world = fights.world;
    EXPECT_FALSE(fights.currentGame()->isInScript()) << when;
    EXPECT_TRUE(fights.currentGame()->contain->visible()) << when;
    // The film looks through a camera of its own; afterwards the view must hold the scene's again,
    // the same object.
    EXPECT_EQ(world.view->camera().get(), &world.scene.camera()->camera3D()) << when;
    EXPECT_TRUE(hero().visible() && hero().input()->isActive()) << when;
    EXPECT_TRUE(captain().visible()) << when;
    EXPECT_EQ(captain().speed, 6) << when;
    EXPECT_FALSE(captain().ignoreMapHeight) << when;
    const double life = captain().life();
    // A real hit shows that he can be hurt again and loses exactly 20. His life is put back
    // afterwards, because this check runs many times on the same captain.
    captain().Hited({.attacker = &hero(), .life = 20});
    EXPECT_EQ(captain().life(), life - 20) << when;
    captain().SetLife(life);
  }
  // Again, from the hero's first step onto the last screen.
  void PlayAgain() {
    fights.currentGame()->PlayScript("res/world/gamelevel/level3/captain", "again");
    Step(2);
  }
  // Skipping takes two taps, with a few frames between them so that they count as separate ones.
  void TapTwice() {
    driver.Tap({500, 300});
    Step(3);
    driver.Tap({500, 300});
  }
};

TEST_F(Captain, ComesAndWantsToFight) {
  ASSERT_TRUE(MeetTheCaptain());
  int frames = 0;
  // The limit of 600 frames keeps a film that does not end from hanging the test.
  for (; films.playing() && frames < 600; ++frames) {
    if (frames % 6 == 0) Save("film" + std::to_string(1000 + frames));
    Step();
  }
  // At 30 frames a second the film lasts between seven and nine seconds, 210 to 270 frames.
  EXPECT_GT(frames, 7 * 30);
  EXPECT_LT(frames, 9 * 30);
  ExpectFight("at the end");
  EXPECT_LT(std::abs(captain().x() - hero().x()), 400) << "he is in the picture";
  Step(3);
  EXPECT_TRUE(Shows("4x")) << "his life";
  for (int i = 0; i < 15; ++i) {
    // Numbers from 2000 on keep these pictures sorted behind those of the film, which start at
    // 1000.
    Save("film" + std::to_string(2000 + i * 8));
    Step(8);
  }
  EXPECT_NE(captain().x(), 2040) << "he comes for the hero";
}

TEST_F(Captain, CanBeSkippedAndLeftInEachSecond) {
  ASSERT_TRUE(MeetTheCaptain());
  ASSERT_TRUE(Until([this] { return !films.playing(); }, 0.2));
  // Four seconds for the effects to fade, so that the counts to compare with hold nothing passing.
  // The same wait comes before the second count.
  Step(120);
  const std::string traces = Traces();
  // Six films are skipped here and seven left below, so even one object lost per film would show
  // in the counts at the end.
  for (int second = 2; second < 8; ++second) {
    PlayAgain();
    Step(second * 30);
    TapTwice();
    // Until counts in minutes here: 1.5 / 60 is a second and a half.
    EXPECT_TRUE(Until([this] { return !films.playing(); }, 1.5 / 60)) << second;
    ExpectFight("skipped after " + std::to_string(second));
  }
  for (int second = 0; second < 7; ++second) {
    PlayAgain();
    Step(second * 30);
    driver.app.lifecycle.SetMinimised(true);
    // 400 frames are longer than the whole film, so it would be over if it ran on while the player
    // is away.
    Step(400);
    EXPECT_TRUE(films.playing()) << "it waits for him";
    driver.app.lifecycle.SetMinimised(false);
    EXPECT_TRUE(Until([this] { return !films.playing(); }, 0.4)) << second;
    ExpectFight("away after " + std::to_string(second));
  }
  Step(120);
  EXPECT_EQ(Traces(), traces);
}

TEST_F(Captain, LeavesNothingWhenTheStageIsLeft) {
  // Each turn enters the stage anew and leaves it 0, 2, 4 or 6 seconds into the film.
  for (int second = 0; second < 8; second += 2) {
    ASSERT_TRUE(MeetTheCaptain());
    Step(second * 30);
    fights.ExitGameLevel();
    Step(3);
    EXPECT_FALSE(films.playing()) << second;
    EXPECT_EQ(fights.world.scene.count(), 0u) << second;
    // His line is drawn apart from the scene's objects, so an empty scene does not prove that it
    // has gone.
    EXPECT_TRUE(driver.Find("老船长：到了我的码头，先过我这一关！").empty()) << second;
  }
}

}  // namespace
