// A player's evening with the true widgets.
#include <gtest/gtest.h>

#include "net/loads/texture_restore.h"
#include "tests/support/errors.h"
#include "tests/support/ui.h"
#include "ui/modules/modules.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/touches/touch_listeners.h"
#include "ui/widgets/widgets.h"

namespace {

using base::Value;

// The user interface with its real widgets, played by touches at places on the stage. Modules are
// built with `clicked` as their listener, which writes down the key of each item clicked; a test
// then reads the keys through Clicks().
struct Play : testing::Test, TestUi {
  Play() { ui::RegisterWidgets(maker); }

  // Reading empties the record, so each check sees only the clicks since the one before, and ""
  // means that nothing was pressed in between.
  std::string Clicks() { return std::exchange(clicks, ""); }
  // Where a player sees it.
  void Tap(const char* module, const char* key) {
    // The area is asked for anew at each tap, so the finger follows an item that has moved.
    const ui::Rect area = maker.GetItemArea(module, key);
    driver.Tap({area.center().x, area.center().y});
  }

  std::string clicks;
  const ui::TouchFun clicked = {[this](const ui::ItemTouch& touch) {
    // Touches of other types come here too and are left out, so that one tap gives one key.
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
  // The window shows 100 to 300 on the stage and row i begins at 100 + 60 * i. At first row1 is at
  // 160, inside, and row4 at 340, below the edge.
  Value list = base::ParseJson(R"({"type": "child", "key": "list", "x": 100, "y": 100,
                                   "scroll": 1, "scrollCfg": {"showW": 300, "showH": 200}})");
  list.Set("childCfgC", rows);
  maker.MakeSLUIByConfig("shop", Value::List({list}), {}, {}, clicked);
  driver.Step();
  Tap("shop", "row1");
  EXPECT_EQ(Clicks(), "row1 ");

  driver.Press({150, 280});
  // The finger goes up by 150 in all, with a step after each move so that the list can follow.
  // That takes row1 to about 10, above the window, and row4 to about 190, into it.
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
  // The tap goes to where row1 would be if the window did not cut it off.
  Tap("shop", "row1");
  EXPECT_EQ(Clicks(), "") << "and is not hit there";
  Tap("shop", "row4");
  EXPECT_EQ(Clicks(), "row4 ");
}

// A list stands still while its page is hidden, whatever opens above it meanwhile.
TEST_F(Play, ListsOfHiddenPagesStandStill) {
  maker.MakeSLUIByConfig("shop", base::ParseJson(R"([{"type": "child", "key": "page", "childCfgC": [
      {"type": "child", "key": "list", "scroll": 1, "scrollCfg": {"showW": 300, "showH": 200},
       "childCfgC": [{"type": "draw", "pureColor": 1, "width": 300, "height": 900}]}]}])"));
  const auto show = [&](bool on) {
    maker.ResetItemShow("shop", Value::Record({{"key", "page"}, {"visible", on}}));
  };
  // Pulls the list up by 50 and gives back where it stands once it has come to rest. The content
  // is 900 high in a window of 200, so there is room to move: 0 means that the drag was not felt,
  // less than 0 that it was.
  const auto drag = [&] {
    driver.Press({100, 150});
    driver.Move({100, 100});
    driver.Step(2);
    driver.Release({100, 100});
    driver.Advance(1000);
    return maker.GetModuleScrollItem("shop", "list")->GetProperty("itemY").toNumber();
  };
  show(false);
  EXPECT_EQ(drag(), 0);
  // The dialog stops touches below it, so showing the page again under it must not wake the list.
  maker.MakeSLUIByConfig("dialog", Value::List(), {},
                         Value::Record({{"pow", 5}, {"stopEvent", true}}));
  show(true);
  EXPECT_EQ(drag(), 0);
  // The page is hidden while the dialog goes, so it is the last show that has to bring the list
  // back to life.
  show(false);
  maker.ReleaseSLModuleUI("dialog");
  show(true);
  EXPECT_LT(drag(), 0);
}

