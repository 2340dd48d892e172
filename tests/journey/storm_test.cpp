// A few games in which everything from outside is spoiled; `storm` plays more of them.
#include <gtest/gtest.h>

#include "tests/journey/storm/storm.h"
#include "tests/support/errors.h"

namespace {

class Storms : public testing::TestWithParam<int> {};

TEST_P(Storms, ThePlayerComesHome) {
  const ReportedErrors expected;
  EXPECT_EQ(storm::Storm(GetParam()).Play(), "") << "build/bin/storm " << GetParam() << " 1 -v";
}
INSTANTIATE_TEST_SUITE_P(, Storms, testing::Values(12, 30, 89, 3057));

}  // namespace
