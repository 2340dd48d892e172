// The map as a player has it: he taps, swipes, reads and goes.
#include "base/codec/json.h"
#include "tests/map/fixture.h"

namespace {

TEST_F(MapTest, TheFirstStageIsATapAway) {
  ASSERT_TRUE(Enter());
  // A locked stage answers the tap with the text "lock" and offers neither fight nor sweep, so the
  // absence of both buttons is checked before the panel is closed again.
  ASSERT_TRUE(Tap("1-2") && Await("lock"));
  EXPECT_FALSE(Shows("Btn_war") || Shows("Btn_sweep")) << "it is locked";
  CloseStage();
  Save("chapter");
  ASSERT_TRUE(Tap("1-1"));
  ASSERT_TRUE(Await("Btn_war"));
  Save("stage");
  EXPECT_TRUE(Shows("夜市门口")) << "its name";
  game.backKey.Exit(true);  // closes the stage, and only that
  // The steps give the panel time to go, since the next check looks at the screen once and does
  // not wait.
  Step(30);
  EXPECT_FALSE(Shows("Btn_war"));
  // The state is compared as well, because leaving the map altogether would also make the button
  // disappear.
  EXPECT_EQ(game.facade.curState(), core::STATE_MAP);
  ASSERT_TRUE(TapStage("1-1"));
  ASSERT_TRUE(Tap("Btn_war"));
  ASSERT_EQ(fights.size(), 1u);
  const Value& upload = fights[0].upload;
  EXPECT_EQ(upload["roleid"].toText(), "role0");
  // The label counts from one and the upload from zero: "1-1" is sent as gr_id 0 and in_id 0.
  EXPECT_EQ(upload["gr_id"].toText() + "-" + upload["in_id"].toText(), "0-0");
  EXPECT_EQ(fights[0].level, "level1");
  EXPECT_TRUE(fights[0].brief.isFirstVisit());
}

TEST_F(MapTest, ATapTakesAnItemAlongAndALongPressOnlyReads) {
  ASSERT_TRUE(Enter() && TapStage("1-1"));
  const Place noodles = where.Is("prop1").value();
  driver.Press(noodles);
  // The finger stays down for fifteen steps before the release, which is what sets this press
  // apart from the plain tap after it.
  Step(15);
  Save("stage_item");
  driver.Release(noodles);
  driver.Tap(noodles);
  ASSERT_TRUE(Tap("Btn_war"));
  ASSERT_EQ(fights.size(), 1u);
  // Only what reached the upload counts here: the first entry of propAddArr must be the item that
  // was tapped.
  EXPECT_EQ(fights[0].upload["propAddArr"][0].toText(), "prop1");
}

// Pages follow the finger; half a swipe comes back, a locked chapter is told.
TEST(Map, EveryScreenHasTheWayToTheFirstFight) {
  // One wide screen (16:9) and one nearly square (4:3), so that places depending on the
  // proportions are tried at both ends.
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    // This is a plain TEST, so each pass makes a fixture of its own and starts from a new game.
    // The empty TestBody is needed because gtest leaves it pure virtual. As gtest does not run
    // this object itself, it calls no SetUp or TearDown on it; the fixture must be ready once
    // constructed.
    struct Screen : MapTest {
      void TestBody() override {}
    } test;
    // The size is set before Enter, so the map is opened on a screen that already has it.
    test.driver.Resize(size);
    ASSERT_TRUE(test.Enter()) << size.width;
    test.Save("chapter" + std::to_string(int(size.width)));
    const double middle = size.height / 2, wide = size.width;
    // A drag over 3% of the width, about 58 of 1920, must leave the first page in place; the next
    // one covers 80%, 1536 of 1920, and must turn it.
    test.Swipe({0.6 * wide, middle}, {0.57 * wide, middle});
    EXPECT_TRUE(test.InSight("1-1")) << size.width;
    test.Swipe({0.9 * wide, middle}, {0.1 * wide, middle});
    EXPECT_TRUE(test.InSight("2-1")) << size.width;
    ASSERT_TRUE(test.Tap("pageLeft"));
    // The page needs time to turn back, so the stage is tapped only after it has come into sight.
    ASSERT_TRUE(test.UntilStill([&] { return test.InSight("1-1"); })) << size.width;
    ASSERT_TRUE(test.TapStage("1-1")) << size.width;
    test.Save("stage" + std::to_string(int(size.width)));
    ASSERT_TRUE(test.Tap("Btn_war"));
    EXPECT_EQ(test.fights.size(), 1u) << size.width;
  }
}

