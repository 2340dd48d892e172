// The world's clock: order, pauses, delays, and who leaves what behind.
#include <gtest/gtest.h>

#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using base::MakeRef;
using world::WorldEvent;

// A pause and a hold stop the world independently, and it runs only when both are gone. Pausing
// twice needs just one Restore.
TEST(WorldClock, PausesAndHoldsStopItAndTheGameClock) {
  TestWorld test;
  world::SceneManager& scene = test.world.scene;
  int ticks = 0;
  const auto listening = scene.Listen(WorldEvent::ENTER_FRAME, [&](base::Event&) { ++ticks; });
  test.Tick(3);
  EXPECT_EQ(ticks, 3);

  double paused = 0;
  const auto restored =
      scene.Listen(WorldEvent::RESTORE, [&](base::Event& event) { paused = event.data.toNumber(); });
  const double before = scene.GetTimer();
  scene.Pause();
  scene.Pause();
  EXPECT_FALSE(test.world.time.frames.world) << "by it the program knows that nobody plays";
  auto hold = scene.holds().Take("hit stop");
  test.Tick(3);
  scene.Restore();
  EXPECT_TRUE(test.world.time.frames.world);
  test.Tick(3);
  EXPECT_EQ(ticks, 3);
  // Three ticks of about 33.3 ms passed while it was paused.
  EXPECT_NEAR(paused, 100, 1);
  hold.Cancel();
  test.Tick();
  EXPECT_EQ(ticks, 4);
  // Seven ticks have passed since the pause began, but the game clock counts only the one after
  // the hold was cancelled.
  EXPECT_NEAR(scene.GetTimer() - before, base::Frames::kFrameMs, 0.01);  // of the one tick
}

// Calls run by their delay, not by the order in which they were made. One that throws is reported
// and removed, and the others still run.
TEST(WorldClock, DelayedCallsCountTicksAndSurviveFaults) {
  TestWorld test;
  const ReportedErrors errors;
  std::string order;
  test.world.delay.DelayCall(2, [&] { order += "b"; });
  test.world.delay.DelayCall(0, [&] { throw std::runtime_error("oh"); });
  test.world.delay.DelayCall(1, [&] { order += "a"; });
  const int dropped = test.world.delay.DelayCall(1, [&] { order += "never"; });
  EXPECT_TRUE(test.world.delay.DeleteDelayAction(dropped));
  int asks = 0;
  // The condition answers Wait twice and lets the call through when asked the third time, which
  // must happen within the six ticks.
  test.world.delay.DelayConditionCall(
      2, [&] { return ++asks < 3 ? world::DelayExec::Wait : world::DelayExec::CallOnce; },
      [&] { order += "c"; });
  test.Tick(1);
  EXPECT_EQ(order, "a");
  test.Tick(5);
  EXPECT_EQ(order, "abc");
  EXPECT_EQ(errors.texts, std::vector<std::string>{"delayed call: oh"});
  EXPECT_EQ(test.world.delay.count(), 0);
}

// An id belongs to one object at a time: adding the second makes the first invalid, and a lookup
// finds the newcomer.
TEST(WorldClock, AnObjectThatTakesAnIdReleasesTheOther) {
  TestWorld test;
  const auto first = test.Add("one", "a", {});
  const auto second = test.Add("one", "a", {});
  EXPECT_FALSE(first->valid());
  EXPECT_EQ(test.world.scene.GetObject("one"), second.get());
  EXPECT_EQ(test.world.scene.count(), 1u);
}

TEST(WorldClock, WhatFollowsAStageDoesNotStandStill) {
  TestWorld test;
  world::SceneManager& scene = test.world.scene;
  // Both ways of standing still are in force when the scene is left, and leaving must clear both.
  // The handle of the hold lives on and is cancelled afterwards.
  scene.Pause();
  auto hold = scene.holds().Take("change of scene");
  scene.LeaveScene();
  EXPECT_TRUE(scene.running());
  hold.Cancel();  // too late, and no harm
  EXPECT_TRUE(scene.running());
}

TEST(WorldClock, NothingIsLeftBehind) {
  TestWorld test;
  const auto nodes = [&] { return test.world.view->scene->children().size(); };
  const std::size_t before = nodes();
  // The fight is emptied after 0 to 4 ticks in turn, so that it is cut off at different moments of
  // the blow and of the special mode, even before the first tick.
  for (int i = 0; i < 20; ++i) {
    const auto hero = test.Add<world::Master>("hero", "master", {});
    test.Add("grunt", "monster", {40, 0, 0});
    hero->AddWuShuangValue(100);
    hero->SetWushuang(1);
    hero->PlayAction("attack0", {.times = 0});
    test.Tick(i % 5);
    test.world.Empty();
    test.MakeFighter();
    test.world.scene.Start();
  }
  // Gives what was put off until a later tick the time to go before the counting.
  test.Tick(2);
  EXPECT_EQ(nodes(), before);
  EXPECT_EQ(test.world.scene.count(), 0u);
  EXPECT_EQ(test.world.delay.count(), 0);
  EXPECT_EQ(test.world.globalFrameRate, 1);
}

}  // namespace
