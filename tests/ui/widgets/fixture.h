// fixture.h
// A maker with all widgets and with pictures of the sizes that a test wants.
#pragma once

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "device/device.h"
#include "tests/support/ui.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/widgets.h"

struct WidgetKit : TestUi {
  struct Picture {
    const char* name;
    int width, height;
  };

  explicit WidgetKit(platform::app::Size window = {1136, 640}) : TestUi(false) {
    driver.Resize(window);
    Start();
    ui::RegisterWidgets(maker);
  }

  // In one atlas, below one another.
  void Paint(std::initializer_list<Picture> pictures) {
    std::string sheet = "<TextureAtlas>";
    int y = 0, width = 1;
    for (const Picture& picture : pictures) {
      sheet += fmt::format(R"(<SubTexture name="{}" x="0" y="{}" width="{}" height="{}"/>)",
                           picture.name, y, picture.width, picture.height);
      y += picture.height;
      width = std::max(width, picture.width);
    }
    using namespace platform::draw2d;
    const auto texture = Texture::Make(MakeRef<Bitmap>(width, y, 0xFF80A0C0));
    maker.atlas.SetTextureAtlas(MakeRef<Atlas>(texture, sheet + "</TextureAtlas>"),
                                pictures.begin()->name);
  }

  // A widget that has begun, on the main stage.
  template <class T>
  base::Ref<T> Show(ui::Arguments arguments, double x = 0, double y = 0) {
    auto widget = base::MakeRef<T>(maker);
    widget->Init(arguments);
    widget->SetPosition(x, y);
    ground.device.layers.stelvoContain->Add(widget);
    return widget;
  }
};

struct WidgetTest : testing::Test, WidgetKit {};