// Stretched, filled later, faded out and in: things are hit where they are seen.
TEST_F(Play, ThingsKeepTheirSizes) {
  std::vector<Value> answers;
  // Keeps the function an item hands over for its picture, so that the picture can come after the
  // module has been built.
  const Value ask = Value::FunctionOf([&](std::span<const Value> arguments) {
    answers.push_back(arguments[0]);
    return Value();
  });
  maker.grids.RegistScaleGrid("CBmd_logo", {10, 10, 20, 20});
  Value items = base::ParseJson(R"([
      {"type": "button", "key": "wide", "upState": "blue", "label": "a", "width": 400},
      {"type": "add", "key": "framed", "x": 500, "width": 80, "height": 60, "event": 1},
      {"type": "add", "key": "free", "x": 700, "event": 1},
      {"type": "add", "key": "panel", "className": "CBmd_logo", "x": 100, "y": 200, "width": 300,
       "height": 200, "event": 1}])");
  // The copy shares its record with `items`, so the function set here is seen when the module is
  // built.
  for (const int asks : {1, 2}) Value(items[asks]).Set("getFun", ask);
  maker.MakeSLUIByConfig("shop", items, {}, {}, clicked);
  for (const Value& answer : answers) {
    // The picture is 120 by 90. "framed" has a size of its own and stays 80 by 60; "free" has none
    // and takes that of the picture.
    answer({"", base::MakeRef<platform::draw2d::Bitmap>(120, 90, 0xFF80A0C0)});
  }
  for (const char* preset : {"FADE_OUT", "FADE_IN"}) {
    const Value tween = Value::Record({{"time", 0.1}, {"config", preset}});
    // The preset is a plain pointer, so one side has to be a string for the texts to be compared
    // and not the addresses.
    if (preset == std::string("FADE_OUT")) {
      maker.HideItemTween("shop", "panel", tween);
    } else {
      maker.ShowItemTween("shop", "panel", tween);
    }
    // Each tween takes 100 ms, so the first has ended before the next begins.
    driver.Advance(300);
  }
  const struct {
    const char* key;
    ui::Rect seen;
  } cases[] = {
      {"framed", {500, 0, 80, 60}}, {"free", {700, 0, 120, 90}}, {"panel", {100, 200, 300, 200}}};
  for (const auto& [key, seen] : cases) EXPECT_EQ(maker.GetItemArea("shop", key), seen) << key;
  for (const char* key : {"wide", "framed", "free", "panel"}) {
    const ui::Rect seen = maker.GetItemArea("shop", key);
    // Just inside the lower right corner, for example 577, 57 for "framed" and 397, 397 for
    // "panel". An item that is still hit by its size before stretching would miss this tap.
    driver.Tap({seen.right() - 3, seen.bottom() - 3});
    EXPECT_EQ(Clicks(), std::string(key) + " ");
  }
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
  // Opens and closes the panel so many times and counts what is left: things on the stage,
  // textures, their bytes on the card, modules, listeners and timers.
  const auto open = [&](int times) {
    for (int i = 0; i < times; ++i) {
      maker.MakeSLUIByConfig("shop", items, {}, settings, clicked);
      // Waits 0, 70 or 140 ms in turn, while the tween takes 100.
      driver.Advance(i % 3 * 70);  // before it moves, while it does, and after
      maker.ReleaseSLModuleUI("shop");
    }
    // What ends a little after its panel gets time to do so before the count.
    driver.Advance(500);
    return std::vector<std::size_t>{driver.Find("").size(),
                                    std::size_t(ground.textures.count()),
                                    platform::draw2d::Texture::bytesOnCard(),
                                    maker.modules.all().size(),
                                    maker.listeners.count(),
                                    std::size_t(driver.time.timers.count())};
  };
  // Three rounds meet each of the three moments once and fill what is rightly kept for later. A
  // thousand more must not add to that.
  const auto first = open(3);
  EXPECT_EQ(open(1000), first);
}

}  // namespace
