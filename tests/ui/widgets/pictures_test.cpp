#include <cmath>

#include "platform/draw2d/paint/draw_into.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/sl_button.h"

namespace ui {
namespace {

using platform::draw2d::Bitmap;

// "x y width height" of what is drawn in a colour, or rather in it than in another one.
std::string Find(const Node& node, std::uint32_t argb) {
  Bitmap picture(400, 200);
  DrawInto(picture, node);
  Rect found;
  for (int y = 0; y < picture.height(); ++y) {
    for (int x = 0; x < picture.width(); ++x) {
      const std::uint32_t common = picture.Get(x, y) & argb & 0x80808080;
      if (common == (argb & 0x80808080)) found = found.Union({double(x), double(y), 1, 1});
    }
  }
  return fmt::format("{} {} {} {}", found.x, found.y, found.width, found.height);
}

struct Pictures : WidgetTest {
  static constexpr std::uint32_t kBorder = 0xFFFF0000, kMiddle = 0xFF0000FF;
  Ref<Texture> texture;  // 100 x 60

  Pictures() {
    const auto bitmap = base::MakeRef<Bitmap>(100, 60, kBorder);
    bitmap->Fill({20, 10, 60, 40}, kMiddle);
    texture = Texture::Make(bitmap);
    maker.grids.RegistScaleGrid("grid", {20, 10, 60, 40});
    maker.grids.RegistScaleGrid("grid", {1, 1, 1, 1});  // too late
  }
};

TEST_F(Pictures, StretchOnlyTheirMiddle) {
  struct Case {
    const char* what;
    std::vector<std::pair<const char*, double>> sizes;
    std::string middle;
    double width, height;
  };
  const Case cases[] = {
      {"natural", {}, "20 10 60 40", 100, 60},
      {"wider", {{"width", 300}}, "20 10 260 40", 300, 60},
      {"narrower than its borders", {{"width", 30}}, "6 10 18 40", 30, 60},
      {"as narrow as its borders", {{"width", 40}}, "0 0 0 0", 40, 60},
      {"one scale alone", {{"scaleY", 2}}, "20 10 60 40", 100, 60},
      {"both scales", {{"scaleY", 2}, {"scaleX", 1}}, "20 10 60 100", 100, 120},
      {"a scale, then a width", {{"scaleY", 2}, {"width", 200}}, "20 10 160 40", 200, 60},
      {"no number", {{"width", NAN}, {"height", -5}}, "0 0 0 0", 100, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const auto picture = Show<SLScrollGridItem>({"grid", texture});
    for (const auto& [name, value] : c.sizes) picture->SetProperty(name, value);
    EXPECT_EQ(Find(*picture, kMiddle), c.middle);
    EXPECT_EQ(picture->width(), c.width);
    EXPECT_EQ(picture->height(), c.height);
    EXPECT_EQ(picture->GetProperty("scaleX").toNumber(), 1);
  }
}

// A tween may lead one axis alone.
TEST_F(Pictures, OfADescriptionStretchAlongOneAxis) {
  Paint({{"grid", 100, 60}});
  maker.MakeSLUIByConfig(
      "bars",
      base::ParseJson(R"([{"type": "draw", "key": "bar", "className": "grid", "scaleX": 0.5}])"));
  const auto bar = maker.GetItemByKey("bars", "bar");
  EXPECT_EQ(bar->width(), 50);
  bar->SetProperty("scaleX", 1);
  EXPECT_EQ(bar->width(), 100);
}

TEST_F(Pictures, KeepTheirSizeWhenTheyShowAnotherOne) {
  Paint({{"plain", 50, 30}});
  const auto picture = Show<SLScrollGridItem>({"plain"});
  picture->SetWidth(80);
  picture->SetTexture(texture);
  EXPECT_EQ(picture->width(), 80);
  picture->SetTexture(nullptr);
  EXPECT_EQ(picture->texture(), texture);

  // To nine parts, whose texture cannot be written, and back.
  picture->ResetTexture("grid", texture);
  EXPECT_EQ(Find(*picture, kMiddle), "20 10 40 10");
  picture->SetTexture(maker.fun.GetColorTexture(0xFF00FF00));
  EXPECT_EQ(Find(*picture, kMiddle), "20 10 40 10");
  picture->ResetTexture("plain");
  EXPECT_EQ(picture->width(), 80);
  EXPECT_EQ(picture->height(), 30);
}

TEST_F(Pictures, AreARedPatchWhenNobodyKnowsThem) {
  const auto picture = Show<SLScrollGridItem>({"nobody"});
  picture->SetWidth(30);
  picture->SetHeight(20);
  EXPECT_EQ(Find(*picture, 0x66FF0000), "0 0 30 20");
}

TEST_F(Pictures, ShowWhatTheirMaskCovers) {
  Paint({{"mask", 10, 10}});
  const auto picture = Show<SLScrollGridItem>({"", texture});
  picture->SetMaskSize(50, 50);  // there is none yet
  picture->SetMaskClassName("mask");
  EXPECT_EQ(Find(*picture, kMiddle), "20 10 60 40");
  picture->SetProperty("maskWidth", 50);
  EXPECT_EQ(Find(*picture, kMiddle), "20 10 30 40");
  picture->SetWidth(200);  // only the other side follows
  picture->SetHeight(120);
  EXPECT_EQ(Find(*picture, kMiddle), "40 20 10 80");
  picture->SetMaskClassName("");
  EXPECT_EQ(Find(*picture, kMiddle), "40 20 120 80");
}

}  // namespace
}  // namespace ui
