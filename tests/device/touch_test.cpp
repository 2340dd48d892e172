/*
 * Feeds pointer and key events through a driven app and compares what the listeners are told, in
 * order. ClickManager turns up to two fingers into one point, the middle between them, and a
 * distance. When the fingers that count change but some are left, it begins a new click, and the
 * end comes with the last finger. The last test does the same for the events of the app's life.
 */
#include <gtest/gtest.h>

#include "device/screen/click_manager.h"
#include "device/system/native_application_manager.h"
#include "platform/app/driver.h"

namespace device {
namespace {

using Log = std::vector<std::string>;

struct Listener : base::Counted {
  void OnClick(const Click& click) {
    log.push_back(std::string(click.type) + " " + std::to_string(click.x) + "," +
                  std::to_string(click.y) + " " + base::NumberToText(click.distance));
  }
  void OnLife(base::Event& event) { log.push_back(event.type.text()); }
  Log log;
};

TEST(ClickManager, TellsThePointAndTheDistanceOfTheFirstTwoFingers) {
  platform::app::Driver driver;
  ClickManager clicks(driver.app.pointers);
  Listener listener;
  clicks.Init();
  // A second Init must not make events arrive twice.
  clicks.Init();
  clicks.AddHandler({&listener, &Listener::OnClick});
  clicks.DltHandler({&listener, &Listener::OnClick});
  // The handler is still there after DltHandler, and adding it again doesn't get it called twice.
  EXPECT_TRUE(clicks.HasHandler({&listener, &Listener::OnClick}));
  clicks.AddHandler({&listener, &Listener::OnClick});

  driver.Move({5, 5});  // no button
  driver.Press({10, 10}, 0);
  driver.Press({13, 14}, 1);
  driver.Press({13, 114}, 2);
  driver.Release({10, 10}, 0);
  driver.Release({13, 14}, 1);
  driver.Move({14, 115}, 2);
  driver.Release({15, 116}, 2);
  // Fingers at 10,10 and 13,14 give the middle 11.5,12, logged as 11,12, and the distance 5. A
  // third finger changes nothing until one of the first two is lifted. Then it counts, with the
  // middle 13,64 and the distance 100.
  EXPECT_EQ(listener.log, (Log{"CLICK_BEGIN 10,10 0", "CLICK_BEGIN 11,12 5", "CLICK_BEGIN 11,12 5",
                               "CLICK_BEGIN 13,64 100", "CLICK_BEGIN 13,114 0",
                               "CLICK_MOVE 14,115 0", "CLICK_END 15,116 0"}));
}

TEST(ClickManager, LeavesOutWhoRestsUntilHeMoves) {
  platform::app::Driver driver;
  ClickManager clicks(driver.app.pointers);
  Listener listener;
  clicks.Init();
  clicks.AddHandler({&listener, &Listener::OnClick});
  driver.Press({0, 100}, 0);
  // After this rest the first finger no longer counts. A move by 1 each way doesn't bring it back,
  // but the one to 100,100 does, with the middle (100 + 310) / 2 = 205.
  driver.Advance(500);
  listener.log.clear();
  driver.Press({300, 100}, 1);
  driver.Move({1, 101}, 0);
  driver.Move({310, 100}, 1);
  driver.Move({100, 100}, 0);
  driver.Release({100, 100}, 0);
  driver.Release({310, 100}, 1);
  EXPECT_EQ(listener.log,
            (Log{"CLICK_BEGIN 300,100 0", "CLICK_MOVE 310,100 0", "CLICK_BEGIN 205,100 210",
                 "CLICK_BEGIN 310,100 0", "CLICK_END 310,100 0"}));
}

TEST(ClickManager, TellsHowFarBothFingersHaveComeTogether) {
  platform::app::Driver driver;
  ClickManager clicks(driver.app.pointers);
  double closer = 0;
  clicks.Init();
  clicks.AddHandler({[&](const Click& click) { closer = click.closer; }});
  driver.Press({100, 10}, 0);
  driver.Move({200, 10}, 0);
  driver.Press({700, 10}, 1);
  driver.Move({300, 10}, 1);
  EXPECT_EQ(closer, 0) << "one alone";
  // The second finger has come 400 closer, yet the value is 30, the way of the one that moved
  // less. The 80 downwards don't count. Moving back past the start makes it negative: 150 - 200 =
  // -50.
  driver.Move({230, 90}, 0);
  EXPECT_EQ(closer, 30) << "from where it was when the other came";
  driver.Move({150, 10}, 0);
  EXPECT_EQ(closer, -50);
}

TEST(NativeApplicationManager, CallsEachFunctionOnceForEachEvent) {
  platform::app::Driver driver;
  NativeApplicationManager life(driver.app.lifecycle, driver.app.device);
  Listener listener;
  life.AddFun({&listener, &Listener::OnLife});
  life.AddFun({&listener, &Listener::OnLife});
  driver.Key(platform::app::key::kEscape);
  // The back key is only told to the listeners and doesn't close the app.
  EXPECT_FALSE(driver.app.lifecycle.exiting());
  driver.app.lifecycle.SetMinimised(true);
  life.Exit();
  EXPECT_EQ(listener.log, (Log{"Keyboard_Back", "deactivate", "exiting"}));
}

}  // namespace
}  // namespace device
