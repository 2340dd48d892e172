// Whatever goes wrong ends with a message and a map that can be used.
#include "device/device.h"
#include "net/loads/texture_restore.h"
#include "tests/map/fixture.h"

namespace {

TEST_F(WinnerTest, ABadServerLeavesTheMapUsable) {
  const struct {
    const char *request, *button;
    bool onStage;
  } kCalls[] = {{"447", "Btn_sweep", true}, {"451", "Btn_present", false}};
  ASSERT_TRUE(SignIn() && GoBack());
  for (const auto& call : kCalls) {
    for (const Failure kind :
         {Failure::Error, Failure::Silent, Failure::CutOff, Failure::NotJson}) {
      const std::string what = std::string(call.request) + " " + std::to_string(int(kind));
      ASSERT_TRUE(!call.onStage || TapStage("1-1")) << what;
      server.FailNext(call.request, kind);
      ASSERT_TRUE(Tap(call.button)) << what;
      // Who has come to know meanwhile that it was swept sees it rest.
      EXPECT_TRUE(Read() != "" || Shows("sweepCD")) << what;
      ASSERT_TRUE(call.onStage || TapStage("1-1")) << what;
      CloseStage();
      EXPECT_FALSE(Shows("Btn_war")) << what;
    }
  }
}

// Tables as they should never be.
TEST_F(MapTest, StrangeTablesStillMakeAMap) {
  ASSERT_TRUE(SignIn());
  Own("all").Set("7", Value::List());  // so some servers write that there is nothing yet
  const Value chapters = Table("instance"), first = chapters["group0"];
  const Value stage = first["instance"]["instance0"];
  const struct {
    const char* what;
    Value where;
    const char* key;
    Value value;
    const char* message;  // of the fight button; "": the fight begins
  } kCases[] = {{"a picture from outside", first, "picId", "../../secret.atf", ""},
                {"no picture", first, "namePicId", nullptr, ""},
                {"no costs", stage, "cost", nullptr, ""},
                {"no rewards", stage, "reword", "?", ""},
                {"no stamina", stage, "costLife", nullptr, ""},
                {"no heroes", stage, "roles", nullptr, "roleClock"},
                {"unknown heroes", stage, "roles", Value::List({"nobody"}), "roleClock"},
                {"unknown items", stage, "buffProps", Value::List({"prop0", 7, nullptr}), ""}};
  for (const auto& each : kCases) {
    const Value kept = each.where[each.key];
    Value(each.where).Set(each.key, each.value);
    fights.clear();
    ASSERT_TRUE(OpenMap()) << each.what;
    ASSERT_TRUE(TapStage("1-1")) << each.what;
    ASSERT_TRUE(Tap("Btn_war")) << each.what;
    EXPECT_EQ(*each.message ? Read() : message(), *each.message ? text(each.message) : "")
        << each.what;
    EXPECT_EQ(fights.size(), *each.message ? 0u : 1u) << each.what;
    game.SetState(core::STATE_HOUSE);
    Step(5);
    Value(each.where).Set(each.key, kept);
  }
}

TEST_F(MapTest, WhatCannotOpenSaysSoAndTheWayBackIsFree) {
  ASSERT_TRUE(SignIn());
  const Value chapters = Table("instance"), first = chapters["group0"];
  // A level that nobody has.
  Value stage = first["instance"]["instance0"];
  stage.Set("id", "nolevel");
  ASSERT_TRUE(OpenMap() && Tap("1-1"));
  EXPECT_NE(Read(), "");
  stage.Set("id", "level1");
  EXPECT_TRUE(TapStage("1-1"));
  game.SetState(core::STATE_HOUSE);
  Step(5);
  // A chapter that does not exist, and one behind a locked street.
  for (const char* group : {"group9", "group1"}) {
    record().sltGroup = group;
    record().sltInstance = "instance0";
    ASSERT_TRUE(OpenMap()) << group;
    Step(90);
    EXPECT_TRUE(Tap(InSight("1-1") ? "1-1" : "pageLeft")) << group;
    game.SetState(core::STATE_HOUSE);
    record().clearStyle();
    Step(5);
  }
  // No stages at all.
  const Value count = first["num"];
  Value(first).Set("num", 0);
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("close") && Tap("close"));
  EXPECT_TRUE(isHome());
  Value(first).Set("num", count);
  // A stage of another screen that is none.
  record().type = 2;
  game.SetState(core::STATE_MAP);
  EXPECT_EQ(Read(), text("loadCfgFailed"));
  EXPECT_TRUE(isHome());
}

// By the close button, by the back key, by another screen; in every moment of the opening.
TEST_F(MapTest, LeavesNothingBehind) {
  ASSERT_TRUE(Enter());
  const auto& layers = ground.device.layers;
  const auto count = [&] {
    return std::vector<std::size_t>{std::size_t(layers.stelvoContain->count()),
                                    std::size_t(ground.textures.count()),
                                    std::size_t(driver.time.timers.count())};
  };
  std::vector<std::size_t> first;
  for (int i = 0; i < 100; ++i) {
    game.SetState(core::STATE_MAP);
    Step(i % 33);
    if (i % 4 == 0) Tap("1-1");
    if (i % 3 == 0) Tap("close");
    if (i % 3 == 1) game.backKey.Exit(true);
    game.SetState(core::STATE_HOUSE);
    Step(40);
    ASSERT_TRUE(isHome()) << i;
    if (i == 4) first = count();
  }
  EXPECT_EQ(count(), first);
}

TEST_F(MapTest, SigningOutEndsItInEveryMoment) {
  for (const int frames : {0, 1, 3, 9}) {
    ASSERT_TRUE(SignIn()) << frames;
    game.SetState(core::STATE_MAP);
    Step(frames);
    game.RestartGame();
    ASSERT_TRUE(Until([this] { return Shows(kQuickStart); })) << frames;
    EXPECT_FALSE(Shows("1-1")) << frames;
  }
}

}  // namespace
