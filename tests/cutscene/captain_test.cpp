// The captain's entrance, as players see it.
#include <gtest/gtest.h>

#include "tests/cutscene/cinema.h"
#include "tests/support/errors.h"

namespace {

using base::Value;

struct Captain : testing::Test, Cinema {
  void SetUp() override { ASSERT_TRUE(SignIn()); }
};

TEST_F(Captain, ComesAndWantsToFight) {
  ASSERT_TRUE(MeetTheCaptain());
  int frames = 0;
  for (; films.playing() && frames < 600; ++frames) {
    if (frames % 6 == 0) Save("film" + std::to_string(1000 + frames));
    Step();
  }
  std::printf("%.1f s\n", frames / 30.0);
  Step(1);
  Save("film2000");
  EXPECT_GT(frames, 7 * 30);
  EXPECT_LT(frames, 9 * 30);
}

}  // namespace
