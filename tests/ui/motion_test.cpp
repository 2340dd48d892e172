// Windows, their shades, and what moves.
#include "device/device.h"
#include "tests/ui/fixture.h"
#include "ui/modules/modules.h"
#include "ui/place/sl_window_manager.h"

namespace {

struct Motion : MakerTest {
  static constexpr const char* kFades =
      R"({"stopEvent": true, "pow": 5, "backColor": 2147483648,
          "tweenCfg": {"time": 0.25, "config": "FADE_IN"}})";
  void Open(const char* module, const char* settings = "{}") {
    Build(module, R"([{"type": "button", "key": "yes", "x": 100, "y": 100}])", settings);
  }
  // Lasts a quarter of a second, so a wait of 400 in the tests is past its end and one of 60 or
  // 100 is in the middle.
  static Value Fade(const char* preset) {
    return Value::Record({{"time", 0.25}, {"config", preset}});
  }
  platform::draw2d::Node& Window(const char* module) { return *maker.GetModuleParent(module); }
  // Where it belongs, as large and as clear as it should be, with its items.
  bool Whole(const char* module, double x = 0) {
    const auto& node = Window(module);
    const auto& items = maker.modules.Find(module)->content();
    return node.visible() && items->visible() && node.parent() && node.x() == x && node.y() == 0 &&
           node.scaleX() == 1 && node.scaleY() == 1 && node.alpha() == 1;
  }
  // Taps inside the button that Open describes. Reading Heard also empties it, so the next check
  // starts from nothing.
  bool Answers() {
    driver.Tap({110, 110});
    return !Heard().empty();
  }
  // From back to front: windows by their names, shades as "-".
  std::string Layer(int index) {
    std::string names;
    const auto layer = maker.windows->at(index).as<ui::Container>();
    for (const auto& node : layer->children()) names += node->name.empty() ? "-" : node->name;
    return names;
  }
};

TEST_F(Motion, WindowsStandOnTheirLayers) {
  // The back colour gives a its shade, drawn as "-" directly before it; b has none. The module
  // with "top" goes to another layer and does not mix with them.
  Open("a", R"({"backColor": 2147483648})");
  Open("t", R"({"top": true})");
  Open("b");
  EXPECT_EQ(Layer(0), "-ab");
  EXPECT_EQ(Layer(2), "t");
  maker.HideSLModuleUI("a");
  EXPECT_EQ(Layer(0), "b");
  maker.ShowSLModuleUI("a");
  // The shade left together with its window and returns with it, and a shown window comes to the
  // front: a now stands after b.
  EXPECT_EQ(Layer(0), "b-a");
  maker.ReleaseSLModuleUI("a");
  EXPECT_EQ(Layer(0), "b");
  // A name stands for one window.
  const auto other = base::MakeRef<ui::SLWindowContain>(maker);
  other->name = "o";
  // The new window takes the place of the one known as "b", which leaves the layer. Otherwise both
  // would be seen while the name reaches just one.
  maker.windows->AddToView("b", other, false);
  EXPECT_EQ(Layer(0), "o");
}

TEST_F(Motion, ADialogFadesInWithItsShade) {
  Open("low");
  Open("dialog", kFades);
  driver.Advance(60);
  EXPECT_EQ(Layer(0), "low-dialog");
  EXPECT_GT(Window("dialog").alpha(), 0);
  EXPECT_LT(Window("dialog").alpha(), 1);
  EXPECT_FALSE(Answers()) << "neither the dialog yet, nor what lies below it";
  driver.Advance(400);
  EXPECT_TRUE(Whole("dialog"));
  EXPECT_TRUE(Answers());
  driver.Tap({600, 600});
  EXPECT_EQ(Heard(), "") << "on the shade";

  maker.HideSLModuleUI("dialog", Fade("FADE_OUT"));
  driver.Advance(400);
  EXPECT_EQ(Layer(0), "low");
  // The fade out ended with a window that could not be seen. Showing it without a tween has to
  // restore its full alpha at once, which Whole checks.
  maker.ShowSLModuleUI("dialog");
  EXPECT_TRUE(Whole("dialog"));
}

// Whatever is said while it moves, a dialog that is open stands there whole, and one that is closed
// is gone.
TEST_F(Motion, MayBeCutShort) {
  const Value in = Fade("FADE_IN"), out = Fade("FADE_OUT"), none;
  // The four orders in three places give 64 sequences. The entries hold references, so the tween
  // values have to outlive the table.
  const struct {
    bool show;
    const Value& tween;
  } orders[] = {{true, in}, {true, none}, {false, out}, {false, none}};
  for (const auto& first : orders) {
    for (const auto& second : orders) {
      for (const auto& third : orders) {
        // The x of 5 is there to catch a motion that is cut short and leaves the window at 0 or
        // somewhere on its way.
        Open("dialog", R"({"fenceng": true, "x": 5})");
        for (const auto& order : {first, second, third}) {
          if (order.show) {
            maker.ShowSLModuleUI("dialog", order.tween);
          } else {
            maker.HideSLModuleUI("dialog", order.tween);
          }
          // Stops within the 0.25 seconds of a fade, so the next order meets a window still in
          // motion. After the third the wait is long enough, and that last order alone decides
          // what is seen.
          driver.Advance(100);
        }
        driver.Advance(500);
        EXPECT_EQ(Answers(), third.show);
        EXPECT_EQ(Layer(0), third.show ? "dialog" : "");
        EXPECT_EQ(Window("dialog").visible() && Whole("dialog", 5), third.show);
        maker.ShowSLModuleUI("dialog", in);
        driver.Advance(500);
        EXPECT_TRUE(Whole("dialog", 5));
        maker.ReleaseSLModuleUI("dialog");
      }
    }
  }
}

