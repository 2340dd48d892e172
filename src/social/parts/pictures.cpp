#include "social/parts/pictures.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/layout/styled_text.h"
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

Ref<TextField> LineOf(const std::string& text, double size, std::uint32_t colour, bool bold,
                      double width) {
  constexpr const char* kFont = "Microsoft YaHei";
  platform::draw2d::StyledText shown;
  shown.Set(text, {.font = kFont, .size = size, .bold = bold});
  if (width > 0) platform::draw2d::Shorten(shown, width);
  const auto line = MakeRef<TextField>(1, 1, "", kFont, size, colour, bold);
  line->SetWordWrap(false);
  line->SetMultiline(false);
  line->SetAutoSize(TextField::AutoSize::FromLeft);
  line->SetText(shown.plain());
  return line;
}

}  // namespace social
