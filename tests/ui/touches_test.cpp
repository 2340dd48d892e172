// From a finger to the callbacks of modules.
#include "base/text/text.h"
#include "tests/ui/fixture.h"

namespace {

using ui::SLMouseEvent;

// With yes at x 100 and no at x 300 there is a gap between them, so a finger can leave one button
// without reaching the other.
constexpr const char* kYesAndNo = R"([{"type": "button", "key": "yes", "x": 100, "y": 100},
                                      {"type": "button", "key": "no", "x": 300, "y": 100}])";

// Heard() hands over what was noted since it was last asked and empties the record. A test
// therefore calls it bare to drop what does not matter, and each expected string holds just the
// touches after the previous call.
struct Touches : MakerTest {
  void Drag(platform::app::SurfacePoint from, platform::app::SurfacePoint to) {
    driver.Press(from);
    driver.Move(to);
    driver.Release(to);
  }
  // On items called `item`, by the names of their modules.
  struct Module {
    const char* name;
    // Modules with a higher value are asked first.
    int pow;
    bool stops;
    // At 100 the button lies under the tap of Tapped(); at 700 the tap misses it.
    double x;
  };
  // Each module gets one button whose key is the module's own name, and all share one callback, so
  // the record tells which module answered and in what order. Modules of an earlier call stay, so
  // a second call in the same test adds to them.
  void Open(std::initializer_list<Module> modules) {
    for (const auto& [name, pow, stops, x] : modules) {
      maker.MakeSLUIByConfig(
          name,
          Value::List({Value::Record({{"type", "button"}, {"key", name}, {"x", x}, {"y", 100}})}),
          {}, Value::Record({{"pow", pow}, {"stopEvent", stops}}), screen->touchFun, screen);
    }
  }
  // The modules that heard of a tap at (110, 110).
  std::string Tapped() {
    driver.Tap({110, 110});
    const std::string all = Heard();
    std::string heard;
    for (const std::string_view word : base::Split(all, " ")) {
      // A word such as "high:slMouseEventType_click" is cut at the colon and leaves "high ".
      // Began, ended and mouseUP_out are dropped, so a module that was touched but not clicked
      // does not count as an answer.
      if (word.ends_with("_click")) heard += std::string(word.substr(0, word.find(':'))) + " ";
    }
    return heard;
  }
};

TEST_F(Touches, AClickHardlyMoves) {
  Build("shop", kYesAndNo);
  // The two sides of the limit: one less than the tolerance is still a click, the tolerance itself
  // is already too far.
  const double still = maker.toleranceValue() - 1, far = maker.toleranceValue();
  // Ends beside the button, but so near that it counts where it began.
  Drag({199, 120}, {199 + still, 120});
  EXPECT_EQ(Heard(), "yes:began yes:ended yes:slMouseEventType_click ");
  // Further, on the button and away from it.
  Drag({110, 120}, {110 + far, 120});
  // The finger was lifted on the button, so it hears the end, but the distance alone costs it the
  // click.
  EXPECT_EQ(Heard(), "yes:began yes:ended ");
  Drag({199, 120}, {199 + far, 120});
  EXPECT_EQ(Heard(), "yes:began yes:slMouseEventType_mouseUP_out ");
  // From one button to another.
  Drag({110, 120}, {310, 120});
  // The end goes to the button under the finger and mouseUP_out to the one where it began. Neither
  // of them is clicked.
  EXPECT_EQ(Heard(), "yes:began no:ended yes:slMouseEventType_mouseUP_out ");
}