// Everything is at its end inside of the call.
TEST_F(Motion, StandsStillOnWeakDevices) {
  // Set before the window opens. The step of 20 is far shorter than the fade, so a whole window
  // proves that no fade was played.
  ground.device.equipment.SetPerformance(device::DEVICE_LOW);
  Open("dialog", kFades);
  driver.Advance(20);
  EXPECT_TRUE(Whole("dialog"));
  EXPECT_TRUE(Answers());
  maker.HideSLModuleUI("dialog", Fade("FADE_OUT"));
  EXPECT_EQ(Layer(0), "");
  maker.ShowSLModuleUI("dialog", Fade("FADE_IN"));
  EXPECT_TRUE(Whole("dialog"));
}

TEST_F(Motion, CallsTheScreenAtItsEnd) {
  Open("shop");
  std::string heard;
  // Notes the name and the number of arguments: "end1" when callbackArgs is given, "still0" when
  // it is not.
  const auto note = [&](const char* name) {
    return Value::FunctionOf([&heard, name](std::span<const Value> arguments) {
      heard += name + std::to_string(arguments.size()) + " ";
      return Value();
    });
  };
  const Value config = base::ParseJson(R"([["x", "now", "centerx"], ["alpha", 0, 1]])");
  maker.ShowItemTween(
      "shop", "yes",
      Value::Record({{"time", 0.1},
                     {"config", config},
                     {"callback", note("end")},
                     {"callbackArgs", 7},
                     {"refresh", base::ParseJson(R"([{"key": "yes", "y": 300}])")}}));
  driver.Advance(200);
  EXPECT_EQ(heard, "end1 ");
  const auto button = maker.GetItemByKey("shop", "yes");
  // The stage is 1136 wide and the button 100, so its centred x is 518. The y of 300 comes from
  // the refresh, which is applied with the end of the motion.
  EXPECT_EQ(button->x(), (1136 - 100) / 2);
  EXPECT_EQ(button->y(), 300);

  maker.HideItemTween("shop", "yes", Fade("FADE_OUT"));
  driver.Advance(400);
  EXPECT_FALSE(button->visible());
  // The alpha is put back once the button is hidden, or showing it later without a tween would
  // bring up something invisible.
  EXPECT_EQ(button->alpha(), 1);
  // Nothing to move: the end comes at once.
  EXPECT_EQ(maker.MoveTargetItemTween(button, Value::Record({{"callback", note("still")}})), "");
  EXPECT_EQ(heard, "end1 still0 ");
  // A slip in a description takes the motion, and not the button.
  const ReportedErrors errors;
  Value slip = Fade("FADE_IN");
  // "apha" names no property. The motion is dropped with one report, but the button, hidden until
  // now, must still appear and answer.
  slip.Set("config", base::ParseJson(R"([["apha", 0, 1]])"));
  maker.ShowItemTween("shop", "yes", slip);
  driver.Tap({button->x() + 10, button->y() + 10});
  EXPECT_NE(Heard(), "");
  EXPECT_EQ(errors.texts.size(), 1u);
}

TEST_F(Motion, MayHappenBehindAWindow) {
  Open("shop");
  const auto button = maker.GetItemByKey("shop", "yes");
  const auto parent = maker.GetModuleParent("shop");
  const Value slide = base::ParseJson(R"({"time": 0.2, "config": [["x", 0, 100]]})");
  maker.MaskMoveItem(button, slide);
  driver.Advance(100);
  // For the length of the motion the button hangs in a container clipped to the place it stood in,
  // so it can be seen only inside that window.
  EXPECT_EQ(button->parent()->clip(), (ui::Rect{100, 100, 100, 50}));
  driver.Advance(200);
  EXPECT_EQ(button->parent(), parent.get());
  // Stopped half way, or gone with its module.
  const std::string key = maker.MaskMoveItem(button, slide);
  // Stopping has to return the button to its own parent at once, without waiting for a step.
  maker.StopTween(key);
  EXPECT_EQ(button->parent(), parent.get());
  maker.MaskMoveItem(button, slide);
  // Here the old parent goes during the motion, and the end of the motion must not put the button
  // back into it.
  maker.ReleaseSLModuleUI("shop");
  driver.Advance(300);
  EXPECT_FALSE(button->parent());
}

}  // namespace
