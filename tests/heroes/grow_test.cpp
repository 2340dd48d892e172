// Who sleeps is woken, from his lantern in the hub to his first step out of it.
#include "tests/heroes/heroes_game.h"

namespace {

using base::Value;

// Wakes the second hero in the lantern screen, with enough material, with none, and with a server
// that fails. GrowGame swipes to him in the hub and opens his screen; Btn_awake then sends call
// 333, his grow value rises by 20, and the screen follows with its percentage. This record gives a
// newcomer just what five awakenings cost. At 100% the same button lets him out into the hub.
constexpr const char* kRich = R"({"0":{"guideRemember":{"first":1}},"2":{"props":{
    "p4":{"id":"prop4","num":5},"p5":{"id":"prop5","num":1},
    "p7":{"id":"prop7","num":5},"p8":{"id":"prop8","num":5}}}})";

struct GrowGame : HeroesGame {
  using HeroesGame::HeroesGame;
  // To the lantern, and into its screen.
  bool OpenLantern() {
    // The lantern has to be in view before it can be tapped. "0%" tells that the swipe has reached
    // it, and 20 more frames let it come to rest.
    SwipeHero();
    if (!Until([&] { return Shows("0%"); }, 0.2)) return false;
    Step(20);
    return Open(SfConfig::CLICK_AREA, core::STATE_GROW);
  }
  int Grown() { return Own("1.roles.role1.grow").toInt(); }
};

TEST(Grow, FiveAwakeningsLaterTheSecondHeroRunsIn) {
  GrowGame test({.newcomer = kRich});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.OpenLantern());
  test.Save("awaken");
  for (int step = 1; step <= 5; ++step) {
    ASSERT_TRUE(test.Tap("Btn_awake")) << step;
    // The data changes first and the display runs after it, so they are awaited one after the
    // other: in round 3 grow is 60 at once, and "60%" appears later.
    ASSERT_TRUE(test.Until([&] { return test.Grown() == 20 * step; }, 0.2)) << step;
    test.Step(25);
    if (step == 3) test.Save("awakening");
    ASSERT_TRUE(test.Until([&] { return test.Shows(std::to_string(20 * step) + "%"); }, 0.1));
  }
  test.Step(40);
  EXPECT_TRUE(test.Shows("解锁小橘"));
  test.Save("awaken_unlock");
  // With grow at 100 this tap no longer feeds him but unlocks him.
  ASSERT_TRUE(test.Tap("Btn_awake"));
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }, 0.2));
  ASSERT_TRUE(test.Until([&] { return test.Stands(); }, 0.2));
  test.Save("awoken");
  test.Step(10);
  test.Save("awoken2");
  EXPECT_EQ(test.Own("1.roles.role1.state").toInt(), 1);
  // The stock was 5, 1, 5 and 5, and the five rounds have used up the 16 pieces.
  EXPECT_EQ(test.Num("p4") + test.Num("p5") + test.Num("p7") + test.Num("p8"), 0);
}

TEST(Grow, TheLanternSaysWhatItWantsAndWhereThatIsFound) {
  GrowGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.OpenLantern());
  test.Save("awaken_missing");
  EXPECT_TRUE(test.Shows("不足"));
  const auto cell = test.where.Is("kuang0").value();
  test.driver.Press(cell);
  test.Step(2);
  constexpr const char* kInfo = "缠好手再出拳。（商店、关卡）\n留着唤醒伙伴，带去打架攻击多10%";
  // The hint is there only while the finger is down, hence Press and Release instead of a Tap.
  EXPECT_TRUE(test.Shows(kInfo));
  test.Save("awaken_info");
  test.driver.Release(cell);
  test.Step(2);
  EXPECT_FALSE(test.Shows(kInfo));
  ASSERT_TRUE(test.Tap("Btn_awake"));
  // Read without a wait: the screen itself knows that something is missing.
  EXPECT_EQ(test.Read(), test.game.configuration.text("grow", "propNoEnough"));
  ASSERT_TRUE(test.Tap("Btn_cancel"));
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
}

// A refusal is read with a hint and leads back; of all else the screen says so and stays.
TEST(Grow, ABadServerTakesNothing) {
  using Failure = localserver::LocalServer::Failure;
  GrowGame test({.newcomer = kRich});
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.OpenLantern());
  // The next round taps Btn_awake again, so it must still be there after each of the first three
  // failures.
  for (const Failure kind : {Failure::Silent, Failure::CutOff, Failure::NotJson, Failure::Refuse}) {
    test.server.FailNext("333", kind);
    ASSERT_TRUE(test.Tap("Btn_awake")) << int(kind);
    ASSERT_TRUE(test.Until([&] { return !test.message().empty(); })) << int(kind);
    test.Read();
  }
  // Changes only what the client holds. The open screen has to show the lack at once, without a
  // frame in between.
  test.Update({"2|props.p4.num|0"});
  EXPECT_TRUE(test.Shows("不足"));
  test.Update({"2|props.p4.num|5"});  // the server knows better
}

}  // namespace
