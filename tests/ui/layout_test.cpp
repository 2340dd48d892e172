// Where items stand.
#include "ui/place/layout.h"
#include "tests/ui/fixture.h"
#include "ui/modules/modules.h"

namespace {

using ui::Layout;
using Axis = ui::Layout::Axis;

// Builds a module "shop" whose items serve as known numbers, and works out expressions for its
// item `placed`, which is 60 x 10. `At` takes the item from "shop" even when another module is
// named, so only the base and scale change.
struct Layouts : MakerTest {
  Layouts() {
    Build("shop", R"([{"type": "add", "key": "title", "x": 40, "y": 10, "width": 120, "height": 30},
                      {"type": "add", "key": "left", "x": -5},
                      {"type": "add", "key": "placed", "width": 60, "height": 10}])");
  }
  double At(const Value& expression, Axis axis = Axis::X, const char* module = "shop") {
    return maker.layout.GetTruePosition(module, expression,
                                        maker.GetItemByKey("shop", "placed").get(), axis);
  }
};

// The stage is 1136 x 640. A centre allows for the size of `placed`: `stageCenterX` is (1136 - 60)
// / 2 = 538, and `@title.center@` is 40 + (120 - 60) / 2 = 70 across and 10 + (30 - 10) / 2 = 20
// down. An item that is not there counts as 0, so `@later.x@+7` is 7.
TEST_F(Layouts, AreWorkedOut) {
  const struct {
    const char* text;
    double x, y;
  } cases[] = {
      {"%stageW-100", 1036, 1036},
      {"%(stageW-200)/2", 468, 468},
      {"@title.x@ + @title.width@ + 6", 166, 166},
      {"@shop.title.x@", 40, 40},
      {"@title.center@", 70, 20},
      {"stageCenterX", 538, 538},
      {"stageCenterY+1", 316, 316},
      {"3*-2", -2, -2},
      {"3*(-2)", -6, -6},
      {"10 - @left.x@", 5, 5},
      {"2 * @left.x@", -5, -5},
      {"@later.x@+7", 7, 7},
      {"#house.width#-50", 0, 0},
      {"#shop.x#+8", 8, 8},
      {" 25 ", 25, 25},
      {"", 0, 0},
  };
  for (const auto& [text, x, y] : cases) {
    EXPECT_EQ(At(text), x) << text;
    EXPECT_EQ(At(text, Axis::Y), y) << text;
  }
}

TEST_F(Layouts, EndWhenTheyMakeNoSense) {
  for (const auto* text : {"@title.x", "stageCenter", "@title.house@", "wide", "1/0", "#shop"}) {
    // Made anew for each text, so that one error is counted for each.
    const ReportedErrors errors;
    EXPECT_EQ(At(text), 0) << text;
    EXPECT_EQ(errors.texts.size(), 1u) << text;
  }
}

TEST_F(Layouts, HaveABaseAndAScale) {
  Build("base", "[]", R"({"baseX": "%stageW-1036.5", "baseY": 20})");
  // The base is 1136 - 1036.5 = 99.5, and 149.5 loses its fraction. `Axis::None` adds no base.
  EXPECT_EQ(At(50, Axis::X, "base"), 149);
  EXPECT_EQ(At(50, Axis::Y, "base"), 70);
  EXPECT_EQ(At(50, Axis::None, "base"), 50);
  EXPECT_EQ(At("@shop.title.x@", Axis::X, "base"), 40) << "a place is a place";
  EXPECT_EQ(At({}, Axis::X, "base"), 0) << "nothing is asked for";

  ui::ModuleRecord& record = *maker.modules.Find("base");
  record.resetBasePos = true;
  record.resetPosWidth = 1280 / 1136.0;
  record.resetPosHeight = 720 / 640.0;
  record.baseX = 112.5;
  EXPECT_DOUBLE_EQ(At(50, Axis::X, "base"), (50 + 112) * 1280 / 1136.0);
  // This is 100 * 720 / 640, the scale of the height; that `baseX` is 112.5 too plays no part.
  EXPECT_DOUBLE_EQ(At(100, Axis::None, "base"), 112.5);
}

TEST_F(Layouts, FitModulesIntoTheStage) {
  const auto scale = [&](const Value& expression, Axis axis = Axis::X) {
    return maker.layout.GetParentScale(expression, axis, maker.GetModuleParent("shop").get());
  };
  EXPECT_EQ(scale({}), 1);
  EXPECT_EQ(scale(1.5), 1.5);
  EXPECT_EQ(scale("%stageW/1136"), 1);
  const double width = maker.GetModuleParent("shop")->width();
  // A negative number is a margin on both sides: 1136 - 2 * 20 is left for the module's width.
  EXPECT_EQ(scale(-20), (1136 - 40) / width);
}

// They have the size of the item before it was turned.
TEST_F(Layouts, OfClickAreasFollowTheItem) {
  Build("bag", R"([{"type": "button", "key": "turned", "x": 300, "y": 100, "width": 100,
                    "height": 20, "rotation": 90},
                   {"type": "button", "key": "wide", "x": 500, "y": 100,
                    "eventArea": {"x": 450, "w": "@bag.wide.width@+100"}},
                   {"type": "button", "key": "held", "x": 800, "y": 100, "pivotX": 50}])");
  const auto hit = [&](double x, double y) {
    driver.Tap({x, y});
    return !Heard().empty();
  };
  // Turned by 90 degrees about (300, 100), the item covers 280 to 300 across and 100 to 200 down.
  EXPECT_TRUE(hit(290, 190));
  EXPECT_FALSE(hit(390, 110));
  // The area begins at 450 and is 100 + 100 wide, so it reaches 650, beyond the plate on both
  // sides.
  EXPECT_TRUE(hit(455, 110));
  EXPECT_TRUE(hit(640, 110));
  // The pivot moves the plate 50 to the left, to 750 up to 850.
  EXPECT_TRUE(hit(755, 110));
  EXPECT_FALSE(hit(855, 110));
}

}  // namespace
