// Whatever goes wrong ends with a message and a screen that can be used.
#include "base/codec/json.h"
#include "core/player/menu_badges.h"
#include "net/loads/texture_restore.h"
#include "tests/heroes/heroes_game.h"

namespace {

using base::Value;
using Failure = localserver::LocalServer::Failure;
// Plays bag, shop and daily missions while calls fail, data is odd or the player leaves at a bad
// moment. A test builds its own HeroesGame, comes home, opens a screen and spoils a numbered
// server call with FailNext just before the tap that sends it. It then waits for a message, takes
// it with Read and compares gold, goods or the current state. Read has to come before the next
// wait, which would otherwise end at once on the old message.
constexpr Failure kFailures[] = {Failure::Error, Failure::Silent, Failure::CutOff, Failure::NotJson,
                                 Failure::NotZlib};
// The tests that walk this list close a screen with "close" and expect STATE_HOUSE afterwards, so
// a screen added here needs both.
constexpr int kScreens[] = {core::STAGE_BAG, core::STATE_SHOP, core::STATE_DAYMISSION};

// Only the answer was lost: who asks again reads so, and pays once.
TEST(Goods, AreBoughtOnceThoughTheAnswerIsLost) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  test.TapItem("MainSelectTab", 1);
  int gold = 5000;
  // A round taps twice for one purchase. The first order is carried out but its answer is spoiled,
  // the second is told "wasDone", and gold falls by 400 once: 5000, 4600, 4200, 3800, 3400.
  for (const Failure kind :
       {Failure::Silent, Failure::CutOff, Failure::NotJson, Failure::NotZlib}) {
    // Opens the card anew, buys one and returns what the player reads. The text of the first try
    // is dropped, since only that of the second is fixed.
    const auto buy = [&] {
      test.Step(20);
      test.TapCell(2);
      test.Step(20);
      EXPECT_TRUE(test.Tap("button_0")) << int(kind);
      EXPECT_TRUE(test.Until([&] { return !test.message().empty(); })) << int(kind);
      return test.Read();
    };
    test.server.FailNext("1314", kind);
    buy();
    EXPECT_EQ(buy(), test.game.configuration.text("base", "wasDone")) << int(kind);
    gold -= 400;
    EXPECT_EQ(test.Gold(), gold) << int(kind);
  }
  EXPECT_NE(test.Num("p1"), 0);
}

TEST(Goods, ARewardWhoseAnswerIsLostIsTakenOnce) {
  // Midnight UTC of 2026-01-05 is 1767571200 seconds, and 43200 more make noon. The clock stands
  // still there, because the records below carry that date and must count as today's.
  constexpr std::int64_t kNoon = 1'767'614'400'000;  // of the day below
  HeroesGame test({.epochMs = [] { return kNoon; }, .newcomer = R"({
      "0":{"guideRemember":{"first":1}},"4":{"todayMiss":{
        "miss1":{"times":3,"time":"2026-01-05"},"miss2":{"times":1,"time":"2026-01-05"},
        "miss4":{"times":1,"time":"2026-01-05"},"miss5":{"times":1,"time":"2026-01-05"}}}})"});
  ASSERT_TRUE(test.ComeHome());
  test.game.SetState(core::STATE_DAYMISSION);
  test.Step(40);
  int gold = 5000;
  // Shares its index with kFailures, so both need five entries. Gold goes 5150, 5250, 5330, 5430,
  // 5630.
  const int rewards[] = {150, 100, 80, 100, 200};  // the last one for the others
  for (int i = 0; i < 5; ++i) {
    test.server.FailNext("4000", kFailures[i]);
    // The reward to take next is in the top row each time, as the list moves up after the one
    // before.
    test.TapCell(0);
    ASSERT_TRUE(test.Until([&] { return !test.message().empty(); })) << i;
    test.Read();
    // A second tap is made only while the gold is unchanged. Without this condition it would fall
    // on the next reward and upset the sum.
    if (test.Gold() == gold) test.TapCell(0);  // else it has shown by itself
    gold += rewards[i];
    // Waits for the exact sum, so a reward that was paid twice doesn't pass here or in the rounds
    // after it.
    EXPECT_TRUE(test.Until([&] { return test.Gold() == gold; }, 0.2)) << i;
    test.Read();
    test.Step(20);  // the list has moved, and rests
  }
}

