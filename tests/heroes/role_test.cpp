// One hero's screen, as it is played from the hub.
#include "tests/heroes/heroes_game.h"

namespace {

TEST(Role, ThreeStrokesRaiseAClothing) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open({60, 60}, core::STATE_ROLE));
  test.Save("role");
  const std::string worn = test.Own("1.roles.role0.dress.dress0.id").toText();
  ASSERT_TRUE(test.Tap("btn_improve"));
  test.Step(20);
  test.Save("forge");
  for (int stroke = 1; stroke <= 3; ++stroke) {
    ASSERT_TRUE(test.Tap("sureBtn")) << stroke;
    ASSERT_TRUE(test.Until([&] { return test.Gold() == 5000 - 100 * stroke; }, 0.2)) << stroke;
    test.Step(5);
  }
  EXPECT_EQ(test.Read(), "红夹克升到LV2！");
  EXPECT_EQ(test.Own("1.roles.role0.dress.dress0.level").toInt(), 1);
  EXPECT_EQ(test.Own("1.roles.role0.dress.dress0.exp").toInt(), 0);
  test.Step(40);
  test.Save("forged");
  EXPECT_TRUE(test.Shows("LV2"));
}

TEST(Role, AnOutfitIsTriedOnBoughtAndWorn) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Update({"0|gameMoney|9000"});
  ASSERT_TRUE(test.Open({60, 60}, core::STATE_ROLE));
  ASSERT_TRUE(test.Tap("dress1"));
  test.Step(60);
  test.Save("outfit");
  ASSERT_TRUE(test.Tap("btn_buy"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_NE(test.Read().find("金币"), std::string::npos) << "the server knows of 5000";
  test.Tap("close");
  test.Step(30);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  EXPECT_TRUE(test.Until([&] { return test.Stands(); }, 0.2));
}

}  // namespace
