#include "platform/app/picture/pace.h"

#include <gtest/gtest.h>

#include <map>

namespace platform::app {
namespace {

constexpr double kInUse = 0, kAtRest = 10'000;  // ms since the last touch
constexpr double kDrawingMs = 5;

// Takes a picture at each refresh, if there is one. Whoever brings a second one that early waits.
struct Display {
  double pictureMs;
  int last = 0;  // the refresh that takes the newest picture

  double Take(double now) {
    last = std::max(last, int(now / pictureMs)) + 1;
    return std::max(now, (last - 1) * pictureMs);
  }
};

TEST(Pace, DividesTheRateOfTheDisplayByAWholeNumber) {
  const struct {
    int display, inUse, atRest;  // refreshes a second, and for how many of them a picture stays
  } cases[] = {{30, 1, 1},  {59, 1, 2},  {60, 1, 2},  {75, 1, 3},  {90, 1, 3},
               {100, 1, 3}, {120, 2, 4}, {144, 2, 5}, {165, 2, 6}, {240, 3, 8}};
  for (const auto& each : cases) {
    for (const bool waits : {false, true}) {
      const auto stay = [&](double quietMs) {
        Display display{1000.0 / each.display};
        Pace pace;
        double now = 0;
        std::map<int, int> stays;
        for (int i = 0; i < 1000; ++i) {
          pace.Adapt(display.pictureMs, quietMs);
          now = std::max(now, pace.next());
          EXPECT_NEAR(pace.MomentAt(now), now, display.pictureMs);
          const int before = display.last;
          const double taken = display.Take(now += kDrawingMs);
          if (waits) now = taken;
          pace.Presented(now, waits);
          if (i > 10) ++stays[display.last - before];
        }
        return stays;
      };
      EXPECT_EQ(stay(kInUse), (std::map<int, int>{{each.inUse, 989}}))
          << each.display << " Hz, waits: " << waits;
      EXPECT_EQ(stay(kAtRest), (std::map<int, int>{{each.atRest, 989}}))
          << each.display << " Hz, waits: " << waits;
    }
  }
}

TEST(Pace, ATouchEndsTheRestAtOnce) {
  constexpr double kPictureMs = 1000.0 / 120;
  Pace pace;
  pace.Adapt(kPictureMs, kAtRest);
  pace.Presented(1000, false);
  const double drawn = pace.next();
  pace.Presented(drawn, false);
  EXPECT_NEAR(pace.next(), drawn + 4 * kPictureMs, 1e-6);
  pace.Adapt(kPictureMs, kInUse);
  EXPECT_NEAR(pace.next(), drawn + 2 * kPictureMs, 1e-6);
}

}  // namespace
}  // namespace platform::app
