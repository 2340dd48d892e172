#include "base/time.h"

#include <fmt/format.h>

#include "base/guarded.h"

namespace base {
namespace {

struct TimeTest : testing::Test {
  // Notes the moment of each call.
  Callback<> Note(std::string name) {
    return [this, name = std::move(name)] { log += fmt::format("{}{:.0f} ", name, clock.now()); };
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
  time.timers.After(21, Note("c"));
  time.timers.Every(40, Note("d"));
  clock.Advance(100);
  EXPECT_EQ(Taken(), "a10 c30 b30 f33 d40 f67 d80 f100 ");
}

}  // namespace
}  // namespace base
