#include <gtest/gtest.h>

#include <cmath>

#include "ui/widgets/scroll/scroll_axis.h"

namespace ui {
namespace {

// A list of 1000 units in a window of 200, let go at a position with a speed.
ScrollAxis Flicked(double position, double speed) {
  ScrollAxis axis;
  axis.SetContent(1000);
  axis.SetWindow(200);
  axis.SetPosition(position);
  if (speed == 0) {
    axis.Release();
    return axis;
  }
  // Pressed two frames earlier. A pull beyond an end is held back, so the ways make up for it.
  axis.SetPosition(position - 2 * speed);
  axis.Press();
  const double pressed = axis.position();
  for (int frame = 1; frame <= 2; ++frame) {
    const double to = position - (2 - frame) * speed;
    axis.Drag(to - pressed + axis.overshoot() / 2);
  }
  axis.Release();
  return axis;
}

int Coast(ScrollAxis& axis) {
  int steps = 1;
  while (axis.Coast() && steps < 1000) ++steps;
  return steps;
}

TEST(ScrollAxis, CoastsAndSpringsBack) {
  struct Case {
    const char* what;
    double position, speed;
    int steps;
    double rest;
  };
  const Case cases[] = {
      {"a tap", -300, 0, 1, -300},
      {"slower than a flick", -300, 2.9, 1, -300},
      {"the slowest flick", -300, 3, 2, -300 + 0.792 - 1.416},
      {"towards the start", -300, 30, 14, -111.84},
      {"towards the end", -300, -20, 10, -378.56},
      {"beyond the start without speed", 40, 0, 2, 0},
      {"far beyond the start without speed", 100, 0, 3, 0},
      {"beyond the end without speed", -810, 0, 1, -800},
      {"much too fast beyond the start", 10, 200, 1, 0},
      {"flicked past the start", -20, 90, 4, 0},
      {"flicked past the end", -780, -90, 4, -800},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    ScrollAxis axis = Flicked(c.position, c.speed);
    EXPECT_EQ(Coast(axis), c.steps);
    EXPECT_NEAR(axis.position(), c.rest, 1e-9);
  }
}

TEST(ScrollAxis, FollowsAFingerByHalfBeyondAnEnd) {
  for (const bool atEnd : {false, true}) {
    ScrollAxis axis;
    axis.SetContent(1000);
    axis.SetWindow(200);
    axis.SetPosition(atEnd ? -800 : 0);
    axis.Press();
    for (int frame = 0; frame < 40; ++frame) axis.Drag(atEnd ? -30 : 30);
    EXPECT_NEAR(axis.overshoot(), atEnd ? -20 : 20, 1e-6);
    // Caught again: only the start holds it at once.
    axis.Press();
    EXPECT_NEAR(axis.overshoot(), atEnd ? -20 : 0, 1e-6);
  }
}

TEST(ScrollAxis, WithoutRangeOrWithSizesThatAreNoNumbersItRestsAtItsStart) {
  ScrollAxis axis;
  axis.SetContent(200);
  axis.SetWindow(200);
  EXPECT_EQ(axis.fraction(), 0);
  axis.SetContent(NAN);
  axis.SetWindow(INFINITY);
  axis.Press();
  axis.Drag(50);
  axis.Release();
  EXPECT_LT(Coast(axis), 100);
  EXPECT_EQ(axis.position(), 0);
  EXPECT_EQ(axis.fraction(), 0);
}

}  // namespace
}  // namespace ui
