// The tutorial over placeholder screens: what it shades, what the player may do, and how it goes on.
#include <gtest/gtest.h>

#include "core/guide/new_player_guide.h"
#include "core/mvc/facade.h"
#include "core/player/player.h"
#include "device/device.h"
#include "net/server_list.h"
#include "tests/support/errors.h"
#include "tests/support/game.h"

namespace core {
namespace {

using base::Value;

// Plays a short tutorial against a real GameManager with faked taps, time and server replies. The
// player's record decides which guide begins; the guide then switches to the state of its step and
// leaves the step in that state's guideCfg. Ready() acts for the screen: it adds the target's
// rectangle and a click handler to that step and hands it to ShowMask, so GuideStart must come
// first. Taps that hit the target go through the handler to ClickResult, which moves the guide on
// or repeats the step.
constexpr const char* kGuides = R"json({"guide_new": {"order": ["old", "shop", "later"],
  "old": {"step": []},
  "shop": {"endDemand": [[{"type": "exists", "path": "0.bought", "value": 1}]], "step": [
    {"state": 32, "setState": {"type": 2}, "list": {"buy": {"nextIndex": 1, "errNextIndex": 0}}},
    {"state": 128, "list": {"turn": {"evtType": 4, "type": 1}}, "saveGuide": 1}]},
  "later": {"endDemand": [[{"type": "exists", "path": "0.never", "value": 1}]],
            "startDemand": [[{"type": "exists", "path": "0.bag", "value": 1}]]}}})json";

