// fixture.h
// A maker whose widgets are plain plates of 100 x 50, and a screen that notes what it hears.
#pragma once

#include <gtest/gtest.h>

#include "base/properties/properties_builder.h"
#include "platform/draw2d/tree/quad.h"
#include "tests/support/errors.h"
#include "tests/support/ui.h"

// Stands for every widget: takes any size and any text.
class Plate : public ui::Widget {
 public:
  explicit Plate(ui::SLUIMaker&) {}

  // Each call raises `lives` and adds to `given`; neither is reset here, so a second `Init` shows
  // as 2 with both sets of arguments.
  void Init(ui::Arguments arguments) override {
    ++lives;
    for (std::size_t i = 0; i < arguments.size(); ++i) given.push_back(arguments[i]);
    back_ = base::MakeRef<platform::draw2d::Quad>(100, 50);
    Add(back_);
  }
  // Adds a word for each event, with "(off)" behind it when the widget is not active, so a test
  // can compare the whole sequence as one string.
  void TouchEventCallback(ui::SLMouseEvent::Type type, double, double, bool active) override {
    heard += std::string(TextOf(type)) + (active ? " " : "(off) ");
  }

  int lives = 0;
  std::vector<base::Value> given;
  std::string heard, text;
  base::Value texture;

  const base::PropertyTable& properties() const override {
    static const base::PropertyTable table =
        base::PropertyTable::Of<Plate>("plate", &Container::Properties())
            .Text<&Plate::text>("text")
            .Value<&Plate::texture>("texture");
    return table;
  }

 private:
  base::Ref<platform::draw2d::Quad> back_;
};

// Puts a `Plate` in the place of three widget classes, so that tests of the maker don't depend on
// how real widgets look. What `Build` makes reports its touches to `screen`.
struct MakerTest : testing::Test, TestUi {
  struct Screen : base::Host {
    std::string heard;
    ui::TouchFun touchFun = {this, [this](const ui::ItemTouch& touch) {
                               // Hovering is left out, or the pointer's way to an item would stand
                               // among the touches that a test compares.
                               if (touch.type == ui::SLMouseEvent::TYPE_HOVER) return;
                               heard += std::string(touch.key) + ":" +
                                        std::string(TextOf(touch.type)) + " ";
                             }};
  };

  MakerTest() {
    for (const auto name :
         {ui::CLASSPATH_BUTTON, ui::CLASSPATH_SCROLLGRID, ui::CLASSPATH_TEXTFIELD}) {
      maker.widgets.Add(name, [](ui::SLUIMaker& maker) { return base::MakeRef<Plate>(maker); });
    }
  }

  // Items as JSON.
  void Build(const char* module, const char* items, const char* settings = "{}") {
    maker.MakeSLUIByConfig(module, base::ParseJson(items), {}, base::ParseJson(settings),
                           screen->touchFun, screen);
  }
  using Value = base::Value;
  // Reading empties the note, so each call tells only what came since the one before.
  std::string Heard() { return std::exchange(screen->heard, ""); }

  base::Ref<Screen> screen = base::MakeRef<Screen>();
};