TEST_F(Touches, GoToTheHighestModuleFirst) {
  Open({{"low", 1, false, 100}, {"high", 5, false, 100}});
  EXPECT_EQ(Tapped(), "high low ");
  maker.ResetModuleEvtPow("low", 9);
  // The new rank also makes the module stop touches, although it was opened with stops set to
  // false.
  EXPECT_EQ(Tapped(), "low ") << "it stops the others now";
  // The key "#stopEvent" addresses a setting of the module itself and not one of its items. Once
  // it is false, touches pass on to high again, with low still in front.
  maker.RefreshSLUI("low", base::ParseJson(R"([{"key": "#stopEvent", "val": false}])"));
  EXPECT_EQ(Tapped(), "low high ");
}

TEST_F(Touches, AmongEqualsGoToTheOneThatCameLast) {
  // Both stop touches, so exactly one name can come back, and it shows which of the two was asked
  // first.
  Open({{"page", 5, true, 100}, {"help", 5, true, 100}});
  EXPECT_EQ(Tapped(), "help ");
  // Hiding and showing again makes page the latest arrival among its equals, without a change of
  // its rank.
  maker.HideSLModuleUI("page");
  maker.ShowSLModuleUI("page");
  EXPECT_EQ(Tapped(), "page ");
}

TEST_F(Touches, StopAtAModuleThatSaysSo) {
  // Even where it has no area, the highest one keeps touches from those below.
  Open({{"low", 1, false, 100}, {"veil", 5, true, 700}});
  EXPECT_EQ(Tapped(), "");
  maker.HideSLModuleUI("veil");
  EXPECT_EQ(Tapped(), "low ");
  // A lower one does it only when it is hit.
  Open({{"middle", 3, true, 100}, {"top", 8, false, 700}});
  // Of the three visible modules, top is asked first, but it neither stops touches nor is hit.
  // Then middle is hit and stops, so low hears nothing. The veil is still hidden and plays no
  // part.
  EXPECT_EQ(Tapped(), "middle ");
}

// Each step undoes the one before it, so there is one reason at a time why the button is silent.
// The last check shows that nothing of them lingers.
TEST_F(Touches, PassWhatIsHiddenOrSwitchedOff) {
  Build("shop", kYesAndNo);
  const auto change = [&](const char* json) { maker.ResetItemShow("shop", base::ParseJson(json)); };
  const auto answers = [&] { return !Tapped().empty(); };
  EXPECT_TRUE(answers());
  change(R"({"key": "yes", "visible": false})");
  EXPECT_FALSE(answers());
  change(R"({"key": "yes", "visible": true, "event": 0})");
  EXPECT_FALSE(answers());
  change(R"({"key": "yes", "event": 1})");
  maker.SetItemClickState("shop", "yes", false);
  EXPECT_FALSE(answers());
  maker.SetItemClickState("shop", "yes", true);
  maker.SetModuleClick("shop", false);
  EXPECT_FALSE(answers());
  maker.SetModuleClick("shop", true);
  change(R"({"key": "yes", "x": 600})");
  EXPECT_FALSE(answers()) << "it is elsewhere";
  change(R"({"key": "yes", "x": 100})");
  EXPECT_TRUE(answers());
}

TEST_F(Touches, AreOffWhileSomebodyWantsItSo) {
  Build("shop", kYesAndNo);
  // Each caller is remembered by name, and touches come back when the last of them has taken its
  // wish back.
  maker.SetAllClickState(false, "editor");
  maker.SetAllClickState(false, "message");
  EXPECT_NE(Tapped(), "") << "not within the same moment";
  // The switch takes effect with time, so the clock has to run before the next tap can tell. The
  // same holds for switching on again.
  driver.Advance(10);
  EXPECT_EQ(Tapped(), "");
  maker.SetAllClickState(true, "editor");
  driver.Advance(10);
  EXPECT_EQ(Tapped(), "") << "the message is still there";
  maker.SetAllClickState(true, "message");
  driver.Advance(10);
  EXPECT_EQ(Tapped(), "yes ");
}

TEST_F(Touches, ThatAreTakenAwayClickNothing) {
  Build("shop", kYesAndNo);
  driver.Press({110, 110});
  game.ShowLoadTip();
  const auto button = maker.GetItemByKey<Plate>("shop", "yes");
  // Drops the beginning of the touch, so that what follows is the effect of the release under the
  // load tip.
  Heard();
  button->heard.clear();
  driver.Release({110, 110});
  EXPECT_EQ(Heard(), "yes:slMouseEventType_mouseUP_out ");
  // The widget itself is told of an end that is off it and then of mouseUP_out, while the callback
  // of the module hears the latter alone.
  EXPECT_EQ(button->heard, "ended(off) slMouseEventType_mouseUP_out ");
  game.HideLoadTip();
  driver.Press({110, 110});
  // Here no release follows: the cancelling itself must send mouseUP_out. The tap afterwards shows
  // that no finger is still counted as held.
  driver.app.pointers.CancelAll();  // a call
  EXPECT_EQ(Heard(), "yes:began yes:slMouseEventType_mouseUP_out ");
  EXPECT_EQ(Tapped(), "yes ");
}

TEST_F(Touches, FollowOneFinger) {
  Build("shop", kYesAndNo);
  driver.Press({110, 110}, 0);
  driver.Press({310, 110}, 1);
  driver.Release({310, 110}, 1);
  // While finger 0 holds yes, the press and release of finger 1 on no are not passed on at all.
  EXPECT_EQ(Heard(), "yes:began ");
  driver.Release({110, 110}, 0);
  EXPECT_EQ(Heard(), "yes:ended yes:slMouseEventType_click ");
  // One that rests gives way.
  driver.Press({110, 110}, 1);
  // After this rest the held finger no longer blocks others. The next press first sends yes its
  // mouseUP_out and then begins on no, and the late release of finger 1 adds nothing.
  driver.Advance(500);
  Heard();
  driver.Tap({310, 110});
  driver.Release({110, 110}, 1);
  EXPECT_EQ(Heard(),
            "yes:slMouseEventType_mouseUP_out no:began no:ended no:slMouseEventType_click ");
}

TEST_F(Touches, BesideAPopUpCloseIt) {
  Build("shop", kYesAndNo);
  int closed = 0;
  // The 1 at the end is handed to the callback, which adds it, so closed counts the calls.
  maker.SetContainClickCall({300, 100, 100, 50}, {[&](const Value& by) { closed += by.toInt(); }},
                            "list", 1);
  driver.Tap({310, 110});
  EXPECT_EQ(closed, 0) << "inside";
  Heard();
  driver.Tap({110, 110});
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(Heard(), "yes:began yes:slMouseEventType_mouseUP_out ") << "the tap is used up";
  // Only the highest ones are asked.
  maker.SetContainClickCall({0, 0, 1, 1}, {[&](const Value&) { closed += 100; }}, "", {}, true, 7);
  driver.Tap({110, 110});
  // The 1 from before and 100 from the new call. The tap lies outside both areas, and if list had
  // been asked too, the sum would be 102.
  EXPECT_EQ(closed, 101);
  maker.RemoveClickCall("list");
  EXPECT_FALSE(maker.GetClickCallState("list"));
}

TEST_F(Touches, AreHeardByListenersFirst) {
  Build("shop", kYesAndNo, R"({"stopEvent": true})");
  // Listener and module write into the same record, so the expected string also proves their
  // order.
  maker.RegistEvent("list", {[&](const ui::ItemTouch& touch) {
                      screen->heard += "list:" + std::string(TextOf(touch.type)) + " ";
                    }});
  driver.Tap({110, 110});
  // The listener comes first at each stage but is not told of the click. That the module stops
  // touches does not keep them from the listener.
  EXPECT_EQ(Heard(), "list:began yes:began list:ended yes:ended yes:slMouseEventType_click ");
  // This silences the modules and leaves the listeners at work.
  maker.SetEventsState(false);
  driver.Tap({110, 110});
  EXPECT_EQ(Heard(), "list:began list:ended ");
  maker.SetEventsState();
  maker.RemoveRegistEvent("list");
  driver.Tap({110, 110});
  EXPECT_EQ(Heard(), "yes:began yes:ended yes:slMouseEventType_click ");
}

TEST_F(Touches, ReachChildModules) {
  Build("shop", R"([{"type": "child", "key": "list", "x": 50, "y": 50, "childCfgC": [
                      {"type": "child", "key": "row", "x": 25, "y": 25, "childCfgC": [
                        {"type": "button", "key": "buy", "x": 25, "y": 25}]}]}])");
  // The offsets add up: 50 + 25 + 25 puts the button at 100, under the tap.
  driver.Tap({110, 110});
  EXPECT_EQ(Heard(), "buy:began buy:ended buy:slMouseEventType_click ");
  // Its area grows with it.
  maker.ResetItemShow("shop", base::ParseJson(R"({"key": "buy", "x": 500})"));
  // Now 50 + 25 + 500 gives 575, so 580 is on the button. The change was addressed to shop, though
  // the item lies two modules deeper.
  driver.Tap({580, 110});
  EXPECT_EQ(Heard(), "buy:began buy:ended buy:slMouseEventType_click ");
  // By its own name, and then with the module around it.
  maker.HideSLModuleUI("shop_child_list");
  driver.Tap({580, 110});
  EXPECT_EQ(Heard(), "");
  maker.ShowSLModuleUI("shop_child_list");
  maker.HideSLModuleUI("shop");
  maker.ShowSLModuleUI("shop");
  driver.Tap({580, 110});
  EXPECT_EQ(Heard(), "buy:began buy:ended buy:slMouseEventType_click ");
  // Hiding the item that holds the child module silences the button as well as hiding the module
  // by name did.
  maker.ResetItemShow("shop", base::ParseJson(R"({"key": "list", "visible": false})"));
  driver.Tap({580, 110});
  EXPECT_EQ(Heard(), "");
}

