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

  // Answers what is loaded from this device, as the true net does by itself.
  void ReadFiles() {
    for (std::size_t i = 0; i < http->asked.size(); ++i) {
      const auto asked = http->asked[i];
      if (!asked->active() || asked->request.address.starts_with("http")) continue;
      const auto file = ground.files.Read(asked->request.address);
      file ? asked->Reply(file) : asked->Fail("missing");
    }
    driver.time.workers.Settle();
    driver.Step();
  }
};
