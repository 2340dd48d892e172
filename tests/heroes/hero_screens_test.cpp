// The two screens of one hero, awake or asleep: left at each moment, on every display, and with
// data that nobody expects.
#include "base/codec/json.h"
#include "net/loads/texture_restore.h"
#include "tests/heroes/heroes_game.h"

namespace {

// Tests the screen of a hero who is awake and that of one who sleeps. A row holds the hero, the
// name of the button that closes and the state. Meet makes the hub show a hero, Enter opens a
// screen for him, and the tests then tap, press back or switch the state and check with isHome or
// the player's data where they have ended. Meet comes first where the hub must show a given hero,
// above all for role1 in STATE_ROLE.
struct Screen {
  const char *hero, *close;
  int state;
};
// The first row is the hero who is awake, the second the sleeper. Tests pick them by index, so
// their order matters.
constexpr Screen kScreens[] = {{"role0", "close", core::STATE_ROLE},
                               {"role1", "Btn_cancel", core::STATE_GROW}};

// Adds to HeroesGame the ways to a given hero without swipes and doors.
struct OneHero : HeroesGame {
  using HeroesGame::HeroesGame;
  // The hub shows him, whose screen is opened next.
  void Meet(const char* hero) {
    // The detour over STATE_IDLE makes the hub be entered anew. The roleId has to be set between
    // the two changes, for the hub to start with it; the 90 frames let it be built.
    game.SetState(core::STATE_IDLE);
    game.facade.GetStateItem<core::StateSafeHouse>().roleId = hero;
    game.SetState(core::STATE_HOUSE);
    Step(90);
  }
  void Enter(const Screen& screen) {
    // Set before the state changes, so that the lantern screen finds its hero when it starts.
    game.facade.GetStateItem<core::StateGrow>().roleId = screen.hero;
    game.SetState(screen.state);
  }
  bool isHome() { return game.facade.curState() == core::STATE_HOUSE; }
};

TEST(HeroScreens, LeaveNothingBehindWheneverTheyAreLeft) {
  OneHero test;
  ASSERT_TRUE(test.ComeHome());
  const auto& layers = test.ground.device.layers;
  // Particles have a layer of their own and are counted too, besides things on display, textures
  // and timers.
  const auto count = [&] {
    return std::vector<std::size_t>{std::size_t(layers.stelvoContain->count()),
                                    std::size_t(layers.stelvoParticleContain->count()),
                                    std::size_t(test.ground.textures.count()),
                                    std::size_t(test.driver.time.timers.count())};
  };
  for (const Screen& screen : kScreens) {
    // The hub shows the same hero throughout the 20 rounds, so its own share of the counts doesn't
    // change.
    test.Meet(screen.hero);
    std::vector<std::size_t> first;
    for (int i = 0; i < 20; ++i) {
      test.Enter(screen);
      // The first round gets 40 frames to load the screen in full; the later ones are cut off
      // after 1 to 19.
      test.Step(i == 0 ? 40 : i);
      // Opens the forge over the role screen. The lantern screen has no such button, so the result
      // of the tap isn't checked.
      if (i % 4 == 0) test.Tap("btn_improve");
      test.Step(i % 4 == 0 ? i % 7 : 0);
      if (i % 3 == 0) test.Tap(screen.close);
      if (i % 3 == 1) test.game.backKey.Exit(false);
      test.Step(i % 5);
      test.game.SetState(core::STATE_HOUSE);
      test.Step(40);
      ASSERT_TRUE(test.isHome()) << screen.hero << ' ' << i;
      ASSERT_FALSE(test.Shows(screen.close) || test.Shows("sureBtn")) << screen.hero << ' ' << i;
      // Rounds 0 to 3 have used each way out, and what is loaded once is there. One thing left
      // behind per round would add 16 by the end.
      if (i == 3) first = count();
    }
    EXPECT_EQ(count(), first) << screen.hero;
  }
}

// Whoever was led there goes back to where he came from, also before there is anything to see.
TEST(HeroScreens, TheBackKeyLeadsBackWhileTheHubIsBuilt) {
  OneHero test;
  ASSERT_TRUE(test.ComeHome());
  test.game.SetState(core::STATE_IDLE);
  auto& state = test.game.facade.GetStateItem<core::StateRole>();
  // Names the state that the back key returns to instead of the hub.
  state.openModuleName = core::STATE_IDLE;
  test.game.SetState(core::STATE_ROLE);
  test.Step();
  // One frame is too short for the panel to appear. This makes sure that the key is pressed while
  // there is nothing to close yet.
  ASSERT_FALSE(test.Shows("close"));
  test.game.backKey.Exit(true);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_IDLE);
  // Used up by the return, so that a later visit doesn't lead there again.
  EXPECT_EQ(state.openModuleName, -1);
}

