// Pointers, keys, text entry, game pads and the life of the application, as others hear them.
#include <gtest/gtest.h>

#include "platform/app/driver.h"

namespace platform::app {
namespace {

using Log = std::vector<std::string>;

struct InputTest : testing::Test {
  Driver driver;
  Application& app = driver.app;
  Log log;

  // What was heard since the last call.
  Log Heard() { return std::exchange(log, {}); }
};

// Listed in another order than the one in which the steps run, so what is heard follows the step
// and not the order of listening.
const std::pair<PointerStep, const char*> kSteps[] = {
    {PointerStep::HouseStage, "house"}, {PointerStep::MainStage, "main"},
    {PointerStep::Classic, "classic"},  {PointerStep::BaseStage, "base"},
    {PointerStep::First, "first"},      {PointerStep::ClassicNodes, "node"},
};

TEST_F(InputTest, AnEventPassesItsStepsAndCanBeStoppedAtEach) {
  std::string stopAt;
  for (const auto& [step, name] : kSteps) {
    // The name is copied into the listener, while stopAt is shared by reference, so the loop below
    // can choose the stopping step without listening anew.
    app.pointers.Listen(step, [&, name = std::string(name)](PointerEvent& event) {
      log.push_back(name);
      if (name == stopAt) event.Stop();
    });
  }
  // With priority 10 it runs before the listener that was added earlier to the same step, so
  // "filter" comes ahead of "classic".
  app.pointers.Listen(
      PointerStep::Classic, [&](PointerEvent&) { log.push_back("filter"); }, 10);
  const Log all{"first", "node", "filter", "classic", "main", "base", "house"};
  driver.Tap({10, 10});
  // A tap is a press and a release, and each passes all seven listeners.
  EXPECT_EQ(log.size(), 2 * all.size());
  for (std::size_t i = 0; i < all.size(); ++i) {
    // The filter does not compare its name with stopAt, so there is no stop to test.
    if (all[i] == "filter") continue;
    stopAt = all[i];
    Heard();
    driver.Press({10, 10});
    // The step that stops the event still hears it, hence i + 1 entries: for "classic" at index 3
    // these are first, node, filter and classic.
    EXPECT_EQ(Heard(), Log(all.begin(), all.begin() + i + 1)) << stopAt;
    driver.Release({10, 10});
    EXPECT_EQ(Heard(), all) << stopAt << " cannot keep the end from those who know the finger";
  }
}

TEST_F(InputTest, AFingerRestsThoughItTrembles) {
  driver.Press({10, 10});
  driver.Press({500, 10}, 1);
  driver.Advance(300);
  driver.Move({15, 12});
  driver.Move({600, 10}, 1);
  // 300 + 199 = 499 ms is just too short; one more millisecond makes the 500 after which a finger
  // rests. The move by 5 and 2 does not start the count again, but the second finger went 100
  // aside and does not rest.
  driver.Advance(199);
  EXPECT_FALSE(app.pointers.rests(0));
  driver.Advance(1);
  EXPECT_TRUE(app.pointers.rests(0));
  EXPECT_FALSE(app.pointers.rests(1));
  driver.Release({15, 12});
  EXPECT_FALSE(app.pointers.rests(0));
}

TEST_F(InputTest, AClaimedFingerStaysOutOfTheStages) {
  // Only a press left of 100 is claimed. Finger 0 starts at 50, so its move and release are kept
  // from the main stage too, while finger 1 is heard as usual. The claim ends with the release:
  // the tap at 700 has number 0 again and is heard twice.
  app.pointers.Listen(PointerStep::Classic, [](PointerEvent& event) {
    if (event.phase == PointerPhase::Began && event.surface.x < 100) event.Claim();
  });
  app.pointers.Listen(PointerStep::MainStage, [&](PointerEvent& event) {
    log.push_back(std::to_string(event.id) + "@" + std::to_string(int(event.surface.x)));
  });
  driver.Press({50, 0}, 0);
  driver.Press({500, 0}, 1);
  driver.Move({60, 0}, 0);
  driver.Move({501, 0}, 1);
  driver.Release({60, 0}, 0);
  driver.Tap({700, 0});
  EXPECT_EQ(Heard(), (Log{"1@500", "1@501", "0@700", "0@700"}));
}

TEST_F(InputTest, PositionsAreWholeAndInBothSpaces) {
  app.surface.SetGameScale(2, 2);
  PointerEvent last(PointerPhase::Hover, -1);
  app.pointers.Listen(PointerStep::First, [&](PointerEvent& event) { last = event; });
  driver.Move({101.9, 40.5});
  EXPECT_EQ(last.phase, PointerPhase::Hover);
  EXPECT_EQ(last.surface, (SurfacePoint{101, 40}));
  // Fractions are dropped in each space: 101.9 becomes 101, and half of that, 50.5, becomes 50.
  EXPECT_EQ(last.game, (GamePoint{50, 20}));
  EXPECT_EQ(app.pointers.gamePosition(), last.game);
}

TEST_F(InputTest, AFixedSurfaceKeepsItsSizeInAnyWindow) {
  int resizes = 0;
  app.surface.Listen("resize", [&](base::Event&) { ++resizes; });
  driver.Resize({1000, 500});
  EXPECT_EQ(app.surface.size(), (Size{1000, 500}));
  app.surface.Fix();
  driver.Resize({2000, 1200});
  EXPECT_EQ(app.surface.size(), (Size{1000, 500}));
  EXPECT_EQ(resizes, 1);
  // 1000 by 500 fits twice into 2000 by 1200 and takes 2000 by 1000. The 200 left over are shared
  // above and below, so the top is at 100.
  EXPECT_EQ(app.surface.inWindow(), (SurfaceRect{0, 100, 2000, 1000}));
  // The border comes off before the scale: (1000 - 0) / 2 = 500 and (600 - 100) / 2 = 250.
  EXPECT_EQ(app.surface.FromWindow(1000, 600), (SurfacePoint{500, 250}));
  EXPECT_EQ(app.surface.pixelsPerUnit(), 2);
  // An empty window leaves the last scale in force, so it does not drop to 0.
  driver.Resize({0, 0});  // some systems say so of a minimised window
  EXPECT_EQ(app.surface.pixelsPerUnit(), 2);
}

TEST_F(InputTest, KeysGoToTheFocusedFieldAlone) {
  app.keys.Listen([&](KeyEvent& event) {
    if (event.down) log.push_back("key " + std::to_string(event.character));
  });
  const auto back =
      app.lifecycle.Listen("Keyboard_Back", [&](base::Event&) { log.push_back("back"); });
  driver.Key('D');
  driver.Key(key::kEscape);
  // Without a focused field Escape becomes "back" and is not passed on as a key. With one, as
  // below, the field gets it as key 27 and nobody hears "back".
  EXPECT_EQ(Heard(), (Log{"key 100", "back"}));

  const auto listener = [&](std::string name) {
    return TextListener{
        .key =
            [this, name](KeyEvent& event) {
              if (event.down) log.push_back(name + " key " + std::to_string(event.code));
            },
        .commit = [this, name](const std::string& text) { log.push_back(name + " += " + text); },
        .compose = [this, name](const Composition& c) { log.push_back(name + " ~ " + c.text); },
        .blur = [this, name] { log.push_back(name + " blurred"); }};
  };
  base::Handle<> one = app.textEntry.Focus(listener("one"));
  driver.Key(key::kEscape);
  driver.Compose("ni");
  driver.Key(key::kEnter);  // belongs to the composition
  driver.Type("你");
  driver.Key(key::kEnter);
  // A commit first empties the composition, hence "one ~ " before the text. The Enter pressed
  // meanwhile is missing, and only the later one arrives as 13.
  EXPECT_EQ(Heard(), (Log{"one key 27", "one ~ ni", "one ~ ", "one += 你", "one key 13"}));

  // Focusing a second field blurs the first, so its handle no longer stands for the focus.
  base::Handle<> two = app.textEntry.Focus(listener("two"));
  one.Cancel();  // lost already: nothing happens to the other
  driver.Type("a");
  two.Cancel();
  driver.Key('A');
  EXPECT_EQ(Heard(), (Log{"one blurred", "two += a", "two blurred", "key 97"}));
}

TEST_F(InputTest, AReleaseGoesWhereItsPressWent) {
  const auto write = [&](std::string name) {
    return [this, name](KeyEvent& event) {
      log.push_back(name + (event.down ? " down " : " up ") + std::to_string(event.code));
    };
  };
  // Sends a press or a release alone, so that the focus can change between the two.
  const auto send = [&](int code, bool down) {
    KeyEvent event(code, down);
    app.keys.Send(event);
  };
  app.keys.Listen(write("game"));
  send('D', true);  // the hero runs
  base::Handle<> field =
      app.textEntry.Focus({.key = write("field"), .commit = {}, .compose = {}, .blur = {}});
  send('E', true);
  send('D', false);
  // The field has the focus when D is released, but the game saw the press and so gets the
  // release.
  EXPECT_EQ(Heard(), (Log{"game down 68", "field down 69", "game up 68"}));

  driver.Compose("ni");
  send(key::kEnter, true);  // ends the composition
  driver.Type("你");
  // The composition is over by now, yet its release is swallowed as the press was.
  send(key::kEnter, false);
  EXPECT_EQ(Heard(), Log{});

  field.Cancel();
  // E was pressed in the field. The field is gone, and the game is not given a release without its
  // press.
  send('E', false);
  EXPECT_EQ(Heard(), Log{});
}

TEST_F(InputTest, AFieldThatIsGoneHasNoFocus) {
  struct Field : base::Counted {
    void OnKey(KeyEvent&) {}
  };
  bool entering = false;
  app.textEntry.onFocus = [&](bool on) { entering = on; };
  auto field = base::MakeRef<Field>();
  app.textEntry.Focus(
      {.key = {field.get(), &Field::OnKey}, .commit = {}, .compose = {}, .blur = {}});
  EXPECT_TRUE(entering);
  field.reset();
  EXPECT_FALSE(app.textEntry.focused());
  // The next key meets the dead field, and by the time it has been handled onFocus has been told
  // false.
  driver.Key('A');
  EXPECT_FALSE(entering);
}

TEST_F(InputTest, LifeIsToldOnceForEachChange) {
  for (const char* type : {"activate", "deactivate", "exiting"}) {
    app.lifecycle.Listen(type, [&](base::Event& event) { log.push_back(event.type.text()); });
  }
  // Asking to exit from inside the event must not send the event again.
  app.lifecycle.Listen("exiting", [&](base::Event&) { app.lifecycle.Exit(); });

  app.lifecycle.SetFocus(false);  // an input method's window
  // A loss of 150 ms goes untold in both directions, while the 250 ms below are enough for
  // "deactivate".
  driver.Advance(150);
  app.lifecycle.SetFocus(true);
  driver.Advance(1000);
  EXPECT_EQ(Heard(), Log{});

  app.lifecycle.SetFocus(false);
  driver.Advance(250);
  app.lifecycle.SetMinimised(true);
  EXPECT_EQ(Heard(), Log{"deactivate"});
  // The window is back but still lacks the focus, so "activate" has to wait.
  app.lifecycle.SetMinimised(false);
  EXPECT_EQ(Heard(), Log{});
  app.lifecycle.SetFocus(true);
  EXPECT_EQ(Heard(), Log{"activate"});

  app.lifecycle.Exit();
  app.lifecycle.Exit();
  EXPECT_EQ(Heard(), Log{"exiting"});
}

TEST_F(InputTest, TheStickActsAsTheCross) {
  app.pads.Listen("change", [&](base::Event& event) {
    // The cast relies on the pads sending their "change" events as PadEvent.
    const auto& pad = static_cast<PadEvent&>(event);
    log.push_back(pad.control + " " + base::NumberToText(pad.value));
  });
  app.pads.SetButton(10, 0.25);
  // Up by 0.9 counts as button 16 pressed, but 0.4 sideways is too little for a press.
  app.pads.SetStick(0.4, -0.9);
  app.pads.SetButton(16, 1);
  // Stick and button share one control. It is held until both have let go, so the release is told
  // only by the next line.
  app.pads.SetStick(0, 0);
  app.pads.SetButton(16, 0);
  EXPECT_EQ(Heard(), (Log{"BUTTON_10 0.25", "BUTTON_16 1", "BUTTON_16 0"}));
  app.pads.SetStick(1, 0);
  // Lets go of all that is still held, including button 10, which has been at 0.25 since the
  // start.
  app.pads.Clear();
  EXPECT_EQ(Heard(), (Log{"BUTTON_19 1", "BUTTON_10 0", "BUTTON_19 0"}));
}

}  // namespace
}  // namespace platform::app
