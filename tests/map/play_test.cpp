// The map as a player has it: he taps, swipes, reads and goes.
#include "tests/map/fixture.h"

namespace {

TEST_F(MapTest, TheFirstStageIsATapAway) {
  ASSERT_TRUE(Enter());
  Save("chapter");
  ASSERT_TRUE(Tap("1-1"));
  ASSERT_TRUE(UntilStill([this] { return Shows("Btn_war"); }));
  Save("stage");
  ASSERT_TRUE(Tap("Btn_war"));
  ASSERT_EQ(requests.size(), 1u);
  const Value upload = requests[0]["upload"], local = requests[0]["local"];
  EXPECT_EQ(upload["roleid"].toText(), "role0");
  EXPECT_EQ(upload["gr_id"].toText() + "-" + upload["in_id"].toText(), "0-0");
  EXPECT_EQ(local["gameId"].toText(), "level1");
  EXPECT_EQ(local["everIn"].toInt(), 0);
}

}  // namespace
