#include "tests/support/ui.h"

#include <gtest/gtest.h>

TEST(Maker, StandsOnTheMainStage) {
  TestUi test;
  EXPECT_EQ(test.maker.stagew(), 1136);
  EXPECT_EQ(test.maker.stageh(), 640);
  EXPECT_EQ(test.driver.Find("SLUIMaker").size(), 1u);
}
