#include "platform/app/picture/pace.h"

#include <gtest/gtest.h>

namespace platform::app {
namespace {

constexpr double kInUse = 0, kAtRest = 10'000;  // ms since the last touch

TEST(Pace, DividesTheRateOfTheDisplayByAWholeNumber) {
  const struct {
    int display, inUse, atRest;  // pictures a second
  } cases[] = {{30, 30, 30},  {59, 59, 30},  {60, 60, 30},  {75, 75, 25}, {90, 90, 30},
               {120, 60, 30}, {144, 72, 29}, {165, 83, 28}, {240, 80, 30}};
  for (const auto& each : cases) {
    for (const bool waits : {false, true}) {
      const auto rate = [&](double quietMs) {
        constexpr int kPictures = 1000;
        const double pictureMs = 1000.0 / each.display;
        Pace pace;
        double now = 0;
        for (int i = 0; i < kPictures; ++i) {
          pace.Adapt(pictureMs, quietMs);
          now = std::max(now, pace.next());
          EXPECT_NEAR(pace.MomentAt(now), now, pictureMs);
          if (waits) now = std::ceil(now / pictureMs + 1e-6) * pictureMs;  // the display takes it
          pace.Presented(now, waits);
        }
        return std::lround(kPictures * 1000 / now);
      };
      EXPECT_EQ(rate(kInUse), each.inUse) << each.display << " Hz, waits: " << waits;
      EXPECT_EQ(rate(kAtRest), each.atRest) << each.display << " Hz, waits: " << waits;
    }
  }
}

TEST(Pace, ATouchEndsTheRestAtOnce) {
  constexpr double kPictureMs = 1000.0 / 120;
  Pace pace;
  pace.Adapt(kPictureMs, kAtRest);
  pace.Presented(1000, false);
  EXPECT_NEAR(pace.next(), 1000 + 3 * kPictureMs, 1e-6);
  pace.Adapt(kPictureMs, kInUse);
  EXPECT_LE(pace.next(), 1000 + kPictureMs);
}

}  // namespace
}  // namespace platform::app
