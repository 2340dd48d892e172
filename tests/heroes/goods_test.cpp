// Bag and shop, as they are played from the hub.
#include "tests/heroes/heroes_game.h"

namespace {

using base::Value;

// Plays the bag and the shop by taps, as a player would, against the local server. A test comes
// home, goes through a door of the hub, picks a tab of MainSelectTab and a cell, and works the
// card that opens: btn_jia raises the number, button_0 uses or buys. The result is then read from
// the message, from the player's data through Num, Own and Gold, or from the texts on display.
// Doors belong to the hub, so a screen must be closed before another is opened by one.
TEST(Goods, SoupIsEatenAndBought) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  test.Save("bag_materials");
  test.TapItem("MainSelectTab", 1);  // things to use
  test.Step(10);
  test.Save("bag");
  test.TapCell(0);
  test.Step(20);
  test.Save("bag_item");
  ASSERT_TRUE(test.Shows("热汤面"));
  // Raises the number from 1 to 2. Two soups at 30 make 60, and of three one is left.
  ASSERT_TRUE(test.Tap("btn_jia"));
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_EQ(test.Read(), "体力加60。");
  EXPECT_EQ(test.Num("p1"), 1);
  // He had 60 before the meal.
  EXPECT_EQ(test.Own("0.tl").toInt(), 120);

  test.Tap("close");
  test.Step(20);
  ASSERT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  test.Save("shop_materials");
  test.TapItem("MainSelectTab", 1);
  test.Step(10);
  test.Save("shop");
  test.TapCell(2);
  test.Step(20);
  ASSERT_TRUE(test.Tap("btn_jia"));
  // Two at 400. Gold then goes from 5000 to 4200, and the one soup left becomes three.
  EXPECT_TRUE(test.Shows("800"));
  test.Save("shop_item");
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return test.Num("p1") == 3; }, 0.2));
  EXPECT_EQ(test.Gold(), 4200);
  EXPECT_TRUE(test.HearsThatHeBought());
}

// More than 32 bits hold.
TEST(Goods, ARichPlayerIsRichInEveryRoom) {
  // A million million is far above 4294967295, the largest number in 32 bits, so a sum cut short
  // on its way from server to screen would show.
  HeroesGame test({.newcomer = R"({"0":{"guideRemember":{"first":1},
      "gameMoney":1000000000000,"userMoney":1000000000000}})"});
  ASSERT_TRUE(test.ComeHome());
  EXPECT_TRUE(test.Shows("1000000000000"));
  test.Save("rich");
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  ASSERT_TRUE(test.TapItem("MainSelectTab", 1) && test.TapCell(2));
  test.Step(20);
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return test.Shows("999999999600"); }, 0.2));
  // Read with toInt64, as the value doesn't fit an int. One good at 400 was paid.
  EXPECT_EQ(test.Own("0.gameMoney").toInt64(), 999'999'999'600);

  // A price of many signs stays on its button.
  test.Read();
  ASSERT_TRUE(test.TapCell(2));
  test.Step(20);
  const auto add = test.where.Is("btn_jia").value();
  // Holding the plus makes the number, and with it the price, grow for 150 frames. The finger is
  // lifted only after the picture.
  test.driver.Press(add);
  test.Step(150);
  test.Save("dear");
  test.driver.Release(add);
  // Several things can bear one name; the last one found is measured.
  const auto areaOf = [&](const char* key) { return test.driver.Find(key).back().area; };
  const auto face = areaOf("button_0"), price = areaOf("price_0");
  // The price must keep more than 10 clear on both sides of the button.
  EXPECT_GT(price.x, face.x + 10);
  EXPECT_LT(price.x + price.width, face.x + face.width - 10);
}

TEST(Goods, NothingIsThrownAwayByOneTap) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  test.TapItem("MainSelectTab", 1);
  test.Step(10);
  const int before = test.Num("p1");
  // "btn_r" declines and "btn_y" agrees. The refusal comes first, so if it threw something away
  // too, two would be missing at the end instead of one.
  for (const char* answer : {"btn_r", "btn_y"}) {
    test.TapCell(0);
    test.Step(20);
    ASSERT_TRUE(test.Tap("button_1"));
    test.Step(40);
    test.Save("bag_throw");
    // The question names the number and the thing before anything is lost.
    EXPECT_NE(test.message().find("1个热汤面"), std::string::npos);
    ASSERT_TRUE(test.Tap(answer));
    test.Step(30);
  }
  EXPECT_EQ(test.Num("p1"), before - 1);
}

