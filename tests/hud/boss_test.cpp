// What a boss brings onto the screen.
#include <gtest/gtest.h>

#include "tests/hud/hud_game.h"

namespace {

using base::Value;

// Sets up a fight against one boss and watches what the HUD shows of him. SetUp signs in, enters
// the practice stage, places a captain 900 to the right of the hero, gives him 400 life and only
// then asks the stage for his life bar. The tests strike him through Hit, or announce a blow, and
// look for the names on screen.
struct Boss : testing::Test, HudGame {
  void SetUp() override {
    ASSERT_TRUE(SignIn());
    ASSERT_TRUE(Enter("practice"));
    auto& stage = *fights.currentGame();
    const std::string id =
        stage.placements.ShowObject("captain", {.x = int(hero().x()) + 900, .z = 250});
    ASSERT_TRUE(Until([&] { return bool(boss = fights.world.scene.GetObject<world::SceneObject>(id)); }));
    boss->SetMaxLife(400);
    boss->SetLife(400);
    stage.events.DoActionArr(
        Value::List({Value::Record({{"type", "showBossLife"}, {"id", id}})}), {});
  }
  void Hit(double life) { boss->Hited({.attacker = &hero(), .life = life}); }

  base::Weak<world::SceneObject> boss;
};

TEST_F(Boss, HisBarsGoOneByOneAndDoNotComeBack) {
  // A bar stands for 100 life, and a started one counts: 400 falls to 300 (3x), 240 (3x), 180 (2x)
  // and 80 (1x). Healed to 400 and hit for 10 he has 390, yet the count stays at 1x.
  const struct {
    double blow;
    const char* left;
  } cases[] = {{100, "3x"}, {60, "3x"}, {60, "2x"}, {100, "1x"}};
  EXPECT_TRUE(Shows("4x"));
  for (const auto& [blow, left] : cases) {
    Hit(blow);
    EXPECT_TRUE(Shows(left)) << left;
  }
  boss->SetLife(400);
  Hit(10);
  EXPECT_TRUE(Shows("1x"));
  Hit(400);
  EXPECT_FALSE(Shows("1x"));
}

TEST_F(Boss, HisGreatBlowsAreAnnouncedUntilTheyAreOver) {
  EXPECT_TRUE(Shows("TEXIAO_XZ_H"));
  boss->SetFutureShowState(Value::Record({{"type", "skillType2"}, {"mode", 2}, {"action", "K2"}}));
  Step(20);
  Save("boss");
  EXPECT_TRUE(Shows("TEXIAO_XZ"));
  EXPECT_FALSE(Shows("TEXIAO_XZ_H"));
  EXPECT_TRUE(Shows("TEXIAO_ZZ_H"));
  boss->SetFutureShowState(Value::Record({{"type", "over"}, {"hide", 1}}));
  EXPECT_FALSE(Shows("TEXIAO_XZ"));
}

}  // namespace