TEST(HeroScreens, FitEveryDisplayAndEndWithASignOut) {
  for (const platform::app::Size size :
       {platform::app::Size{1136, 640}, {1920, 1080}, {1024, 768}}) {
    OneHero test;
    test.driver.Resize(size);
    ASSERT_TRUE(test.ComeHome());
    for (const Screen& screen : kScreens) {
      test.Meet(screen.hero);
      test.Enter(screen);
      test.Step(40);
      test.Save(std::string(screen.hero) + "_" + std::to_string(int(size.width)));
      ASSERT_TRUE(test.Tap(screen.close)) << size.width << ' ' << screen.hero;
      EXPECT_TRUE(test.Until([&] { return test.isHome(); }, 0.1)) << size.width << screen.hero;
    }
    // The sign-out strikes the lantern screen while it opens. The remainder by 7 is 2 for 1136,
    // 1920 and 1024 alike, so it comes after two frames.
    test.Enter(kScreens[1]);
    test.Step(int(size.width) % 7);
    test.game.RestartGame();
    ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); }));
    EXPECT_FALSE(test.Shows("Btn_awake"));
  }
}

TEST(HeroScreens, CloseAtOnceOnWeakDevices) {
  OneHero test;
  ASSERT_TRUE(test.ComeHome());
  test.ground.device.equipment.SetPerformance(device::DEVICE_LOW);
  for (const Screen& screen : kScreens) {
    test.Meet(screen.hero);
    test.Enter(screen);
    test.Step(20);
    ASSERT_TRUE(test.Tap(screen.close)) << screen.hero;
    // Checked without a Step: on such a device closing takes no frames.
    EXPECT_TRUE(test.isHome()) << screen.hero;
  }
}

// Each call goes wrong in each way: the player reads it, and the screen can be used.
TEST(HeroScreens, ABadServerTakesNothing) {
  using Failure = localserver::LocalServer::Failure;
  // Money and material are plentiful, so what goes wrong is the failure that was ordered and not a
  // lack of means.
  OneHero test({.newcomer = R"({"0":{"guideRemember":{"first":1},"gameMoney":99000},
      "2":{"props":{"p4":{"id":"prop4","num":50}}}})"});
  ASSERT_TRUE(test.ComeHome());
  test.Enter(kScreens[0]);
  test.Step(40);
  // The number of the call, the button that opens its dialog and the one that sends it.
  const struct {
    const char *call, *opens, *does;
  } kCalls[] = {{"1304", "btn_improve", "sureBtn"}, {"244", "btnHelpWushuang", "sureBtn"}};
  for (const Failure kind : {Failure::Error, Failure::Silent, Failure::CutOff, Failure::NotJson}) {
    for (const auto& each : kCalls) {
      test.server.FailNext(each.call, kind);
      ASSERT_TRUE(test.Tap(each.opens)) << each.call << int(kind);
      test.Step(20);
      ASSERT_TRUE(test.Tap(each.does)) << each.call << int(kind);
      ASSERT_TRUE(test.Until([&] { return !test.message().empty(); })) << each.call << int(kind);
      test.Read();
      // The dialog may be gone already, so the tap may miss. If it still lay there, it would cover
      // the button of the next round.
      test.Tap("cancelBtn");
      test.Step(10);
    }
  }
  EXPECT_TRUE(test.Tap("close"));
  EXPECT_TRUE(test.Until([&] { return test.isHome(); }, 0.1));
}

TEST(HeroScreens, AHeroWithoutClothesOrWithUnknownOnesIsShown) {
  for (const char* clothes : {"{}", R"({"dress0":{"id":"fas99","level":3}})"}) {
    OneHero test;
    ASSERT_TRUE(test.ComeHome());
    // Changes the client's own record through a Value that refers to it. This has to happen before
    // Enter, as the screen dresses the hero when it is built.
    base::Value(test.Own("1.roles.role0")).Set("dress", base::ParseJson(clothes));
    test.Enter(kScreens[0]);
    test.Step(40);
    EXPECT_TRUE(test.Shows("btn_buy") || test.Shows("btn_improve")) << clothes;
    ASSERT_TRUE(test.Tap("close"));
    EXPECT_TRUE(test.Until([&] { return test.isHome(); }, 0.1)) << clothes;
  }
}

