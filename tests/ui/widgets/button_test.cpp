/*
 * Checks a button by what it draws and by the touches that it is told of. Most tests put one on
 * the main stage and compare the boxes of its visible parts, which depend on the label, the set
 * width and the picture. Touches are mostly handed to it directly, without a module around it. The
 * last test sends one button through the pool, where nothing of its first life may show in the
 * second.
 */
#include "ui/widgets/sl_button.h"

#include "platform/draw2d/text/measure.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {
namespace {

struct Buttons : WidgetTest {
  Buttons() {
    Paint({{"CPublic_btn_green", 160, 60},
           {"CPublic_btn_gray", 160, 60},
           {"CPublic_btn_shadow", 108, 108},
           {"CPublic_back_greenPoint", 64, 64},
           {"round", 64, 64}});
    // A known label size, which together with the painted pictures keeps the expected numbers the
    // same.
    maker.defaultFormatObj["button"].size = 20;
    maker.grids.RegistScaleGrid("CPublic_btn_green", {70, 24, 66, 10});
    maker.grids.RegistScaleGrid("CPublic_btn_gray", {70, 24, 66, 10});
    maker.grids.RegistScaleGrid("CPublic_btn_shadow", {52, 52, 4, 4});
  }
  // What stands on the stage, from back to front, as far as it is visible: "x y width height".
  static std::string Parts(const SLButton& button) {
    std::string parts;
    for (const auto& child : button.children()) {
      const Rect box = child->Bounds(&button);
      // What is hidden or shows nothing is left out, so a button with three children can give a
      // single entry.
      if (!child->visible() || !child->shownText().empty()) continue;
      parts += fmt::format("{} {} {} {}; ", box.x, box.y, box.width, box.height);
    }
    return parts;
  }
};

TEST_F(Buttons, AreAsLargeAsTheirLabelNeeds) {
  const auto button = Show<SLButton>({"green", "一"});
  EXPECT_EQ(Parts(*button), "0 0 126 54; ");
  const std::string label = "很长很长的一个按钮";
  button->SetLabel(label);
  const double wide = platform::draw2d::Measure(label, maker.defaultFormatObj["button"]).width + 64;
  EXPECT_EQ(button->width(), wide);
  button->SetBackW(149);
  EXPECT_EQ(Parts(*button), "0 0 149 54; ");
  // A negative width lets the label decide again, but the 149 from before stays as the upper
  // limit: the long label stops there and the short one shrinks to 126.
  button->SetBackW(-5);
  button->SetLabel(label);
  EXPECT_EQ(Parts(*button), "0 0 149 54; ") << "the widest from now on";
  button->SetLabel("一");
  EXPECT_EQ(Parts(*button), "0 0 126 54; ");

  // With false the picture keeps its own 160 by 60, however long the label is.
  const auto fixed = Show<SLButton>({"green", label, false});
  EXPECT_EQ(Parts(*fixed), "0 0 160 60; ");
}

TEST_F(Buttons, ShineWhileTheyAreHeld) {
  const auto button =
      Show<SLButton>({"green", "OK", true, {}, {}, {}, Value::Record({{"x", 3}, {"scaleX", 0.5}})});
  button->TouchEventCallback(SLMouseEvent::TYPE_DOWN, 0, 0, true);
  // The face is 126 * 0.5 = 63 wide and starts at 3. The frame reaches 27 beyond it on each side:
  // 3 - 27 = -24, 63 + 54 = 117 and 54 + 54 = 108.
  EXPECT_EQ(Parts(*button), "-24 -27 117 108; 3 0 63 54; ");
  EXPECT_EQ(button->width(), 126) << "its size is that without the frame";
  // The finger ends elsewhere, and the frame goes all the same.
  button->TouchEventCallback(SLMouseEvent::TYPE_UP, 0, 0, false);
  EXPECT_EQ(Parts(*button), "0 0 126 54; ");

  const auto plain = Show<SLButton>({"green", "OK", true, {}, ""});
  plain->TouchEventCallback(SLMouseEvent::TYPE_DOWN, 0, 0, true);
  EXPECT_EQ(Parts(*plain), "0 0 126 54; ");
}

TEST_F(Buttons, TakeOtherFacesInTheirSize) {
  const auto button = Show<SLButton>({"green", "OK"});
  const auto face = [&] {
    return button->at(0).as<Container>()->at(0).as<platform::draw2d::Image>()->texture();
  };
  // An unknown colour leaves the face as it was.
  button->SetColor("nobody's colour");
  EXPECT_EQ(face(), maker.atlas.GetTexture("CPublic_btn_green"));
  button->SetColor("grey");
  EXPECT_EQ(face(), maker.atlas.GetTexture("CPublic_btn_gray"));
  button->SetColor("circle_green");
  EXPECT_EQ(face(), maker.atlas.GetTexture("CPublic_back_greenPoint"));
  // Takes the name of a picture, where SetColor takes that of a colour.
  button->SetUpState("round");
  EXPECT_EQ(face(), maker.atlas.GetTexture("round"));
  EXPECT_EQ(Parts(*button), "0 0 126 54; ");
}

TEST_F(Buttons, FlashOnceWhereTheyWereClicked) {
  const auto button = Show<SLButton>({"green", "OK"});
  const auto root = ground.device.layers.stelvoStage;
  const int before = root->count();
  button->TouchEventCallback(SLMouseEvent::TYPE_CLICK, 0, 0, true);
  // Without a blinkArea a click adds nothing to the stage.
  EXPECT_EQ(root->count(), before);
  button->blinkArea = {10, 20, 300, 200};
  button->TouchEventCallback(SLMouseEvent::TYPE_CLICK, 0, 0, true);
  ASSERT_EQ(root->count(), before + 1);
  const auto flash = root->at(before);
  EXPECT_EQ(flash->Bounds(), (Rect{10, 20, 300, 200}));
  driver.Step();
  EXPECT_EQ(flash->alpha(), 1);
  driver.Step();
  EXPECT_EQ(root->count(), before);

  button->StartBlink();
  // The flash hangs on the stage and not on the button, so the button has to take it away itself.
  button->Dispose();
  EXPECT_EQ(root->count(), before);
}

TEST_F(Buttons, HearTheFingerThatBeganOnThem) {
  const auto button = Show<SLButton>({"green", "OK"}, 100, 100);
  button->SetSelfTouchFun();
  driver.Press({150, 120}, 1);
  driver.Press({600, 400}, 0);
  // The end of another finger must not end the hold of finger 1.
  driver.Release({600, 400}, 0);
  EXPECT_EQ(button->count(), 4) << "the frame shines";
  driver.Release({700, 400}, 1);
  EXPECT_EQ(button->count(), 3);
}

TEST_F(Buttons, LiveAgainFromThePool) {
  Ref<SLButton> button = maker.fun.GetItemFromPool<SLButton>(CLASSPATH_BUTTON);
  button->Init({"green", "OK"});
  button->Init({"grey", "too late"});
  // This width and the least height below must not survive Dispose; the size at the end shows that
  // they are gone.
  button->SetBackW(300);
  button->backMinHeight = 100;
  button->Dispose();
  // Calls after Dispose have to leave the button empty.
  button->SetLabel("nobody there");
  button->TouchEventCallback(SLMouseEvent::TYPE_DOWN, 0, 0, true);
  EXPECT_EQ(button->count(), 0);
  maker.fun.BackItemToPool(button);
  EXPECT_EQ(maker.fun.GetItemFromPool(CLASSPATH_BUTTON), button);
  button->Init({"grey", "OK"});
  EXPECT_EQ(Parts(*button), "0 0 126 54; ");
}

}  // namespace
}  // namespace ui
