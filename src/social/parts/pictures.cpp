#include "social/parts/pictures.h"

#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/measure.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/pictures/grid_image.h"

namespace social {

Ref<Image> PictureOf(ui::SLUIMaker& maker, std::string_view name) {
  return MakeRef<Image>(maker.fun.GetTexture(name));
}

Ref<Node> PlateOf(ui::SLUIMaker& maker, double width, double height) {
  constexpr double kBorder = 16;
  const auto picture = maker.game.ground.library.Make("Cface_back").as<Image>();
  if (!picture) return MakeRef<Container>();
  const double middleX = picture->width() - 2 * kBorder, middleY = picture->height() - 2 * kBorder;
  const auto plate = MakeRef<ui::GridImage>(
      picture->texture(), platform::draw2d::Rect{kBorder, kBorder, middleX, middleY});
  plate->Resize(width, height);
  return plate;
}

namespace {

// As many letters as fit; found by halves, since a name may be endless.
template <class Fits>
std::string Shortened(const std::string& text, Fits fits) {
  const base::Utf16 units(text);
  std::size_t fitting = 0, tooMany = units.size();
  while (tooMany - fitting > 1) {
    const std::size_t middle = (fitting + tooMany) / 2;
    (fits(units.sub(0, middle) + "…") ? fitting : tooMany) = middle;
  }
  return units.sub(0, fitting) + "…";
}

}  // namespace

Ref<TextField> LineOf(const std::string& text, double size, std::uint32_t colour, bool bold,
                      double width) {
  constexpr const char* kFont = "Microsoft YaHei";
  const platform::draw2d::TextFormat format{.font = kFont, .size = size, .bold = bold};
  const auto fits = [&](const std::string& shown) {
    return width <= 0 || platform::draw2d::Measure(shown, format).width <= width;
  };
  const std::string shown = fits(text) ? text : Shortened(text, fits);
  const auto line = MakeRef<TextField>(1, 1, "", kFont, size, colour, bold);
  line->SetWordWrap(false);
  line->SetMultiline(false);
  line->SetAutoSize(TextField::AutoSize::FromLeft);
  line->SetText(shown);
  return line;
}

}  // namespace social
