#include "ui/widgets/scroll/sl_scroll_area.h"

#include "platform/draw2d/tree/quad.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/scroll/ios_scroll_area.h"

namespace ui {
namespace {

using Place = IOSScrollThumb::Place;

// A window 300 x 200 at (100, 50) onto a list of 1000 units, in a container that is twice as large.
struct Lists : WidgetTest {
  Ref<Container> holder = base::MakeRef<Container>();
  Ref<Container> rows = base::MakeRef<Container>();
  Ref<SLScrollArea> area;
  std::vector<std::string> told;

  Lists() {
    rows->Add(base::MakeRef<platform::draw2d::Quad>(300, 1000, 0x304060));
    holder->SetPosition(100, 50);
    holder->SetScale(2);
    holder->Add(rows);
    ground.device.layers.stelvoContain->Add(holder);
    area = maker.fun.GetItemFromPool<SLScrollArea>(CLASSPATH_SCROLLAREA);
    Open();
  }
  void Open() {
    const auto tell = [this](const char* what) {
      return Value::FunctionOf([this, what](std::span<const Value> arguments) {
        const Value& first = arguments.empty() ? Value::None() : arguments[0];
        told.push_back(what + (first.isRecord() ? first["type"].textOr("")
                                                : base::NumberToText(first.numberOr(0))));
        return Value();
      });
    };
    area->Init({300, 200, tell("end "), tell("touch "), tell("move ")});
    holder->Add(area);
    area->SetItem(rows);
    area->setItemSize(0, 0, 300, 1000);
    driver.Step();
  }
  // A finger on the content; places count in units of the holder.
  void Press(double x, double y) { driver.Press({100 + 2 * x, 50 + 2 * y}); }
  void Move(double x, double y) {
    driver.Move({100 + 2 * x, 50 + 2 * y});
    driver.Step();
  }
  void Release(double x, double y) { driver.Release({100 + 2 * x, 50 + 2 * y}); }
  // Where the content's beginning is drawn, in the holder.
  double Seen() const { return rows->MatrixTo(holder.get()).ty; }
};

TEST_F(Lists, FollowTheFingerAndCoast) {
  Press(50, 150);
  Move(50, 130);
  Move(50, 110);
  EXPECT_EQ(area->itemY(), -40);
  EXPECT_EQ(Seen(), -40);
  EXPECT_TRUE(area->moved());
  Release(50, 110);
  driver.Advance(2000);
  EXPECT_NEAR(area->itemY(), -40 - 78.56, 1e-6);
  EXPECT_EQ(told.front(), "touch began");
  EXPECT_EQ(told.back(), "end 0");

  Press(500, 150);  // beside it
  Move(500, 100);
  EXPECT_TRUE(area->moved());
  EXPECT_NEAR(area->itemY(), -40 - 78.56, 1e-6);
}

TEST_F(Lists, FollowTheWheelWhereThePointerIs) {
  const auto turn = [this](double notches) {
    driver.app.pointers.Wheel(notches);
    driver.Step();
    return Seen();
  };
  driver.Tap({100 + 2 * 50, 50 + 2 * 150});
  EXPECT_EQ(turn(-2), -160);
  EXPECT_EQ(area->itemY(), -160);
  EXPECT_EQ(turn(1), -80);
  EXPECT_EQ(turn(50), 0) << "its ends hold it";
  EXPECT_EQ(turn(-50), -800);
  area->sleep();
  EXPECT_EQ(turn(1), -800);
  area->wakeup();
  driver.Tap({20, 20});  // beside it
  EXPECT_EQ(turn(1), -800);
}

TEST_F(Lists, AnswerATap) {
  Press(50, 150);
  Release(50, 150);
  driver.Advance(100);
  EXPECT_FALSE(area->moved());
  EXPECT_EQ(told, (std::vector<std::string>{"touch began", "touch ended", "move 0", "touch moved",
                                            "end 0"}));
}

TEST_F(Lists, AreCaughtWhereTheyAreSeen) {
  area->SetItemY(-500);
  Press(50, 50);
  Move(50, 90);
  Move(50, 130);
  Release(50, 130);
  driver.Advance(90);  // between two steps
  const double seen = Seen();
  EXPECT_GT(seen, -420);
  told.clear();
  Press(50, 50);
  EXPECT_NEAR(area->itemY(), seen, 1e-9);
  driver.Advance(1000);
  EXPECT_NEAR(Seen(), area->itemY(), 1e-9);
  EXPECT_EQ(std::ranges::count(told, "end 0"), 0);
}

TEST_F(Lists, EndWithAFingerThatNobodyHeard) {
  Press(50, 50);
  driver.Press({1100, 600}, 1);  // and stays
  Move(50, 90);
  holder->RemoveFromParent();
  Release(50, 90);
  ground.device.layers.stelvoContain->Add(holder);
  driver.Advance(2000);
  EXPECT_EQ(area->itemY(), 0);
  EXPECT_EQ(told.back(), "end 0");
}

TEST_F(Lists, SleepAndWakeUp) {
  area->sleep();
  Press(50, 150);
  Move(50, 50);
  EXPECT_EQ(area->itemY(), 0);
  EXPECT_FALSE(area->moved());
  Release(50, 50);
  area->wakeup();
  Press(50, 150);
  Move(50, 50);
  EXPECT_EQ(area->itemY(), -100);
}

TEST_F(Lists, MayCloseFromTheirOwnCall) {
  area->moveCallback = Value::FunctionOf([this](std::span<const Value>) {
    area->Dispose();
    return Value();
  });
  Press(50, 150);
  Move(50, 100);
  EXPECT_FALSE(rows->clip());
  maker.fun.BackItemToPool(area);
  Open();
  EXPECT_EQ(area->itemY(), 0);
  driver.Advance(1000);
}

TEST_F(Lists, KeepToTheirWindowAndAxis) {
  EXPECT_EQ(area->width(), 300);
  EXPECT_EQ(area->itemTrueHeight(), 1000);
  area->SetItemX(-50);
  EXPECT_EQ(area->itemX(), 0);
  area->SetItemY(-300);
  EXPECT_EQ(rows->clip(), (Rect{0, 300, 300, 200}));
  area->SetShowHeight(100);
  EXPECT_EQ(rows->clip(), (Rect{0, 0, 300, 100}));
  EXPECT_THROW(area->SetType(4), std::invalid_argument);
}

TEST(ClassicList, FollowsItsOwnFinger) {
  platform::app::Driver driver;
  using platform::draw2d::Stage2D;
  const auto stage =
      base::MakeRef<Stage2D>("classic", driver.app, platform::app::PointerStep::ClassicNodes);
  driver.app.loop.renderers.Insert(stage);
  const auto panel = base::MakeRef<Container>(), text = base::MakeRef<Container>();
  text->Add(base::MakeRef<platform::draw2d::Quad>(300, 1000));
  const auto area = base::MakeRef<IOSScrollArea>(driver.app);
  panel->Add(text);
  panel->Add(area);
  stage->root->Add(panel);
  area->SetWidth(300);
  area->SetHeight(200);
  area->SetItem(text);
  area->setItemSize(0, 0, 300, 1000);
  int ended = 0;
  area->callBack = [&] { ++ended; };

  driver.Press({50, 150}, 1);
  driver.Press({50, 20}, 0);
  driver.Move({50, 130}, 1);
  driver.Move({50, 190}, 0);
  driver.Step();
  driver.Release({50, 190}, 0);
  driver.Move({50, 110}, 1);
  driver.Step();
  EXPECT_EQ(area->itemScrolY(), -40);
  driver.Release({900, 110}, 1);  // outside
  driver.Advance(2000);
  EXPECT_NEAR(area->itemScrolY(), -40 - 78.56, 1e-6);
  EXPECT_NEAR(text->clip()->y, 40 + 78.56, 1e-6);
  EXPECT_EQ(ended, 1);

  // One that rests gives way, and the next one has it as if it were alone.
  area->SetItemScrolY(0);
  driver.Press({50, 150}, 0);
  driver.Advance(600);
  driver.Press({50, 150}, 1);
  for (const double y : {130, 110}) {
    driver.Move({50, y}, 1);
    driver.Step();
  }
  driver.Release({50, 110}, 1);
  driver.Advance(2000);
  EXPECT_NEAR(area->itemScrolY(), -40 - 78.56, 1e-6);
  driver.Press({900, 600}, 1);
  driver.Release({900, 600}, 1);
  driver.Advance(2000);
  EXPECT_EQ(ended, 2);
  driver.Release({50, 150}, 0);

  // The wheel, in a window that is twice as large; and below something else.
  area->SetItemScrolY(0);
  driver.app.surface.SetGameScale(2, 2);
  driver.app.pointers.Move(0, {500, 300});
  driver.app.pointers.Wheel(-1);
  EXPECT_EQ(area->itemScrolY(), -80);
  const auto cover = base::MakeRef<platform::draw2d::Quad>(300, 200);
  stage->root->Add(cover);
  driver.app.pointers.Wheel(-1);
  EXPECT_EQ(area->itemScrolY(), -80);
  cover->RemoveFromParent();
  driver.app.surface.SetGameScale(1, 1);

  area->Dispose();
  driver.Press({50, 150});
  driver.Step();
  EXPECT_FALSE(text->clip());
}

TEST(ScrollThumb, TellsWhereTheListStands) {
  struct Case {
    const char* what;
    double window, content, position, at, length;
  };
  const Case cases[] = {
      {"start", 200, 1000, 0, 2, 40},
      {"middle", 200, 1000, -400, 80, 40},
      {"beyond the start", 200, 1000, 30, 2, 19},
      {"far beyond the start", 200, 1000, 60, 2, 8},
      {"beyond the end", 200, 1000, -830, 179, 19},
      {"a very long list", 100, 10000, 0, 2, 8},
      {"hardly longer than its window", 200, 201, 0, 2, 196},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    ScrollAxis axis;
    axis.SetWindow(c.window);
    axis.SetContent(c.content);
    axis.SetPosition(c.position);
    const Place place = IOSScrollThumb::PlaceOf(axis, {5, 8});
    EXPECT_NEAR(place.at, c.at, 1e-9);
    EXPECT_NEAR(place.length, c.length, 1e-9);
  }
}

}  // namespace
}  // namespace ui
