// A player's evening with the true widgets.
#include <gtest/gtest.h>

#include "tests/support/errors.h"
#include "tests/support/ui.h"
#include "ui/widgets/widgets.h"

namespace {

using base::Value;

struct Play : testing::Test, TestUi {
  Play() { ui::RegisterWidgets(maker); }

  std::string Clicks() { return std::exchange(clicks, ""); }
  // Where a player sees it.
  void Tap(const char* module, const char* key) {
    const ui::Rect area = maker.GetItemArea(module, key);
    driver.Tap({area.center().x, area.center().y});
  }

  std::string clicks;
  const ui::TouchFun clicked = {[this](const ui::ItemTouch& touch) {
    if (touch.type == ui::SLMouseEvent::TYPE_CLICK) clicks += std::string(touch.key) + " ";
  }};
};

// A drag that moves a list presses nothing in it, and its rows are hit where they have come to.
TEST_F(Play, RowsOfAListAreHitWhereTheyAre) {
  Value rows = Value::List();
  for (int i = 0; i < 20; ++i) {
    rows.Push(Value::Record({{"type", "button"},
                             {"key", "row" + std::to_string(i)},
                             {"upState", "blue"},
                             {"label", std::to_string(i)},
                             {"y", 60 * i}}));
  }
  Value list = base::ParseJson(R"({"type": "child", "key": "list", "x": 100, "y": 100,
                                   "scroll": 1, "scrollCfg": {"showW": 300, "showH": 200}})");
  list.Set("childCfgC", rows);
  maker.MakeSLUIByConfig("shop", Value::List({list}), {}, {}, clicked);
  driver.Step();
  Tap("shop", "row1");
  EXPECT_EQ(Clicks(), "row1 ");

  driver.Press({150, 280});
  for (int y = 280; y >= 130; y -= 15) {
    driver.Move({150, double(y)});
    driver.Step();
  }
  driver.Advance(200);  // it is held still: nothing coasts
  driver.Step();
  driver.Release({150, 130});
  driver.Advance(2000);
  EXPECT_EQ(Clicks(), "");
  EXPECT_LT(maker.GetItemArea("shop", "row1").y, 100) << "it has left the window";
  Tap("shop", "row1");
  EXPECT_EQ(Clicks(), "") << "and is not hit there";
  Tap("shop", "row4");
  EXPECT_EQ(Clicks(), "row4 ");
}

}  // namespace