TEST_F(WinnerTest, AWonStageIsSweptAndThenRests) {
  ASSERT_TRUE(SignIn() && GoBack() && TapStage("1-1"));
  // Both amounts are read before the sweep, as the later checks compare against them: the gold
  // must grow, the stamina must fall by exactly 2.
  const double gold = Own("0.gameMoney").toNumber(), stamina = Own("0.tl").toNumber();
  ASSERT_TRUE(Tap("Btn_sweep"));
  ASSERT_TRUE(Await(text("sweepResultTip")));
  Save("swept");
  EXPECT_GT(Own("0.gameMoney").toNumber(), gold);
  EXPECT_EQ(Own("0.tl").toNumber(), stamina - 2);
  // How many taps the result needs is left open. The count of ten keeps a tip that would not go
  // from holding up the test for good.
  for (int i = 0; i < 10 && Shows(text("sweepResultTip")); ++i) {
    driver.Tap(Where::kBeside);
    Step(30);
  }
  Save("rests");
  EXPECT_TRUE(Shows("sweepCD"));
  Tap("Btn_sweep");  // not heard
  // Still one sweep's worth below the start: a second sweep would have made it 4 less.
  EXPECT_EQ(Own("0.tl").toNumber(), stamina - 2);
  // The rest has to end by itself within the limit given to Until; afterwards the sweep's own text
  // is back and the stage can still be fought.
  ASSERT_TRUE(Until([this] { return !Shows("sweepCD"); }, 6));
  EXPECT_TRUE(Shows("sweepText"));
  ASSERT_TRUE(Tap("Btn_war"));
  EXPECT_EQ(fights.size(), 1u);
}

TEST_F(WinnerTest, AChapterGivesItsGiftsOneAfterTheOther) {
  ASSERT_TRUE(SignIn() && GoBack());
  const double diamonds = Own("0.userMoney").toNumber();
  Save("chest_ready");
  EXPECT_TRUE(Shows("giftGlow"));
  ASSERT_TRUE(Tap("Btn_present"));
  // Waits for the exact sum: whoever had 100 diamonds must reach 120. The short limit of 0.2
  // demands that the gift is booked almost at once.
  ASSERT_TRUE(Until([&] { return Own("0.userMoney").toNumber() == diamonds + 20; }, 0.2));
  EXPECT_EQ(Read(), "打开箱子：20颗钻石！");
  // The same button now stands for the next chest, whose condition is not met, so the tap brings
  // up its terms and no gift.
  ASSERT_TRUE(Tap("Btn_present"));
  EXPECT_EQ(Read(), "全部拿到 S，箱子里的船长大衣就归你。");
  // An empty record carries no new data. The button must survive such a message, and the glow must
  // not come back with it.
  game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdData, Value::Record());
  EXPECT_TRUE(Shows("Btn_present")) << "the second one still waits";
  EXPECT_FALSE(Shows("giftGlow"));
}

TEST(Map, TheChestForTheBestGradesHoldsAClothing) {
  // The story of the won chapter is pasted between an opening brace and a comma, so it has to be a
  // list of JSON members without braces of its own and must not be empty. With g0tgs and g0ssed
  // added, the very first tap opens the chest with the clothing.
  struct Best : MapTest {
    Best()
        : MapTest({.newcomer = R"({"0":{"guideRemember":{"first":1}},"6":{"story":{)" +
                               ChapterWon().story + R"(,"g0tgs":"1","g0ssed":"1"}}})"}) {}
    void TestBody() override {}
  } test;
  ASSERT_TRUE(test.Enter() && test.Tap("Btn_present"));
  EXPECT_EQ(test.Read(), "打开箱子：50颗钻石，还有船长大衣！");
  EXPECT_EQ(test.Own("2.fas.f1.id").toText(), "fas6");
}