struct Guide : testing::Test {
  Guide() {
    test.Start();
    // Called from within the game, so it goes through this to the guide, which is already built
    // when the constructor body runs.
    game.slots.guide.ShowMask = [this](const Value& step) { guide->ShowMask(step); };
    game.tables.Set("localPubinfo", base::ParseJson(kGuides));
    // With "old" remembered, "later" waiting for a bag and "shop" not yet bought, "shop" is the
    // one guide that can begin.
    game.player.Merge(base::ParseJson(R"({"0": {"guideRemember": {"old": 1}}})"));
    test.ground.servers.SetUrlArr({"http://list"});
    test.ground.servers.refreshList([](bool) {});
    // The list must be answered before the default server is picked from it below.
    test.http->last().Reply(
        R"({"servernum":1,"server0":"http://s/","serverid0":["3"],"servername0":"S"})");
    test.ground.servers.SetSltServer(test.ground.servers.GetDefaultServer());
    game.session.isLogin = true;
    game.SetState(STATE_HOUSE);
  }
  // An update has the form "section|path|value", so "0|bag|1" sets bag in section 0.
  void Change(const char* update) { game.player.Apply(Value::List({update})); }
  Value step(int state) { return game.facade.GetStateItem(state)->guideCfg; }
  // The screen has measured its item, and does what is tapped.
  void Ready(int state, const char* key, bool ok = true) {
    Value step = this->step(state);
    ASSERT_TRUE(step.isRecord()) << state;
    // The temporary Value refers to the same record as the step, so the rectangle set on it is
    // found again through step and guideCfg.
    Value(step["list"][key])
        .Set("rect", base::ParseJson(R"({"x": 400, "y": 200, "width": 100, "height": 60})"));
    step.Set("clickCall", Value::FunctionOf([this, ok](std::span<const Value> keys) {
               // Noted before ClickResult, because that call may already take the guide to its
               // next step.
               done += keys[0].toText() + " ";
               guide->ClickResult(keys[0].toText(), ok);
               return Value();
             }));
    guide->ShowMask(step);
  }
  bool shaded() { return !game.layers.guideCtn->children().empty(); }
  bool touchable() { return test.ground.device.layers.touchable(); }

  TestGame test;
  GameManager& game = test.game;
  // Declared after test, so the guide is let go before the game it works with.
  base::Ref<NewPlayerGuide> guide = base::MakeRef<NewPlayerGuide>(game);
  std::string done;
};

TEST_F(Guide, LeadsFromScreenToScreenAndIsRemembered) {
  guide->GuideStart();
  EXPECT_TRUE(guide->isGuide());
  EXPECT_EQ(game.facade.curState(), STATE_SHOP);
  EXPECT_TRUE(shaded() && !touchable());
  // With ok false the click counts as failed, and errNextIndex 0 brings the first step back. The
  // screen must then get ready anew.
  Ready(STATE_SHOP, "buy", false);
  // The target spans 400 to 500 across and 200 to 260 down; this tap misses it, while 450, 230 is
  // its middle.
  test.driver.Tap({100, 100});
  EXPECT_EQ(done, "");
  test.driver.Tap({450, 230});
  EXPECT_EQ(done, "buy ");
  EXPECT_EQ(game.facade.curState(), STATE_SHOP) << "it did not work, so once more";
  Ready(STATE_SHOP, "buy");
  test.driver.Tap({450, 230});

  // A swipe, to the left only.
  EXPECT_EQ(game.facade.curState(), STATE_ROLE);
  EXPECT_TRUE(step(STATE_SHOP).isNull());
  Ready(STATE_ROLE, "turn");
  // From 450 the finger ends in place, 30 to the right, then 150 to the left. The check at the top
  // of the loop shows that the first two did not count.
  for (const double to : {450.0, 480.0, 300.0}) {
    EXPECT_EQ(done, "buy buy ");
    test.driver.Press({450, 230});
    test.driver.Move({to, 230});
    test.driver.Release({to, 230});
  }
  EXPECT_EQ(done, "buy buy turn ");
  EXPECT_TRUE(!shaded() && touchable());

  // A server that forgets it is asked again, after a while.
  for (int i = 0; i < 2; ++i) {
    ASSERT_EQ(test.calls().size(), 1u);
    EXPECT_EQ(test.payload()["vk"].text(), "guideRemember.shop");
    // The first reply says ok but doesn't set the guide as remembered, so after 11 seconds the
    // same call is out again. The second brings the update, and no further call follows.
    test.Answer(i == 0 ? R"({"msg": "ok"})"
                       : R"({"msg": "ok", "update": ["0|guideRemember.shop|1"]})");
    EXPECT_EQ(test.calls().size(), 0u);
    test.driver.Advance(11'000);
  }
  EXPECT_EQ(test.calls().size(), 0u);
  EXPECT_FALSE(guide->isGuide());
  // The bag meets the start demand of "later", which begins without another GuideStart.
  Change("0|bag|1");
  EXPECT_TRUE(guide->isGuide()) << "the next one may begin now";
}

TEST_F(Guide, HolesStandOverTheirTargetsOnAnyScreen) {
  // At scale 2 the middle of the target, 450, 230, lies at 900, 460 on the surface, so a tap at
  // the unscaled point misses.
  test.driver.app.surface.SetGameScale(2, 2);
  guide->GuideStart();
  Ready(STATE_SHOP, "buy");
  test.driver.Tap({450, 230});
  EXPECT_EQ(done, "");
  test.driver.Tap({900, 460});
  EXPECT_EQ(done, "buy ");
}

TEST_F(Guide, AMessageOrAnotherScreenPutsAStepOff) {
  guide->GuideStart();
  Ready(STATE_SHOP, "buy");
  game.facade.SetBaseUiState("box", true);
  EXPECT_TRUE(!shaded() && touchable());
  EXPECT_FALSE(guide->isShown()) << "the back key is free";
  game.facade.SetBaseUiState("box", false);
  EXPECT_TRUE(shaded() && guide->isShown());
  game.SetState(STATE_MAP);
  EXPECT_EQ(game.facade.curState(), STATE_SHOP) << "it leads back";
  guide->GuideRelease();
  EXPECT_TRUE(!shaded() && touchable());
  EXPECT_FALSE(guide->isGuide());
}

TEST_F(Guide, AScreenThatOnlyRefusesLeavesThePlayerFree) {
  for (const char* when : {"at first", "after the next fight"}) {
    guide->GuideStart();
    EXPECT_TRUE(guide->isGuide()) << when;
    for (int messages = 0; guide->isGuide(); ++messages) {
      // Bounds the loop: the guide must give up after fewer than ten messages, or the test would
      // never end.
      ASSERT_LT(messages, 10) << when;
      game.facade.SetBaseUiState("box", true);
      game.facade.SetBaseUiState("box", false);
    }
    EXPECT_TRUE(!shaded() && touchable()) << when;
    // The step is taken back from the state record too, so the shop no longer finds one there.
    EXPECT_TRUE(step(STATE_SHOP).isNull()) << when;
  }
}

TEST_F(Guide, AScreenThatNeverAnswersEndsIt) {
  guide->GuideStart();
  test.driver.Advance(5'000);
  Value(step(STATE_SHOP)["list"]["buy"])
      .Set("rect", base::ParseJson(R"({"x": 2000, "y": 200, "width": 100, "height": 60})"));
  guide->ShowMask(step(STATE_SHOP));  // out of sight
  // That makes 9 seconds since the start, with the shade still up; at 10.5 seconds the guide has
  // let go, and a new GuideStart does not revive it.
  test.driver.Advance(4'000);
  EXPECT_TRUE(shaded());
  test.driver.Advance(1'500);
  EXPECT_TRUE(!shaded() && touchable());
  guide->GuideStart();
  EXPECT_FALSE(guide->isGuide());
}

TEST_F(Guide, WhatIsReachedAlreadyIsNotExplained) {
  // Meets the end demand of "shop" before it starts, so no step is shown and the guide is only
  // reported as remembered.
  Change("0|bought|1");
  guide->GuideStart();
  EXPECT_FALSE(shaded());
  EXPECT_EQ(test.payload()["vk"].text(), "guideRemember.shop");
}

}  // namespace
}  // namespace core
