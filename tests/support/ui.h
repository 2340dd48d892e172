// ui.h
// The game with a maker of the user interface that stands on its stages: what tests of screens and
// widgets start from.
//
//   TestUi test;
//   test.maker.MakeSLUIByConfig("shop", items);
//   test.driver.Tap({100, 50});
#pragma once

#include "tests/support/game.h"
#include "ui/sl_ui_maker.h"

struct TestUi : TestGame {
  ui::SLUIMaker maker{game};

  // `connect` off: the layers do not stand yet, and `Start` is still to come.
  explicit TestUi(bool connect = true) {
    if (connect) Start();
  }
  void Start() {
    TestGame::Start();
    maker.InitSlSource();
  }
};