// Out of stamina: to what he has in the bag, or to the shop.
TEST(Map, WhoIsHungryIsLedToTheNoodles) {
  // The stamina, tl, is 0 from the start. The bag text is pasted inside the braces of props, so it
  // may be empty or hold whole JSON members, but no braces around them.
  struct Hungry : MapTest {
    explicit Hungry(const std::string& bag)
        : MapTest({.newcomer = R"({"0":{"tl":0,"guideRemember":{"first":1}},
            "6":{"story":{"g0_i0":{"bastJudge":"1"}}},"2":{"props":{)" +
                               bag + "}}}"}) {}
    void TestBody() override {}
  };
  // An empty text adds nothing to props and leads to STAGE_BAG, from the fight button as from the
  // sweep button; the text that puts prop4 under p1 leads to STATE_SHOP.
  const struct {
    const char *bag, *button;
    int screen;
  } kCases[] = {{"", "Btn_war", core::STAGE_BAG},
                {"", "Btn_sweep", core::STAGE_BAG},
                {R"("p1":{"id":"prop4","num":1})", "Btn_war", core::STATE_SHOP}};
  for (const auto& [bag, button, screen] : kCases) {
    // The record is fixed when the fixture is constructed, so every case needs a new one.
    Hungry test(bag);
    ASSERT_TRUE(test.Enter() && test.TapStage("1-1") && test.Tap(button));
    ASSERT_TRUE(test.Await(test.text("eat")));
    test.Save("hungry");
    ASSERT_TRUE(test.Tap(test.text("eat")));
    test.Step(20);
    EXPECT_EQ(test.game.facade.curState(), screen) << bag;
  }
}

TEST_F(WinnerTest, TheRankingKnowsThePlayer) {
  ASSERT_TRUE(SignIn() && GoBack());
  // Each tap waits for its target, and the last Await for the list itself, because a check made
  // right after the tap could come before the ranking is there.
  ASSERT_TRUE(Await("player") && Tap("player") && Await("9000"));
  Save("ranking");
  EXPECT_TRUE(Shows("夜"));
  EXPECT_TRUE(Shows("9000 分")) << "his own score, beside the list";
}

// Two broken downloads, then a whole one. The story needs none.
TEST_F(WinnerTest, ADownloadMayBreakOffAndBeginAgain) {
  ASSERT_TRUE(SignIn() && GoBack() && Tap("1-3") && Await("Btn_war"));
  // Goes by way of the house so that the map is entered anew, without what the last attempt left
  // on the screen. The record is filled in before the map opens, because the choice has to be
  // there when it does.
  const auto open = [this] {
    game.SetState(core::STATE_HOUSE);
    record().type = 1;
    record().sltInstance = "instance3";  // of the guilds
    game.SetState(core::STATE_MAP);
    return Await("btn_Down");
  };
  for (const Failure kind : {Failure::CutOff, Failure::Silent}) {
    ASSERT_TRUE(open());
    // The failure is ordered after the map is open and right before the tap, so that it meets this
    // download.
    server.FailNext("/packs/all/harbour.pack", kind);
    ASSERT_TRUE(Tap("btn_Down"));
    // He must be told something; the wording is left open.
    EXPECT_NE(Read(), "") << int(kind);
    Step(20);
  }
  ASSERT_TRUE(open() && Tap("btn_Down") && Await("btn_OK"));
  Save("downloaded");
  ASSERT_TRUE(Tap("btn_OK") && Await("Btn_war"));
}

// A named chapter opens by itself once; from then on the pages are the player's.
TEST_F(WinnerTest, ANamedChapterIsNotTheOnlyOne) {
  ASSERT_TRUE(SignIn());
  record().sltGroup = "group0";
  record().sltInstance = "instance0";
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(UntilStill([this] { return InSight("1-1"); }));
  Swipe({1000, 320}, {200, 320});
  // Without this wait the test would pass even if the map turned back to the named chapter a
  // moment later.
  Step(60);
  EXPECT_TRUE(InSight("2-1"));
}

// A mission that sends him here shows where it can be done, wherever he has leafed to.
TEST_F(WinnerTest, WhoComesForSomethingFindsItsChapter) {
  ASSERT_TRUE(SignIn() && GoBack());
  const std::pair<const char*, const char*> cases[] = {{"fight", "2-1"}, {"sweep", "1-1"}};
  for (const auto& [purpose, stage] : cases) {
    // Leaving first makes the map open again with the new purpose, and the second case does not
    // start from the page the first one ended on.
    game.SetState(core::STATE_HOUSE);
    game.SetState(core::STATE_MAP, Value::Record({{"purpose", purpose}}));
    EXPECT_TRUE(UntilStill([&] { return InSight(stage); })) << purpose;
  }
}

// His server, or an older table, knows more chapters than there are.
struct FarTest : MapTest {
  FarTest()
      : MapTest({.newcomer = R"({"0":{"guideRemember":{"first":1}},
          "7":{"war":{"now_g":"99","now_i":"0"}}})"}) {}
};
TEST_F(FarTest, WhoIsBeyondTheLastChapterFindsThatOne) {
  ASSERT_TRUE(SignIn());
  game.SetState(core::STATE_MAP);
  // Counted from the table, so the test holds when chapters are added: with 8 of them it would
  // wait for "8-1", although the record says 99.
  const int last = common::ChapterCount(game.tables["instance"]);
  EXPECT_TRUE(UntilStill([&] { return InSight(std::to_string(last) + "-1"); }));
  EXPECT_FALSE(Shows("shine")) << "no arrow leads on";
}

// ---- Led by the tutorial

struct LedTest : WinnerTest {
  Value shown;  // what the veil leaves free

  // A step of the tutorial: it names what is to be tapped, and sets the screen's state anew.
  void Lead(const char* key) {
    game.slots.guide.ShowMask = [this](const Value& step) { shown = step; };
    // Emptied on each call, or PointsAt would accept the hole of an earlier step.
    shown = {};
    record().guideCfg =
        Value::Record({{"list", Value::Record({{key, Value::Record({{"nextIndex", 1}})}})}});
    game.SetState(core::STATE_MAP);
  }
  // Whether the hole lies over it.
  bool PointsAt(const char* key, std::string_view item) {
    if (!UntilStill([this] { return shown.isRecord(); })) return false;
    const Value& rect = shown["list"][key]["rect"];
    // The item must be on the screen by now, because front() needs at least one find.
    const auto area = driver.Find(item).front().area;
    // The distance from the hole's corner to the item's middle. An item at 100 with width 40 has
    // its middle at 120; a hole at 90 with width 60 gives 30, which lies between 0 and 60. A
    // middle exactly on the edge does not count.
    const double x = area.x + area.width / 2 - rect["x"].toNumber();
    const double y = area.y + area.height / 2 - rect["y"].toNumber();
    return x > 0 && y > 0 && x < rect["width"].toNumber() && y < rect["height"].toNumber();
  }
};

TEST_F(LedTest, TheMapOpensWhateverIsOnItsWay) {
  ASSERT_TRUE(SignIn());
  // The tutorial cuts in at different moments of the opening, from right after the first step to
  // long after it.
  for (const int frames : {0, 1, 2, 5, 40}) {
    game.SetState(core::STATE_MAP);
    driver.Step();
    for (int i = 0; i < frames; ++i) Step();
    Lead("main_battle");
    EXPECT_TRUE(PointsAt("main_battle", "2-1")) << frames;
    game.SetState(core::STATE_HOUSE);
    Step(5);
  }
}

TEST_F(LedTest, AMessageOverAPanelPutsItsStepOffAndNoMore) {
  ASSERT_TRUE(SignIn() && GoBack() && TapStage("1-1"));
  for (int i = 0; i < 2; ++i) {
    // The second pass sets the map's state again while the stage is already open; as shown was
    // emptied, the step has to be announced anew.
    Lead("go_battle");
    EXPECT_TRUE(PointsAt("go_battle", "Btn_war")) << i;
  }
  game.SetState(core::STATE_HOUSE);
  Step(5);
  // From here on an activity is chosen, not a stage of the story, so the same key main_battle must
  // point at instance1.
  record().type = 1;
  record().sltActivityInstance = "instance1";
  for (int i = 0; i < 2; ++i) {
    Lead("main_battle");
    ASSERT_TRUE(UntilStill([this] { return shown.isRecord(); })) << i;
    ASSERT_TRUE(PointsAt("main_battle", "instance1") && Tap("instance1")) << i;
    EXPECT_TRUE(Await("Btn_war")) << "there is the activity";
    // Closes the stage that the tap opened, so that the second pass meets the list without it.
    CloseStage();
  }
}

TEST_F(LedTest, TheOpenListTurnsToTheActivityThatIsMeant) {
  ASSERT_TRUE(SignIn());
  // The table is not written back after the changes, so the test relies on this Value sharing its
  // record with the game.
  Value table = Table("activityInstance");
  // Entries 5 to 11 become copies of instance1, and with num at 12 the list runs from instance0 to
  // instance11. Clone gives each a record of its own.
  for (int i = 5; i < 12; ++i)
    table.Set("instance" + std::to_string(i), table["instance1"].Clone());
  table.Set("num", 12);
  record().type = 1;
  // First, last and second: the list has to turn far forward and then back again.
  for (const char* activity : {"instance0", "instance11", "instance1"}) {
    record().sltActivityInstance = activity;
    Lead("main_battle");
    ASSERT_TRUE(PointsAt("main_battle", activity)) << activity;
    const double x = shown["list"]["main_battle"]["rect"]["x"].toNumber();
    // PointsAt compares only hole and item, which could both lie off the screen, so the hole's
    // left edge is checked against the width of 1136.
    EXPECT_TRUE(x > 0 && x < 1136) << activity;
  }
}

// Also one that is won already, and on another page than the next one.
TEST_F(LedTest, TheStageThatWasPointedAtOpens) {
  ASSERT_TRUE(SignIn());
  record().sltGroup = "group0";
  record().sltInstance = "instance1";
  Lead("main_battle");
  ASSERT_TRUE(PointsAt("main_battle", "1-2"));
  // Calls what the step itself brought along for a click, with the key it was listed under, in
  // place of a tap on the screen.
  shown["clickCall"]({"main_battle"});
  ASSERT_TRUE(Await("Btn_war") && Tap("Btn_war"));
  EXPECT_EQ(fights.at(0).upload["in_id"].toText(), "1");
}

// The layout has no places for it.
TEST_F(LedTest, AStageWithoutAPlaceIsFoundToo) {
  constexpr const char* kLayout = "res/nomalRes/uicfg/worldMap.cfg";
  const Value layout = base::ParseJson(ground.files.Read(kLayout)->view());
  // The new Value shares its record with layout, which is const itself, so the removal shows up in
  // what is written next.
  Value(layout["posArr"]).Remove("a0");
  // Has to be stored before SignIn, so that the game finds the changed layout when it comes to
  // build the map.
  ASSERT_TRUE(ground.files.storage().Write(kLayout, *base::WriteJson(layout)));
  ASSERT_TRUE(SignIn());
  record().sltGroup = "group0";
  record().sltInstance = "instance1";
  Lead("main_battle");
  EXPECT_TRUE(PointsAt("main_battle", "1-2"));
}

}  // namespace
