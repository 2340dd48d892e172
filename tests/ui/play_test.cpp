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

// Whatever a panel holds, opening it over and over leaves nothing behind.
TEST_F(Play, PanelsLeaveNothingBehind) {
  const Value items = base::ParseJson(R"([
      {"type": "draw", "className": "CBmd_logo"},
      {"type": "text", "text": "text"},
      {"type": "dytext", "text": "text", "allUseDevFont": true},
      {"type": "button", "key": "yes", "label": "yes"},
      {"type": "changeText", "textCfg": [{"text": "a"}, {"text": "b"}]},
      {"type": "selectTab", "tabConfig": [{"normalLabel": "a"}, {"normalLabel": "b"}]},
      {"type": "scrollBar", "config": {"scrollBlock": {"pureColor": 1}, "scrollBack": {"pureColor": 1}}},
      {"type": "child", "key": "list", "scroll": 1, "scrollCfg": {"showW": 100, "showH": 100},
       "childCfgC": [{"type": "button", "key": "row"}]}])");
  const Value settings = base::ParseJson(
      R"({"backColor": 2147483648, "tweenCfg": {"time": 0.1, "config": "FADE_IN"}})");
  const auto open = [&](int times) {
    for (int i = 0; i < times; ++i) {
      maker.MakeSLUIByConfig("shop", items, {}, settings, clicked);
      driver.Advance(i % 3 * 70);  // before it moves, while it does, and after
      maker.ReleaseSLModuleUI("shop");
    }
    driver.Advance(500);
    return std::vector<std::size_t>{driver.Find("").size(),
                                    std::size_t(ground.textures.count()),
                                    platform::draw2d::Texture::bytesOnCard(),
                                    maker.modules.all().size(),
                                    maker.listeners.count(),
                                    std::size_t(driver.time.timers.count())};
  };
  const auto first = open(3);
  EXPECT_EQ(open(1000), first);
}

}  // namespace