// A step that points into the screen, and one into its forge.
TEST(HeroScreens, TheTutorialLeadsThroughTheForge) {
  OneHero test;
  ASSERT_TRUE(test.ComeHome());
  // The returned Value and guideCfg are one record. The screen writes the place of the button and
  // a clickCall into it, and the test reads them from there.
  const auto step = [&](const char* list) {
    base::Value step = base::Value::Record({{"list", base::ParseJson(list)}});
    test.game.facade.GetStateItem<core::StateRole>().guideCfg = step;
    return step;
  };
  base::Value first = step(R"({"btn_improve":{}})");
  test.Enter(kScreens[0]);
  // The place is known only once the button stands, so rect is awaited before it is used.
  ASSERT_TRUE(test.Until([&] { return first["list"]["btn_improve"]["rect"].isRecord(); }, 0.1));
  EXPECT_NEAR(first["list"]["btn_improve"]["rect"]["x"].toNumber(), 850, 4);
  first["clickCall"]({"btn_improve"});
  // Set after the first click, which opens the forge that this step points into.
  base::Value second = step(R"({"Improve_sureBtn":{}})");
  ASSERT_TRUE(
      test.Until([&] { return second["list"]["Improve_sureBtn"]["rect"].isRecord(); }, 0.1));
  second["clickCall"]({"Improve_sureBtn"});
  // One improvement costs 100 of the 5000.
  EXPECT_TRUE(test.Until([&] { return test.Gold() == 4900; }, 0.1));
}

TEST(HeroScreens, JumpingIsLearntForDiamonds) {
  OneHero test({.newcomer = R"({"0":{"guideRemember":{"first":1}},
      "1":{"roles":{"role1":{"state":1}}}})"});
  ASSERT_TRUE(test.ComeHome());
  test.Meet("role1");
  // Not a row of kScreens: this time role1 is awake and has the role screen with its "close".
  test.Enter({"role1", "close", core::STATE_ROLE});
  test.Step(40);
  test.Save("not_jumping");
  ASSERT_TRUE(test.Tap("btnHelpTiaoyue"));
  test.Step(20);
  // The price is named before he pays. Of 100 diamonds 70 are left.
  EXPECT_NE(test.message().find("30"), std::string::npos);
  ASSERT_TRUE(test.Tap("btn_y"));
  EXPECT_TRUE(test.Until([&] { return test.Own("0.userMoney").toInt() == 70; }, 0.2));
  EXPECT_EQ(test.Own("1.roles.role1.jumpSkill").toInt(), 1);
  test.Step(20);
  EXPECT_TRUE(test.ground.device.layers.view->enabled) << "she stands there after a message, too";
  // While a finger lies on her, she shows how far she is.
  const auto hero = test.where.Is("roleClick").value();
  test.driver.Press(hero);
  test.Step(3);
  test.Save("experience");
  EXPECT_TRUE(test.Shows("0/100"));
  const auto looks = test.Hero()->rotationY;
  test.driver.Press({hero.x + 200, hero.y}, 1);
  // The first finger moves to where it already is. If the second one, 200 to the right, had become
  // the point to measure from, she would turn here.
  test.driver.Move(hero);
  EXPECT_EQ(test.Hero()->rotationY, looks) << "another finger that comes doesn't turn her";
  test.driver.Release({hero.x + 200, hero.y}, 1);
  test.driver.Move({hero.x - 20, hero.y});
  // Half a degree for each unit, against the direction of the finger: 20 to the left add 10. The
  // second finger's release hasn't ended the turning.
  EXPECT_EQ(test.Hero()->rotationY, looks + 10);
  test.driver.Release(hero);
  test.Step(3);
  EXPECT_FALSE(test.Shows("0/100"));
}

// A refusal offers the way to what is missing.
TEST(HeroScreens, WhoLacksDiamondsIsLedToThem) {
  OneHero test({.newcomer = R"({"0":{"guideRemember":{"first":1},"userMoney":8},
      "1":{"roles":{"role1":{"state":1}}}})"});
  ASSERT_TRUE(test.ComeHome());
  test.Meet("role1");
  test.Enter({"role1", "close", core::STATE_ROLE});
  test.Step(40);
  ASSERT_TRUE(test.Tap("btnHelpTiaoyue"));
  test.Step(20);
  ASSERT_TRUE(test.Tap("btn_y"));
  // Waits for this very text, as the question about the price is a message too and one that isn't
  // empty would be found at once. Of 30 he has 8, so 22 are missing.
  ASSERT_TRUE(test.Until([&] { return test.message() == "您缺少钻石22个。"; }, 0.2));
  test.Step(60);
  test.Save("no_diamonds");
  // Agreeing now leads on to where diamonds are sold.
  ASSERT_TRUE(test.Tap("btn_y"));
  EXPECT_TRUE(test.Until([&] { return test.Shows("¥30"); }, 0.2));
}

}  // namespace