TEST_F(Touches, GoOnAfterAnError) {
  Open({{"low", 1, false, 100}});
  // Its rank puts it before low, and its buttons lie under the same tap, so the callback throws
  // before low has its turn.
  maker.MakeSLUIByConfig("broken", base::ParseJson(kYesAndNo), {}, base::ParseJson(R"({"pow": 2})"),
                         {[](const ui::ItemTouch&) { throw std::runtime_error("broken"); }});
  // Has to exist before the tap, as the error is reported while the touch is on its way.
  ReportedErrors errors;
  EXPECT_EQ(Tapped(), "low ");
  EXPECT_FALSE(errors.texts.empty());
}

// A screen may close itself at the first thing that it hears.
TEST_F(Touches, OutliveTheModule) {
  Build("shop", kYesAndNo);
  // A copy, because the callback of the module is replaced next and the record should still be
  // written.
  const ui::TouchFun tell = screen->touchFun;
  maker.ResetClickCallback("shop", {[&](const ui::ItemTouch& touch) {
                             tell(touch);
                             if (touch.type == SLMouseEvent::TYPE_UP) {
                               // The module is released from inside its own callback, between the
                               // end of the touch and its click.
                               maker.ReleaseSLModuleUI("shop");
                               Build("shop", kYesAndNo);  // with the same widgets of the pool
                             }
                           }});
  driver.Tap({110, 110});
  EXPECT_EQ(Heard(), "yes:began yes:ended yes:slMouseEventType_click ");
  // The click belongs to the touch on the former button. The new yes must not be told of it, even
  // when the pool gives out the same object.
  EXPECT_EQ(maker.GetItemByKey<Plate>("shop", "yes")->heard.find("click"), std::string::npos);
}

}  // namespace
