// Delayed calls by id and by function.
#include <fmt/format.h>

#include "common/loading/delay_event.h"
#include "common/loading/frame_event.h"
#include "common/time/delay_call.h"

namespace common {
namespace {

using base::Value;

struct DelayTest : testing::Test {
  std::string Taken() { return std::exchange(log, {}); }
  base::Callback<> NoteFrame() {
    return [this] { log += fmt::format("{} ", clock.frame()); };
  }
  base::Callback<> NoteTime() {
    return [this] { log += fmt::format("{:.0f} ", clock.now()); };
  }

  std::string log;
  base::ManualClock clock;
  base::Time time{clock};
  DelayCall calls{time};
};

TEST_F(DelayTest, FrameCallsRunAtTheirPasses) {
  const struct {
    int times, delay, interval;
    const char* passes;
  } kCases[] = {
      {0, 0, 1, "1 2 3 4 5 6 7 8 9 10 "},
      {0, 1, 1, "1 2 3 4 5 6 7 8 9 10 "},
      {0, 0, 3, "1 3 6 9 "},
      {0, 5, 2, "5 7 9 "},
      {0, -5, 3, "1 2 3 4 7 10 "},
      {1, 1, 0, "1 "},
      {-2, 4, -1, "4 5 6 7 8 9 10 "},
      {2, 0, 4, "1 4 "},
  };
  for (const auto& [times, delay, interval, passes] : kCases) {
    base::ManualClock clock;
    base::Time time(clock);
    DelayCall calls(time);
    std::string log;
    calls.addFunFrame([&] { log += fmt::format("{} ", clock.frame()); }, times, delay, interval);
    clock.Step(10);
    EXPECT_EQ(log, passes) << delay << "," << interval;
  }
}

TEST_F(DelayTest, TimeCallsRunALittleEarlyAndMakeUpOneRunEachPass) {
  const std::string once = calls.addFun(NoteTime(), 1, 15);
  clock.Advance(100);
  EXPECT_EQ(Taken(), "10 ");
  EXPECT_FALSE(calls.isFunRun(once));
  calls.addFun(NoteTime(), 4, 50, 50);
  clock.Stall(120);
  clock.Advance(60);
  EXPECT_EQ(Taken(), "220 230 250 ");
}

TEST_F(DelayTest, CallsArePausedResumedAndDeletedByTheirId) {
  auto held = std::make_shared<int>();
  const std::weak_ptr<int> watch = held;
  EXPECT_EQ(calls.addFun(nullptr), "");
  const std::string paused = calls.addFun([held] {}, 0, 100);
  const std::string frames = calls.addFunFrame(NoteFrame(), 3);
  held.reset();
  EXPECT_EQ(paused + frames, "f0f1");

  clock.Step(2);
  EXPECT_TRUE(calls.stopFun(frames));
  clock.Step(3);
  EXPECT_FALSE(calls.isFunRun(frames));
  EXPECT_TRUE(calls.startFun(frames));
  clock.Step(3);
  EXPECT_EQ(Taken(), "1 2 6 ");
  EXPECT_FALSE(calls.startFun(frames));

  calls.stopFun(paused);
  EXPECT_TRUE(calls.dltFun(paused));
  EXPECT_TRUE(watch.expired());
  EXPECT_TRUE(calls.dltFun(paused));
  clock.Step();
  for (const char* id : {paused.c_str(), "f99", "f", "1", "f1x"}) EXPECT_FALSE(calls.dltFun(id));
}

TEST_F(DelayTest, CallsMayBeChangedFromEachOther) {
  std::string self, later;
  self = calls.addFunFrame([&] {
    calls.dltFun(self);
    calls.dltFun(later);
    calls.addFunFrame(NoteFrame(), 1);
    log += "self ";
  });
  later = calls.addFunFrame(NoteFrame());
  clock.Step(3);
  EXPECT_EQ(Taken(), "self 2 ");
  calls.addFunFrame([&] { calls.release(); });
  calls.addFunFrame(NoteFrame());
  clock.Step(3);
  EXPECT_EQ(Taken(), "");
}

TEST_F(DelayTest, FunctionsAreKnownByThemselves) {
  loading::FrameEvent frames(time.frames);
  loading::DelayEvent delays(time);
  const loading::FrameEvent::Function note = [this](const Value& param) {
    log += param.toText() + "@" + std::to_string(clock.frame()) + " ";
  };
  frames.RegistFrameFun(note, "a");
  frames.RegistFrameFun(note, "b");
  clock.Step(2);
  frames.DeleteFrameFun(note);
  EXPECT_EQ(Taken(), "a@1 a@2 ");

  delays.RegistDFrameFun(0, note, "now");
  for (int i = 1; i <= 4; ++i) delays.RegistDFrameFun(i, note, i);
  delays.RegistDFrameEvent(2, note, 0, "e");
  clock.Step(3);
  delays.DeleteDTimeEvent(note);
  clock.Step(3);
  EXPECT_EQ(Taken(), "now@2 1@3 2@4 e@4 3@5 ");
}

TEST_F(DelayTest, ALateDelayMakesUpAllItsRunsInOneFrame) {
  loading::DelayEvent delays(time);
  const auto note = [this](const Value&) { log += fmt::format("{:.0f} ", clock.now()); };
  delays.RegistDTimeEvent(3000, note);
  delays.RegistDTimeEvent(0, note, 2);  // both at once
  clock.Stall(10'000);
  clock.Step();
  EXPECT_EQ(Taken(), "0 0 10000 10000 10000 ");
}

}  // namespace
}  // namespace common