TEST(Goods, RowsWithoutAHeightAreStillRows) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  constexpr const char* kPage = "res/cfg/configStore.cfg";
  const Value page = base::ParseJson(test.ground.files.Read(kPage)->view());
  // Set works on a Value made from page["listConfig"] that refers to the same record, which is why
  // the change is in page when it is written below. "?" is no number, so the shop gets no usable
  // height or gap from its table.
  for (const char* key : {"propH", "propSpaceH"}) Value(page["listConfig"]).Set(key, "?");
  // Has to be written before the shop opens and reads it.
  ASSERT_TRUE(test.ground.files.storage().Write(kPage, *base::WriteJson(page)));
  test.game.SetState(core::STATE_SHOP);
  test.Step(40);
  // A row of no height would have no place to tap.
  EXPECT_TRUE(test.TapCell(0));
}

// Where nothing glides, a panel has gone before the finger is lifted.
TEST(Goods, CloseAtOnceOnWeakDevices) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  test.ground.device.equipment.SetPerformance(device::DEVICE_LOW);
  for (const int screen : kScreens) {
    test.game.SetState(screen);
    test.Step(20);
    ASSERT_TRUE(test.Tap("close")) << screen;
    // No Step lies between the tap and this check: the state must have changed within the tap
    // itself.
    EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << screen;
  }
  test.game.SetState(core::STAGE_BAG);
  test.Step(20);
  test.TapItem("MainSelectTab", 1);
  // Three soups are there at first, and each use takes one and gives 30.
  for (const int left : {2, 1}) {
    test.TapCell(0);
    test.Step(5);
    ASSERT_TRUE(test.Tap("button_0")) << left;
    EXPECT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
    EXPECT_EQ(test.Read(), "体力加30。");
    EXPECT_EQ(test.Num("p1"), left);
  }
  test.game.SetState(core::STATE_DAYMISSION);
  test.Step(20);
  test.TapCell(1);  // below the meal, which waits for its reward
  EXPECT_EQ(test.game.facade.curState(), core::STATE_MAP);
}

// By the close button, the back key and another screen, in every moment of the opening.
TEST(Goods, LeaveNothingBehind) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  const auto& layers = test.ground.device.layers;
  // Things on display, textures and timers. These are compared as numbers, so whatever a screen
  // adds it must also take away.
  const auto count = [&] {
    return std::vector<std::size_t>{std::size_t(layers.stelvoContain->count()),
                                    std::size_t(test.ground.textures.count()),
                                    std::size_t(test.driver.time.timers.count())};
  };
  for (const int screen : kScreens) {
    std::vector<std::size_t> first;
    // The remainders mix the cases: i % 17 is the frames the opening gets, i % 4 whether a cell is
    // tapped, i % 3 how it is left. Round 13 waits 13 frames, taps nothing, uses the back key and
    // waits 3 more; round 14 leaves by SetState alone.
    for (int i = 0; i < 40; ++i) {
      test.game.SetState(screen);
      test.Step(i % 17);
      if (i % 4 == 0) test.TapCell(0);  // a cell, a good, nothing
      test.Step(i % 4 == 0 ? i % 7 : 0);
      if (i % 3 == 0) test.Tap("close");
      if (i % 3 == 1) test.game.backKey.Exit(false);
      test.Step(i % 5);
      test.game.SetState(core::STATE_HOUSE);
      test.Step(30);
      test.Read();
      ASSERT_EQ(test.game.facade.curState(), core::STATE_HOUSE) << screen << ' ' << i;
      ASSERT_FALSE(test.Shows("close") || test.Shows("closeBtn")) << screen << ' ' << i;
      // By round 12 each pairing of tap and way out has occurred, so what is loaded once and kept
      // is already counted. From here to round 39 one thing left behind per round would add 27.
      if (i == 12) first = count();
    }
    EXPECT_EQ(count(), first) << screen;
  }
}