TEST(Goods, APlusThatIsHeldCountsOnAndWhoCannotPayHearsIt) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  test.TapItem("MainSelectTab", 1);
  test.TapCell(2);
  test.Step(20);
  // The place is kept, because the finger later leaves the button and moves relative to it.
  const auto plus = test.where.Is("btn_jia").value();
  test.driver.Press(plus);
  test.driver.Press({1100, 400}, 1);  // the other thumb, which stays
  test.Step(40);
  // The finger slides 90 up, off the button, and is lifted there. Counting has to end all the
  // same, though the other thumb is still down.
  test.driver.Move({plus.x, plus.y - 90});
  test.driver.Release({plus.x, plus.y - 90});
  test.Step(20);
  // Twenty frames have passed since the release, so a count that ran on would be beyond 14. The
  // number also matters for the next step: 14 at 400 cost 5600, more than the 5000 he has, while
  // 12 could still be paid.
  EXPECT_TRUE(test.Shows("14")) << "as long as the finger is down";
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_NE(test.Read().find("金币"), std::string::npos);
  // The refusal leaves the gold as it was.
  EXPECT_EQ(test.Gold(), 5000);
  test.TapItem("MainSelectTab", 0);  // the shop can be used
  test.Step(10);
  EXPECT_TRUE(test.Shows("旧扳手") || test.Shows("喷漆罐"));
}

TEST(Goods, AWrenchOpensALocker) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  // On the first tab the cell is open but empty.
  test.TapCell(0);
  EXPECT_EQ(test.Read(), test.game.configuration.text("bag", "bagNoProp"));
  // Cells 0 to 11 are open at the start and 12 is next in turn. Cell 13 lies behind it and can't
  // be opened yet, which is said without waiting.
  test.TapCell(13);
  EXPECT_EQ(test.Read(), test.game.configuration.text("bag", "bagCellLock"));
  // This one may be opened, but he has no wrench. The answer has to be waited for, and the count
  // in his data stays 0.
  test.TapCell(12);
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_EQ(test.Read(), "打开这一格要1个旧扳手。");
  EXPECT_EQ(test.Own("2.chushiPropNum")[0].toInt(), 0);
}

TEST(Goods, ATypedNumberBecomesOneThatCanBe) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  // Taps the number, types and confirms. An ASSERT in here leaves only the lambda, so the test
  // goes on after it fails.
  const auto type = [&](const char* text) {
    ASSERT_TRUE(test.Tap("selectNumBack")) << text;
    test.Step(5);
    test.driver.Type(text);
    test.Step(2);
    ASSERT_TRUE(test.Tap("sure")) << text;
    test.Step(5);
  };
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  test.TapItem("MainSelectTab", 1);
  test.Step(10);
  test.TapCell(0);
  test.Step(20);
  // Less than one becomes 1.
  type("0");
  EXPECT_TRUE(test.Shows("1"));
  // More than he has becomes what he has: 99 turns into 3, and three at 30 give 90.
  type("99");
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_EQ(test.Read(), "体力加90。") << "he had three";
}

// Whatever the server does, the screen says so and can be used.
TEST(Goods, ABadServerTakesNothing) {
  using Failure = localserver::LocalServer::Failure;
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  test.TapItem("MainSelectTab", 1);
  for (const Failure kind : {Failure::Refuse, Failure::Silent, Failure::CutOff, Failure::NotJson}) {
    // The card is opened anew for each kind, which also proves that the failure before left the
    // bag usable.
    test.Step(10);
    test.TapCell(0);
    test.Step(20);
    // Set right before the tap, so that it meets the call which uses the soup.
    test.server.FailNext("214", kind);
    ASSERT_TRUE(test.Tap("button_0")) << int(kind);
    ASSERT_TRUE(test.Until([&] { return !test.message().empty(); })) << int(kind);
    test.Read();
  }
  // It is left while the card is open.
  test.TapCell(1);
  test.Step(20);
  // Changes the state directly, past the close buttons, so the screen has to take its card along.
  test.game.SetState(core::STATE_HOUSE);
  test.Step(20);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  EXPECT_FALSE(test.Shows("button_0"));
}

TEST(Goods, TheBackKeyClosesWhatLiesOverAScreenAndThenTheScreen) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  // A row gives the door, the taps that lay something over the screen, a name that is shown only
  // while it lies there, and the state of the screen below.
  const struct {
    std::string_view door;
    std::function<bool()> goesOn;
    const char* over;
    int state;
  } kScreens[] = {
      {SfConfig::BAG_BTN, [&] { return test.TapItem("MainSelectTab", 1) && test.TapCell(0); },
       "closeBtn", core::STAGE_BAG},
      {SfConfig::HEAD, [&] { return test.Tap("btn_improve"); }, "cancelBtn", core::STATE_ROLE}};
  for (const auto& [door, goesOn, over, state] : kScreens) {
    ASSERT_TRUE(test.Open(door, state));
    ASSERT_TRUE(goesOn()) << over;
    test.Step(30);
    ASSERT_TRUE(test.Shows(over));
    // The first press takes away the upper layer and leaves the state alone; the second one
    // changes it to STATE_HOUSE.
    test.game.backKey.Exit(true);
    test.Step(30);
    EXPECT_FALSE(test.Shows(over));
    EXPECT_EQ(test.game.facade.curState(), state) << over;
    test.game.backKey.Exit(true);
    test.Step(30);
    EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << over;
  }
}

}  // namespace
