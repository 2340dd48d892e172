// Screens that stand still cost next to nothing.
#include "tests/support/allocations.h"

#include <gtest/gtest.h>

#include "device/device.h"
#include "device/screen/device_manager.h"
#include "device/sound/sound_manager.h"
#include "shell/ticker/c_text_line.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

namespace {

struct Costs : testing::Test, WholeGame {
  // Memory that 20 frames take, and the draw calls of one picture; other threads may take some, too.
  void Expect(const char* screen) {
    // The smallest of five rounds counts. A screen that takes memory steadily does so in every
    // round, while other threads disturb only some: counts of 3, 0 and 5 give 0 and pass.
    std::size_t least = SIZE_MAX;
    for (int i = 0; i < 5; ++i) {
      const Allocations taken;
      driver.Step(20);
      least = std::min(least, taken.count());
    }
    EXPECT_EQ(least, 0u) << screen;
    driver.Picture();
    const auto& layers = ground.device.layers;
    // The three layers share one budget: 4 + 3 + 3 calls pass, 4 + 4 + 3 do not.
    EXPECT_LE(
        layers.stelvo->drawCalls() + layers.houseStelvo->drawCalls() + layers.classic->drawCalls(),
        10)
        << screen;
  }
};

TEST_F(Costs, ScreensAtRestTakeNoMemoryAndFewDrawCalls) {
  ASSERT_TRUE(Start());
  Step(70);
  ground.device.sounds.StopBgm();  // music is decoded as it plays
  Step(10);
  Expect("title");
  game.AddMsg("a message");
  Step(60);
  Expect("message box");
  ASSERT_TRUE(Tap("btn_y"));
  Step(30);
  ASSERT_TRUE(Tap(kQuickStart));
  ASSERT_TRUE(Until([this] { return game.facade.curState() == core::STATE_HOUSE; }));
  game.SetState(core::STATE_GAMESET);
  Step(60);
  Expect("settings");
  game.SetState(core::STATE_IDLE);
  game.ShowPct({.percent = 90, .seconds = 100});
  Step(30);
  Expect("loading screen");
  game.HidePct();
  Step(60);

  const auto news = base::MakeRef<shell::CTextLine>(shell.slots);
  news->Init(416);
  ground.device.layers.houseTopLayer->Add(news);
  news->AppendTipText("a line that stays");
  Step(60);
  Expect("ticker");
}

// With every move of a finger.
TEST_F(Costs, TheKnobOfASettingTakesNoMemory) {
  ASSERT_TRUE(SignIn());
  game.SetState(core::STATE_GAMESET);
  Step(60);
  // Measures 100 moves along y = 400, five times over, and gives the cheapest round. The path is
  // the same wherever the finger went down, so only the place of the press tells the two
  // measurements apart.
  const auto moves = [this] {
    std::size_t least = SIZE_MAX;
    for (int i = 0; i < 5; ++i) {
      const Allocations taken;
      for (int x = 0; x < 100; ++x) driver.Move({200.0 + x, 400});
      least = std::min(least, taken.count());
    }
    return least;
  };
  // A press away from the knob gives the price of the moves themselves. The first call only warms
  // up, so that memory taken once and kept doesn't count; the second is the measure.
  driver.Press({200, 600});
  moves();
  const std::size_t beside = moves();
  driver.Release({200, 600});
  driver.Press({200, 400});
  Step(5);
  ASSERT_TRUE(Shows("line"));
  moves();
  // Compared with the moves beside it and not with 0, since passing on a move may have a cost of
  // its own.
  EXPECT_LE(moves(), beside);
  driver.Release({200, 400});
}

}  // namespace