TEST(Goods, SigningOutEndsThemInEveryMoment) {
  for (const int screen : kScreens) {
    // The sign-out falls before the first frame, early in the opening and later in it. A new game
    // is needed for each, as the restart ends the one that ran.
    for (const int frames : {0, 2, 9}) {
      HeroesGame test;
      ASSERT_TRUE(test.ComeHome());
      test.game.SetState(screen);
      test.Step(frames);
      test.game.RestartGame();
      ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); })) << frames;
      EXPECT_FALSE(test.Shows("close")) << screen << ' ' << frames;
    }
  }
}

// A list that empties under the player's eyes, and things that no table knows.
TEST(Goods, MayBeGoneOrUnknown) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  // The shop is open while its goods vanish, so it must notice the change without being opened
  // again.
  test.game.badges.SetPlist(Value::List());
  test.Step(5);
  EXPECT_EQ(test.Read(), "该功能暂未开放!");
  EXPECT_EQ(test.message(), "") << "said once";
  test.Tap("goods");
  test.TapItem("MainSelectTab", 1);
  EXPECT_EQ(test.Read(), "该功能暂未开放!");
  // 9999 is in no table. It is passed over, and the known goods next to it are still shown.
  test.game.badges.SetPlist(Value::List({1, 4, 9999}));
  test.Step(5);
  EXPECT_TRUE(test.Shows("缠手带"));
  EXPECT_EQ(test.game.facade.curState(), core::STATE_SHOP);
  test.Tap("close");
  test.Step(20);

  // Four entries that can't be shown: an unknown id, no id with a number below zero, none left,
  // and no record at all. Both tabs must then count as empty.
  test.Update({R"(2|props.p1|{"id":"prop9999","num":3})", R"(2|props.p2|{"num":-1})",
               R"(2|props.p3|{"id":"prop4","num":0})", R"(2|props.p4|5)"});
  ASSERT_TRUE(test.Open(SfConfig::BAG_BTN, core::STAGE_BAG));
  // The bag opens on tab 0, so going to 1 first makes both a real change of tab.
  for (const int tab : {1, 0}) {
    test.TapItem("MainSelectTab", tab);
    test.Step(10);
    test.TapCell(0);
    EXPECT_EQ(test.Read(), test.game.configuration.text("bag", "bagNoProp")) << tab;
  }
}

// The heartbeat was never heard; then the shop asks by itself, and again when nobody answers.
TEST(Goods, AreAskedForWhereNobodyHasToldOfThem) {
  HeroesGame test;
  // FailNext spoils one call, so fifty are lined up, and before the sign-in, lest a heartbeat get
  // through.
  for (int i = 0; i < 50; ++i) test.server.FailNext("4", Failure::NotJson);
  ASSERT_TRUE(test.ComeHome());
  // Makes sure that the shop has nothing to go by; with a list already there it would have no need
  // to ask.
  ASSERT_TRUE(test.game.badges.plist().isNothing());
  test.server.FailNext("1313", Failure::Silent);
  ASSERT_TRUE(test.Open(SfConfig::BAOXIANG_BTN, core::STATE_SHOP));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }));
  test.Read();
  test.TapItem("MainSelectTab", 1);
  EXPECT_TRUE(test.Until([&] { return test.Shows("热汤面"); }, 0.2));
}

TEST(Goods, FitEveryScreen) {
  for (const platform::app::Size size :
       {platform::app::Size{1136, 640}, {1920, 1080}, {1024, 768}}) {
    HeroesGame test;
    // Comes before the sign-in, so that the hub and the screens are laid out for this size from
    // the start.
    test.driver.Resize(size);
    ASSERT_TRUE(test.ComeHome());
    for (const int screen : kScreens) {
      test.game.SetState(screen);
      test.Step(40);
      // The width is enough for a name, as no two sizes share it.
      test.Save(std::to_string(int(size.width)) + "_" + std::to_string(screen));
      ASSERT_TRUE(test.Tap("close")) << size.width << ' ' << screen;
      EXPECT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }, 0.1))
          << size.width << ' ' << screen;
    }
  }
}

}  // namespace
