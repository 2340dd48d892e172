// A player's hand on a screen that the maker has built, in windows of several shapes.
#include "base/codec/json.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/widgets/scroll/sl_scroll_area.h"
#include "ui/widgets/tabs/sl_select_tab.h"

namespace ui {
namespace {

using platform::app::Size;

constexpr const char* kItems = R"json([
  {"type": "button", "key": "start", "label": "开始", "upState": "green", "x": 40, "y": 30},
  {"type": "selectTab", "key": "tabs", "x": 300, "y": 30, "tabConfig": [
    {"key": "one", "normalState": "tab"}, {"key": "two", "normalState": "tab"}],
   "tieItem": [{"index": 1, "key": "second"}]},
  {"type": "add", "key": "second", "className": "tab", "x": 300, "y": 90, "event": 1},
  {"type": "turnPage", "key": "pager", "preState": "arrow", "nextState": "arrow", "maxPage": 5,
   "x": 700, "y": 30},
  {"type": "child", "key": "list", "x": 40, "y": 200, "childCfgC": [], "scroll": 1,
   "scrollCfg": {"showW": 300, "showH": 200}}
])json";

struct Playing : testing::TestWithParam<Size>, WidgetKit {
  std::vector<std::string> clicked;

  Playing() : WidgetKit(GetParam()) {
    Paint({{"CPublic_btn_green", 160, 60}, {"tab", 120, 50}, {"arrow", 50, 50}, {"row", 300, 60}});
    Value items = base::ParseJson(kItems);
    for (int i = 0; i < 20; ++i) {
      Value(items[4]["childCfgC"])
          .Push(Value::Record({{"type", "add"},
                               {"className", "row"},
                               {"key", "row" + std::to_string(i)},
                               {"y", i * 60},
                               {"event", 1}}));
    }
    maker.MakeSLUIByConfig("screen", items, {}, Value::Record({{"pow", 1}}),
                           [this](const ItemTouch& touch) {
                             if (touch.type == SLMouseEvent::TYPE_CLICK)
                               clicked.emplace_back(touch.key);
                           });
    driver.Step();
  }
  // Where an item is seen.
  platform::app::SurfacePoint At(std::string_view key, double x = 0.5, double y = 0.5) const {
    const Rect area = maker.GetItemArea("screen", key);
    return {area.x + area.width * x, area.y + area.height * y};
  }
  std::string Clicked() {
    driver.Step();
    return clicked.empty() ? "" : std::exchange(clicked, {}).back();
  }
};

TEST_P(Playing, HitsWhatItSees) {
  driver.Tap(At("start"));
  EXPECT_EQ(Clicked(), "start");

  EXPECT_FALSE(maker.GetItemByKey("screen", "second")->visible());
  driver.Tap(At("tabs", 0.75));
  EXPECT_EQ(maker.GetItemByKey<SLSelectTab>("screen", "tabs")->GetSelectTab(), 1);
  clicked.clear();
  driver.Tap(At("second"));
  EXPECT_EQ(Clicked(), "second");

  driver.Tap(At("pager", 0.9));
  EXPECT_EQ(Clicked(), "pager");
  EXPECT_EQ(driver.Find("2/5").size(), 1u);

  // The list is flicked, caught, and a row of it tapped.
  const auto list = maker.GetModuleScrollItem("screen", "list").as<SLScrollArea>();
  const auto from = At("list"), to = At("list", 0.5, 0.1);
  driver.Press(from);
  for (int i = 1; i <= 3; ++i) {
    driver.Move({from.x, from.y + (to.y - from.y) * i / 3});
    driver.Step();
  }
  driver.Release(to);
  EXPECT_NEAR(list->itemY(), -80, 1);
  driver.Advance(3000);
  EXPECT_LT(list->itemY(), -80);
  EXPECT_EQ(Clicked(), "") << "a drag is no tap";
  const int row = int((100 - list->itemY()) / 60);
  driver.Tap(At("list"));
  EXPECT_EQ(Clicked(), "row" + std::to_string(row));
}

TEST_P(Playing, NothingSticks) {
  const auto list = maker.GetModuleScrollItem("screen", "list").as<SLScrollArea>();
  // A second finger on the button, and a window that loses the focus.
  driver.Press(At("list"), 0);
  driver.Press(At("start"), 1);
  driver.Move(At("list", 0.5, 0.9), 0);
  driver.Step();
  driver.app.pointers.CancelAll();
  driver.Advance(2000);
  EXPECT_EQ(list->itemY(), 0);
  driver.Tap(At("start"));
  EXPECT_EQ(Clicked(), "start");

  // It closes in motion.
  driver.Press(At("list"));
  driver.Move(At("list", 0.5, 0.1));
  driver.Step();
  driver.Release(At("list", 0.5, 0.1));
  maker.ReleaseSLModuleUI("screen");
  driver.Advance(2000);
  driver.Tap({100, 100});
}

INSTANTIATE_TEST_SUITE_P(Windows, Playing,
                         testing::Values(Size{1136, 640}, Size{1920, 1080}, Size{1024, 768}));

}  // namespace
}  // namespace ui
