#include "social/parts/popup.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/pictures/grid_image.h"

namespace social {

namespace event = platform::draw2d::event;

Popup::Popup(ui::SLUIMaker& maker, double shade) : panel(MakeRef<Container>()), maker_(maker) {
  const auto back = MakeRef<platform::draw2d::Quad>(maker.stagew(), maker.stageh(), 0x000000);
  back->SetAlpha(shade);
  back->Listen(event::kClick, {this, [this](base::Event&) { onBeside(); }});
  Add(back);
  Add(panel);
  Listen(event::kPress, {this, [](base::Event& press) { press.Stop(); }});
}

Ref<Node> Popup::AddSymbol(std::string_view name, double x, double y) {
  Ref<Node> symbol = maker_.game.ground.library.Make(name);
  if (!symbol) symbol = MakeRef<Container>();
  symbol->SetPosition(x, y);
  panel->Add(symbol);
  return symbol;
}

Ref<Node> Popup::AddPlate(double width, double height) {
  constexpr const char* kPlate = "Cface_back";
  constexpr double kBorder = 16;
  auto& library = maker_.game.ground.library;
  const auto picture = library.Make(kPlate).as<Image>();
  if (!picture) return AddSymbol(kPlate, 0, 0);
  const double middleX = picture->width() - 2 * kBorder, middleY = picture->height() - 2 * kBorder;
  const auto plate = MakeRef<ui::GridImage>(
      picture->texture(), platform::draw2d::Rect{kBorder, kBorder, middleX, middleY});
  plate->Resize(width, height);
  panel->Add(plate);
  return plate;
}

}  // namespace social
