/*
 * Checks a scroll bar by the text its callback last told and by the place of its block. Open
 * builds a bar from a base configuration with overrides, the driver sends it pointer input, and
 * the results are compared. Within one test the told text outlives the next Open.
 */
#include "ui/widgets/scroll/sl_scroll_bar.h"

#include "base/codec/json.h"
#include "tests/ui/widgets/fixture.h"

namespace ui {
namespace {

// A bar down: a track of 300 units with an arrow of 20 at each end.
struct ScrollBars : WidgetTest {
  Ref<SLScrollBar> bar;
  std::string told;

  void Open(std::string_view more = "{}") {
    Value config = base::ParseJson(R"({
        "scrollBack": {"pureColor": 4278190335, "width": 20, "height": 300},
        "upBlock": {"pureColor": 4278190335, "width": 20, "height": 20},
        "downBlock": {"pureColor": 4278190335, "y": 280, "width": 20, "height": 20},
        "scrollBlock": {"pureColor": 4294967295, "y": 20, "width": 20, "height": 40}})");
    const Value own = base::ParseJson(more);
    // An override replaces the whole entry, so a null takes that part away.
    for (const auto& [key, value] : own.entries()) config.Set(key, value);
    config.Set("scrollCall", Value::FunctionOf([this](std::span<const Value> moved) {
                 told = fmt::format("{:.3f} {:.3f}", moved[0].toNumber(), moved[1].toNumber());
                 return Value();
               }));
    if (bar) bar->Dispose();
    bar = Show<SLScrollBar>({config, 1});
  }
  std::string Block() const {
    const Node& block = *maker.GetItemByKey(bar->moduleName(), SLScrollBar::BLOCK_BLOCK);
    return fmt::format("{:.2f}+{:.2f}", block.y(), block.height());
  }
  void Drag(double from, double to) {
    driver.Press({10, from});
    driver.Move({10, to});
    driver.Release({10, to});
  }
};

TEST_F(ScrollBars, AreMovedInEveryWay) {
  Open();
  // The block is 30 long, not the configured 40, so it can travel from 20 to 280 - 30 = 250.
  EXPECT_EQ(Block(), "20.00+30.00");
  EXPECT_EQ(told, "");
  driver.Tap({10, 290});
  EXPECT_EQ(told, "1.000 1.000");
  EXPECT_EQ(Block(), "250.00+30.00");

  Open(R"({"largeChange": 0.5, "smallChange": 0.25, "max": 2})");
  driver.Tap({10, 200});  // the track beyond the block
  // First the value, then its share of the range: 0.5 of 2 is 0.25.
  EXPECT_EQ(told, "0.500 0.250");
  driver.Tap({10, 10});
  EXPECT_EQ(told, "0.250 0.125");
  driver.app.pointers.Wheel(-1);
  EXPECT_EQ(told, "0.500 0.250");
  bar->SetNowValue(-7);
  EXPECT_EQ(told, "0.000 0.000");
}

TEST_F(ScrollBars, FollowAFingerAndLetGo) {
  Open();
  Drag(25, 125);
  EXPECT_EQ(Block(), "120.00+30.00");
  // The finger went 100 of the 230 units that the block can travel.
  EXPECT_EQ(told, fmt::format("{0:.3f} {0:.3f}", 100.0 / 230));
  Drag(125, 900);
  EXPECT_EQ(told, "1.000 1.000");

  driver.Press({10, 255});
  // Disabling drops the drag, and enabling does not take it up again although the finger is still
  // down.
  bar->SetEnabled(false);
  bar->SetEnabled(true);
  driver.Move({10, 100});
  EXPECT_EQ(Block(), "250.00+30.00");
  driver.Release({10, 100});
  bar->SetEnabled(false);
  Drag(255, 100);
  driver.app.pointers.Wheel(1);
  EXPECT_EQ(Block(), "250.00+30.00");
}

TEST_F(ScrollBars, HaveABlockAsLongAsTheirPage) {
  Open(R"({"pageSize": 100})");
  // Between the arrows lie 260 units, and 260 * 100 / (260 + 100) is 72.22.
  EXPECT_EQ(Block(), "20.00+72.22");
  Open(R"({"noAutoSize": true, "value": 1})");
  EXPECT_EQ(Block(), "240.00+40.00");
  Open(R"({"min": 3, "max": 3})");
  bar->SetNowValue(5);
  // In an empty range 5 is held at 3, and the share is 0 instead of a division by zero.
  EXPECT_EQ(told, "3.000 0.000");
  EXPECT_THROW(Open(R"({"scrollBlock": null})"), base::DataError);
  EXPECT_THROW(Open(R"({"scrollBack": null, "upBlock": null})"), base::DataError);
}

}  // namespace
}  // namespace ui
