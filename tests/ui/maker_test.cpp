/*
 * Taps three described items and reads what the screen heard: both buttons report began, ended and
 * click under their own keys, while the drawn picture beside them reports nothing.
 */
#include "tests/ui/fixture.h"

namespace {

TEST_F(MakerTest, ButtonsOfADescriptionAnswer) {
  Build("shop", R"([{"type": "button", "key": "yes", "x": 100, "y": 100},
                    {"type": "button", "key": "no", "x": 300, "y": 100},
                    {"type": "draw", "key": "picture", "className": "x", "x": 500, "y": 100}])");
  driver.Tap({110, 110});
  EXPECT_EQ(Heard(), "yes:began yes:ended yes:slMouseEventType_click ");
  driver.Tap({310, 110});
  EXPECT_EQ(Heard(), "no:began no:ended no:slMouseEventType_click ");
  driver.Tap({510, 110});
  EXPECT_EQ(Heard(), "");
}

}  // namespace
