// Touches of the GPU stages, presses and clicks of the classic layer.
#include "platform/draw2d/tree/touch.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "platform/app/driver.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

// Two stages share one driver and differ in their pointer step. The classic stage gets each press
// first and can keep it from the main one.
struct TouchTest : testing::Test {
  app::Driver driver{{400, 300}};
  const Ref<Stage2D> main = MakeRef<Stage2D>("main", driver.app, app::PointerStep::MainStage);
  const Ref<Stage2D> classic =
      MakeRef<Stage2D>("classic", driver.app, app::PointerStep::ClassicNodes);
  std::string log;

  Ref<Node> Put(const Ref<Container>& parent, const char* name, Rect place) {
    auto quad = MakeRef<Quad>(place.width, place.height);
    quad->name = name;
    quad->SetPosition(place.x, place.y);
    parent->Add(quad);
    return quad;
  }
  // Writes the name of the listening node, then the id and the first letter of the phase of each
  // touch in the event: "top:0b " means that top heard touch 0 begin. A node without a name leaves
  // just the colon.
  void Note(const Ref<Node>& node) {
    node->Listen(event::kTouch, [this](base::Event& event) {
      log += static_cast<Node*>(event.target)->name + ":";
      for (const Touch& touch : TouchEvent::Of(event).touches) {
        log += fmt::format("{}{} ", touch.id, TextOf(touch.phase)[0]);
      }
    });
  }
  // Returns the log and empties it, so each check sees what came since the last one.
  std::string Take() { return std::exchange(log, ""); }
};

TEST_F(TouchTest, ClimbsFromTheTopmostNodeAndKeepsItsTarget) {
  Put(main->root, "below", {0, 0, 100, 100});
  const auto top = Put(main->root, "top", {0, 0, 50, 50});
  top->SetAlpha(0);  // plays no part
  main->root->name = "root";
  Note(top);
  Note(main->root);
  driver.Press({10, 10});
  EXPECT_EQ(Take(), "top:0b root:0b ");
  // The root hears of both fingers, the resting one as "0s". Nothing of top's has changed, so top
  // gets no event.
  driver.Press({200, 200}, 1);  // nothing there: the root
  EXPECT_EQ(Take(), "root:0s 1b ");
  driver.Move({300, 10});
  EXPECT_EQ(Take(), "top:0m 1s root:0m 1s ");
  // The way up was fixed when the touch began. Though top has left the tree, it and the root still
  // hear the end; a button removed while pressed would otherwise wait for it forever.
  top->RemoveFromParent();
  driver.Release({300, 10});
  EXPECT_EQ(Take(), "top:0e 1s root:0e 1s ");
  driver.Release({200, 200}, 1);
  Take();
  // With no finger down a move is a hover. It reaches the root but is not kept among the touches.
  driver.Move({5, 5});
  EXPECT_EQ(Take(), "root:0h ");
  EXPECT_TRUE(main->touches().empty());
}

TEST_F(TouchTest, SwitchesDecideWhatIsHit) {
  const auto box = MakeRef<Container>();
  main->root->Add(box);
  const auto part = Put(box, "part", {0, 0, 50, 50});
  const auto at = [&] { return main->NodeAt({10, 10}); };
  EXPECT_EQ(at(), part);
  // With its children switched off the box answers for their area itself. With selfTouchable off
  // as well, nothing in it is hit and the root answers.
  box->childrenTouchable = false;
  EXPECT_EQ(at(), box);
  box->selfTouchable = false;
  EXPECT_EQ(at(), main->root);
  box->childrenTouchable = true;
  EXPECT_EQ(at(), part);
  box->touchable = false;
  EXPECT_EQ(at(), main->root);
  box->touchable = true;
  // A scale of 0 can't be inverted to bring the point into the box's space, so the box must count
  // as missed.
  box->SetScaleX(0);
  EXPECT_EQ(at(), main->root);
  // Mirrored, the part covers x -50 to 0 and misses 10. Moved by 20 it covers -30 to 20 and is hit
  // again.
  box->SetScaleX(-1);
  EXPECT_EQ(at(), main->root);
  box->SetX(20);
  EXPECT_EQ(at(), part);
}

