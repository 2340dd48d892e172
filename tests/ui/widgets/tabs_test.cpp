/*
 * Checks a bar of tabs: where the tabs lie, how one is selected by tap or by call, how too many
 * are scrolled, and how a single tab changes its look. Open builds the bar from a number of equal
 * tabs, and its callback collects the bar's name and the tab's index. Tap calls the touch handler
 * directly, while the dialog test goes through the driver, since there the way of the events
 * matters.
 */
#include "base/codec/json.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/tabs/sl_select_tab.h"

namespace ui {
namespace {

struct Tabs : WidgetTest {
  Ref<SLSelectTab> bar;
  std::vector<std::string> told;

  Tabs() {
    Paint({{"tab", 100, 40}, {"tab_on", 100, 50}, {"CPublic_btn_shadow", 108, 108}});
    // Borders of 52 around a middle of 4 make up the 108 of the picture.
    maker.grids.RegistScaleGrid("CPublic_btn_shadow", {52, 52, 4, 4});
  }
  // With so many tabs, and more of a description.
  void Open(int count, std::string_view more = "{}") {
    Value config = base::ParseJson(more);
    Value tabs = Value::List();
    for (int i = 0; i < count; ++i) {
      tabs.Push(Value::Record({{"normalState", "tab"}, {"selectState", "tab_on"}}));
    }
    config.Set("tabConfig", tabs);
    bar = Show<SLSelectTab>({config, Value::FunctionOf([this](std::span<const Value> names) {
                               told.push_back(names[0].toText() + "/" + names[1].toText());
                               return Value();
                             })});
    bar->name = "bar";
  }
  std::string Places() const {
    std::string places;
    // The end is found by the first index without a tab, for which GetSelectItem has to give null.
    for (int i = 0; bar->GetSelectItem(i); ++i) {
      const Node& tab = *bar->GetSelectItem(i);
      places += tab.visible() ? fmt::format("{} ", tab.x()) : "- ";
    }
    return places;
  }
  void Tap(double from, double to, bool active = true) {
    bar->TouchEventCallback(SLMouseEvent::TYPE_DOWN, from, 20, true);
    bar->TouchEventCallback(SLMouseEvent::TYPE_UP, to, 20, active);
  }
};

TEST_F(Tabs, CloseUpWhenOneIsHidden) {
  Open(3, R"({"tabSpace": 10})");
  // A tab of 100 with a space of 10 on both sides makes steps of 120.
  EXPECT_EQ(Places(), "0 120 240 ");
  bar->SetTabVisible(0, false);
  // The step is still 120, but the first tab that shows now begins at 10.
  EXPECT_EQ(Places(), "- 10 130 ");
  // Hiding a single tab leaves the selection alone, even when it is the hidden one.
  EXPECT_EQ(bar->GetSelectTab(), 0);
  // The third tab has no entry here and is hidden as well. The selection goes to the one that is
  // left.
  bar->SetAllTabVisible(base::ParseJson("[false, true]"));
  EXPECT_EQ(Places(), "- 10 - ");
  EXPECT_EQ(bar->GetSelectTab(), 1);
  bar->ResetAllTabVisible();
  EXPECT_EQ(Places(), "0 120 240 ");

  Open(3, R"({"tabSpace": 10, "resetPos": false})");
  // With resetPos off the space counts once, which makes steps of 110.
  EXPECT_EQ(Places(), "0 110 220 ");
}

TEST_F(Tabs, AreSelectedByATap) {
  Open(3);
  Tap(150, 160);
  EXPECT_EQ(bar->GetSelectTab(), 1);
  EXPECT_EQ(told, std::vector<std::string>{"bar/1"});
  Tap(150, 150);         // the selected one
  Tap(50, 250);          // ends on another one
  Tap(250, 250, false);  // ends elsewhere, or the module is hidden
  EXPECT_EQ(told.size(), 1u);

  // An index out of range falls back to 0, and a selection by call is not told to the callback.
  bar->SetSelectTab(99);
  EXPECT_EQ(bar->GetSelectTab(), 0);
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(Tabs, LieOnEachOtherTowardsTheSelectedOne) {
  Open(4, R"({"defaultSelect": 1})");
  std::string order;
  // Later children are drawn over earlier ones, so the selected tab 1 comes last and tab 3, the
  // farthest from it, first.
  for (const auto& tab : bar->at(0).as<Container>()->children()) order += tab->name;
  EXPECT_EQ(order, "3201");
}

TEST_F(Tabs, MoreThanMayShowAreScrolled) {
  Open(5, R"({"maxShowTabs": 2})");
  EXPECT_EQ(bar->width(), 200);
  bar->SetSelectTab(3);
  driver.Step();
  // Tab 3 begins at 300. Scrolled by 200, it is the second of the two on show.
  EXPECT_EQ(bar->GetSelectItem(3)->Bounds(bar.get()).x, 100);
  Tap(50, 65);  // dragged
  EXPECT_EQ(bar->GetSelectTab(), 3);
  // A way of 5 is still a tap, one of 15 was a drag. With 200 scrolled away, 55 lies at 255, on
  // tab 2.
  Tap(50, 55);
  EXPECT_EQ(bar->GetSelectTab(), 2);
  for (const int count : {0, 3}) {
    Open(count, R"({"maxShowTabs": -1})");
    EXPECT_EQ(bar->width(), 100 * count) << "without a limit";
  }
}

TEST_F(Tabs, StayWhereTheyAreBelowADialog) {
  maker.MakeSLUIByConfig("screen", base::ParseJson(R"([{"type": "selectTab", "key": "tabs",
      "maxShowTabs": 2, "tabConfig": [{"normalState": "tab"}, {"normalState": "tab"},
                                      {"normalState": "tab"}, {"normalState": "tab"}]}])"));
  const auto tab = maker.GetItemByKey<SLSelectTab>("screen", "tabs")->GetSelectItem(0);
  const auto drag = [&] {
    driver.Press({150, 20});
    driver.Move({100, 20});
    driver.Step(2);
    driver.Release({100, 20});
    driver.Advance(1000);
    return tab->Bounds().x;
  };
  maker.MakeSLUIByConfig("dialog", Value::List(), {},
                         Value::Record({{"pow", 5}, {"stopEvent", true}}));
  // The dialog stops the events, so the same drag moves the tabs only once it has been released.
  EXPECT_EQ(drag(), 0);
  maker.ReleaseSLModuleUI("dialog");
  EXPECT_LT(drag(), 0);
}

TEST_F(Tabs, MayCloseTheirScreen) {
  Open(2);
  // Runs inside the release sent by Tap: the bar is disposed and pooled while its own handler is
  // still under way, and that handler must get to its end.
  bar->clickCallback = Value::FunctionOf([this](std::span<const Value>) {
    bar->Dispose();
    maker.fun.BackItemToPool(bar);
    return Value();
  });
  Tap(150, 150);
  EXPECT_EQ(bar->GetSelectTab(), -1);
  // A call that comes after Dispose has to be harmless.
  bar->SetSelectTab(1);
  Open(0);
  Tap(150, 150);
  EXPECT_EQ(bar->GetSelectTab(), -1);
}

TEST_F(Tabs, HaveTwoLooks) {
  // Lists the sizes of the visible backs in child order and leaves out labels and other parts.
  const auto backs = [](const SLSelectTabItemNew& tab) {
    std::string sizes;
    for (const auto& part : tab.children()) {
      const bool isBack = part->visible() && part.as<SLScrollGridItem>();
      if (isBack) sizes += fmt::format("{}x{} ", part->width(), part->height());
    }
    return sizes;
  };
  const Value selected = base::ParseJson(R"({"className": "tab_on"})");
  const auto tab = Show<SLSelectTabItemNew>(
      {base::ParseJson(R"({"className": "tab", "width": 120, "unWidth": 80})"), selected});
  tab->SetTabSelectState(true);
  // The width is the configured one, 120 when selected and 80 when not; the height is that of the
  // picture.
  EXPECT_EQ(backs(*tab), "120x50 ");
  tab->SetTabSelectState(false);
  EXPECT_EQ(backs(*tab), "80x40 ");

  const Value normal = base::ParseJson(R"({"className": "tab", "label": "很长的名字"})");
  const auto covered = Show<SLSelectTabItemNew>({normal, selected, 1});
  covered->SetTabSelectState(true);
  // With 1 as the third argument the normal back stays visible beside the selected one.
  EXPECT_EQ(backs(*covered), "100x40 100x50 ");

  const auto wide = Show<SLSelectTabItemNew>({normal, {}, 0, true, 15});
  // A margin of 15 on each side makes 30 in all.
  EXPECT_EQ(wide->at(0)->width(), wide->at(1)->width() + 30);
  EXPECT_EQ(wide->at(1)->x(), 15);
}

}  // namespace
}  // namespace ui
