#include "base/time/time.h"

#include <fmt/format.h>

#include <thread>

#include "tests/support/errors.h"

namespace base {
namespace {

struct TimeTest : testing::Test {
  // Notes the moment of each call.
  Callback<> Note(std::string name = "") {
    return [this, name = std::move(name)] { log += fmt::format("{}{:.0f} ", name, clock.now()); };
  }
  Callback<> NoteFrame() {
    return [this] { log += fmt::format("{} ", clock.frame()); };
  }
  std::string Taken() { return std::exchange(log, {}); }

  std::string log;
  ManualClock clock;
  Time time{clock};
};

TEST_F(TimeTest, TimersAndFramesRunInTheOrderInWhichTheyFallDue) {
  time.frames.EveryFrame(Note("f"));
  time.timers.After(0, Note("a"));
  time.timers.After(25, Note("b"));
  time.timers.After(25, Note("c"));
  time.timers.Every(40, Note("d"));
  time.timers.After(-1, Note("e"));
  clock.Advance(100);
  EXPECT_EQ(Taken(), "a10 e10 b30 c30 f33 d40 f67 d80 f100 ");
  EXPECT_EQ(time.timers.count(), 1);
}

TEST_F(TimeTest, RepeatedTimersCatchUpAsTold) {
  const struct {
    Repeat repeat;
    const char* runs;
  } kCases[] = {
      {{}, "20 95 100 110 120 "},
      {{.catchUp = CatchUp::All}, "20 95 95 95 100 120 "},
      {{.catchUp = CatchUp::None}, "20 95 100 120 "},
      {{.times = 2}, "20 95 "},
      {{.times = 3, .first = 0, .catchUp = CatchUp::All}, "10 20 95 "},
  };
  for (const auto& [repeat, runs] : kCases) {
    ManualClock clock;
    Timers timers(clock);
    std::string log;
    timers.Every(
        20, [&] { log += fmt::format("{} ", clock.now()); }, repeat);
    clock.Advance(25);
    clock.Stall(70);
    clock.Advance(34);
    EXPECT_EQ(log, runs);
  }
}

TEST_F(TimeTest, TimersMayBeChangedFromAnyCallback) {
  TimerHandle later, other, again;
  int rounds = 0;
  time.timers.After(20, [&] {
    log += "first ";
    later.Cancel();    // due in this very pass
    other->Restart();  // so is this
    time.timers.After(0, Note("started"));
  });
  later = time.timers.After(20, Note("never"));
  other = time.timers.After(20, Note("other"));
  again = time.timers.After(20, [&] {
    if (++rounds < 3) again->Restart();
  });
  clock.Advance(100);
  EXPECT_EQ(Taken(), "first started30 other40 ");
  EXPECT_EQ(rounds, 3);
  other->Restart();  // it has ended
  clock.Advance(100);
  EXPECT_EQ(Taken(), "");
  EXPECT_EQ(time.timers.count(), 0);
}

TEST_F(TimeTest, PausedTimersKeepTheRestOfTheirWait) {
  const TimerHandle timer = time.timers.Every(50, Note());
  clock.Advance(80);
  timer->Pause();
  timer->Pause();
  clock.Advance(500);
  EXPECT_EQ(Taken(), "50 ");
  timer->Resume();
  clock.Advance(70);
  EXPECT_EQ(Taken(), "600 650 ");
  timer->Pause();
  timer->Restart();
  clock.Advance(50);
  EXPECT_EQ(Taken(), "700 ");
}

TEST_F(TimeTest, TimersEndWithTheirScopeAndFreeWhatTheyHold) {
  auto held = std::make_shared<int>();
  const std::weak_ptr<int> watch = held;
  Scope scope;
  const TimerHandle timer = scope.Own(time.timers.After(10, [held] {}));
  held.reset();
  timer->Pause();
  scope.Cancel();
  EXPECT_TRUE(watch.expired());
  scope.Own(time.timers.After(10, Note("never")));
  scope.Own(time.frames.EveryFrame(Note("never")));
  clock.Advance(100);
  EXPECT_EQ(Taken(), "");
}

TEST_F(TimeTest, WhatIsOverFreesWhatItHeldAlsoWhileItsHandleIsKept) {
  auto held = std::make_shared<int>();
  const std::weak_ptr<int> watch = held;
  const Handle<> kept[] = {time.timers.After(10, [held] {}), time.frames.AfterFrames(1, [held] {})};
  held.reset();
  clock.Step();
  EXPECT_TRUE(watch.expired());
}

TEST_F(TimeTest, NobodyIsCalledForAnObjectThatIsGone) {
  struct Bell : Counted {
    void Ring() {}
  };
  auto bell = MakeRef<Bell>();
  time.timers.Every(10, {bell.get(), &Bell::Ring});
  const Handle<> frames = time.frames.EveryFrame({bell.get(), &Bell::Ring});
  clock.Step();
  EXPECT_EQ(time.timers.count(), 1);
  bell.reset();
  clock.Step();
  EXPECT_EQ(time.timers.count(), 0);
  EXPECT_FALSE(frames.active());
}

TEST_F(TimeTest, OneFrameRunsItsPhasesInOrderAndThenDestroys) {
  struct Leaf : Counted {
    explicit Leaf(std::string& log) : log(log) {}
    ~Leaf() override { log += "destroyed "; }
    std::string& log;
  };
  auto leaf = MakeRef<Leaf>(log);
  time.frames.input = [&] {
    log += "input ";
    leaf.reset();
    time.timers.After(0, [&] { log += "timer "; });
  };
  time.frames.world = [&] { log += "world "; };
  time.frames.stages = [&] { log += "stages "; };
  time.frames.AfterFrames(0, [&] { log += "listener "; });
  clock.Step();
  EXPECT_EQ(Taken(), "input timer listener world stages destroyed ");
}

TEST_F(TimeTest, FrameListenersCountFrames) {
  using Start = std::function<Handle<>(Frames&, Callback<>)>;
  const std::pair<Start, const char*> kCases[] = {
      {[](Frames& f, Callback<> call) { return f.AfterFrames(0, call); }, "1 "},
      {[](Frames& f, Callback<> call) { return f.AfterFrames(1, call); }, "1 "},
      {[](Frames& f, Callback<> call) { return f.AfterFrames(4, call); }, "4 "},
      {[](Frames& f, Callback<> call) { return f.EveryFrame(call); }, "1 2 3 4 5 6 7 "},
      {[](Frames& f, Callback<> call) { return f.EveryFrames(3, call); }, "3 6 "},
      {[](Frames& f, Callback<> call) { return f.EveryFrames(0, call); }, "1 2 3 4 5 6 7 "},
  };
  for (const auto& [start, frames] : kCases) {
    ManualClock clock;
    Time time(clock);
    std::string log;
    start(time.frames, [&] { log += fmt::format("{} ", clock.frame()); });
    clock.Step(7);
    EXPECT_EQ(log, frames);
  }
}

TEST_F(TimeTest, FrameListenersMayBeChangedFromEachOther) {
  Handle<> second;
  time.frames.EveryFrame([&] {
    if (clock.frame() == 2) second.Cancel();
    if (clock.frame() == 2) time.frames.EveryFrame(NoteFrame());
  });
  second = time.frames.EveryFrame(NoteFrame());
  clock.Step(4);
  EXPECT_EQ(Taken(), "1 3 4 ");
}

TEST_F(TimeTest, AfterAStallAFewFramesAreMadeUpTheRestIsDropped) {
  time.frames.EveryFrame(Note());
  clock.Step();
  clock.Stall(60);  // 93: one late frame and none to make up
  clock.Advance(0);
  EXPECT_EQ(Taken(), "33 93 ");
  clock.Stall(1000);
  clock.Advance(0);
  EXPECT_EQ(Taken(), "1093 1093 1093 1093 ");
  clock.Advance(40);
  EXPECT_EQ(Taken(), "1100 1133 ");
}

TEST_F(TimeTest, ErrorsEndNeitherThePassNorTheFrame) {
  const ReportedErrors errors;
  time.timers.Every(10, [] { throw std::runtime_error("oh"); });
  time.timers.Every(10, Note());
  time.frames.input = [] { Ref<Counted>()->released(); };
  time.frames.world = Note("w");
  clock.Advance(34);
  EXPECT_EQ(Taken(), "10 20 30 w33 ");
  EXPECT_EQ(errors.texts.size(), 2u);
}

TEST_F(TimeTest, WorkersAnswerOnTheMainThread) {
  const auto here = std::this_thread::get_id();
  int worked = 0, answered = 0;
  for (int i = 0; i < 50; ++i) {
    auto result = std::make_shared<int>();
    time.workers.Run([result, i] { *result = i; },
                     [&, result] {
                       EXPECT_EQ(std::this_thread::get_id(), here);
                       worked += *result;
                       ++answered;
                     });
  }
  EXPECT_EQ(answered, 0);  // never inside the starting call
  time.workers.Run([&] { time.workers.Post([&] { ++answered; }); }, nullptr);
  time.workers.Run([] {}, [&] { ++answered; }).Cancel();
  time.workers.Settle();
  EXPECT_EQ(worked, 49 * 50 / 2);
  EXPECT_EQ(answered, 51);
}

TEST(SystemClockTest, AnswersAreDueAtOnce) {
  SystemClock clock;
  Time real(clock);
  bool answered = false;
  real.workers.Post([&] { answered = true; });
  clock.RunDue();
  EXPECT_TRUE(answered);
}

TEST_F(TimeTest, WorkersReportErrorsAndAnswerAllTheSame) {
  const ReportedErrors errors;
  time.workers.Run([] { throw std::runtime_error("torn"); }, Note("done"));
  time.workers.Settle();
  EXPECT_EQ(Taken(), "done0 ");
  EXPECT_EQ(errors.texts, std::vector<std::string>{"worker: torn"});
}

}  // namespace
}  // namespace base