TEST_F(TouchTest, ALockCancelsWhatEndsMeanwhile) {
  Note(main->root);
  driver.Press({10, 10});
  Take();
  auto busy = main->LockTouches("busy"), tutorial = main->LockTouches("tutorial");
  driver.Move({20, 20});
  // The finger is back where it was pressed, so a plain end would look like a tap. The touch known
  // from before the lock ends as cancelled, and the move under the lock is not told.
  driver.Release({10, 10});
  EXPECT_EQ(Take(), ":0c ");
  driver.Press({10, 10}, 1);
  // Locks add up: the stage stays closed until the last one is cancelled.
  busy.Cancel();
  EXPECT_FALSE(main->touchable());
  tutorial.Cancel();
  driver.Move({20, 20}, 1);  // began while it was locked
  EXPECT_EQ(Take(), "");
  EXPECT_TRUE(main->touches().empty());
}

TEST_F(TouchTest, TheNextFingerTakesOverFromOneThatRests) {
  Note(main->root);
  driver.Press({10, 10}, 0);
  driver.Advance(400);
  driver.Press({200, 10}, 1);
  EXPECT_EQ(Take(), ":0b :0s 1b ");
  driver.Advance(100);  // half a second for the first one alone
  // Touch 0 has rested for 500 ms and touch 1 for 100, so 0 is cancelled to make room for 2. It
  // goes to the end of the list and shows there as resting, but its own moves and its release are
  // no longer told.
  driver.Press({100, 10}, 2);
  EXPECT_EQ(Take(), ":0c 1s :1s 2b 0s ");
  driver.Move({30, 30}, 0);
  driver.Release({30, 30}, 0);
  EXPECT_EQ(Take(), "") << "nobody takes it for a tap";
  // Now 1 and 2 have both rested long enough. The kept one is passed over and 2 gives way instead.
  main->KeepTouch(1);
  driver.Advance(1000);
  driver.Press({10, 10}, 0);
  EXPECT_EQ(Take(), ":1s 2c :1s 0b 2s ") << "one that speaks keeps its turn";
  // Touch 2 was cancelled before and must not be cancelled a second time; it just rests in the
  // lists of the other two.
  driver.app.pointers.CancelAll();
  EXPECT_EQ(Take(), ":1s 0c 2s :1c 2s ");
  EXPECT_TRUE(main->touches().empty());
}

TEST_F(TouchTest, StopEndsTheEventForAllStages) {
  Note(main->root);
  const auto button = Put(classic->root, "button", {0, 0, 50, 50});
  // Stopping the press on the classic stage keeps the whole touch from the main one, its release
  // included. The second press misses the button and gets through.
  button->Listen(event::kPress, [](base::Event& event) { event.Stop(); });
  driver.Press({10, 10});
  EXPECT_EQ(Take(), "");
  driver.Release({10, 10});
  driver.Press({100, 10});
  EXPECT_EQ(Take(), ":0b ");
}

TEST_F(TouchTest, ClassicNodesTellOfPressesAndClicks) {
  driver.app.surface.SetGameScale(2, 2);
  const auto button = MakeRef<Container>();
  classic->root->Add(button);
  button->SetPosition(10, 10);
  Put(button, "picture", {0, 0, 50, 50});
  Put(button, "text", {0, 0, 20, 20});
  for (const auto type : {event::kPress, event::kRelease, event::kOut, event::kClick}) {
    button->Listen(type, [this](base::Event& event) {
      const PressEvent& press = PressEvent::Of(event);
      log += fmt::format("{} {} {}; ", event.type.text(), press.local.x, press.hit->name);
    });
  }
  // 30 on the surface is 15 in game units, less the button's 10 is 5. The text covers 0 to 20 and
  // lies on top, so it is the hit.
  driver.Press({30, 30});  // game units are twice as big
  EXPECT_EQ(Take(), "press 5 text; ");
  // 100 / 2 - 10 = 40 lies beyond the text. The hit child differs from that of the press, but both
  // belong to the button, so it is still a click.
  driver.Release({100, 100});
  EXPECT_EQ(Take(), "release 40 picture; click 40 picture; ");
  driver.Press({100, 100});
  // 300 / 2 - 10 = 140 is off the button. Once "out" is told, the release out there brings neither
  // a release nor a click.
  driver.Move({300, 100});
  driver.Release({300, 100});
  EXPECT_EQ(Take(), "press 40 picture; out 140 ; ");
  driver.Press({100, 100});
  driver.app.pointers.CancelAll();
  EXPECT_EQ(Take(), "press 40 picture; release 40 picture; ") << "no click";
}

}  // namespace
}  // namespace platform::draw2d
