#include "social/parts/popup.h"

#include "core/actions/back_key.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"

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

void Popup::OnAdded() {
  back_ = maker_.game.backKey.Over({this, [this](base::Event& key) {
                                      key.Stop();
                                      RemoveFromParent();
                                    }});
}

void Popup::OnRemoved() {
  back_.Cancel();
  RemoveFromParent();
}

Ref<Node> Popup::AddSymbol(std::string_view name, double x, double y) {
  Ref<Node> symbol = maker_.game.ground.library.Make(name);
  if (!symbol) symbol = MakeRef<Container>();
  symbol->SetPosition(x, y);
  panel->Add(symbol);
  return symbol;
}

Ref<Node> Popup::AddPlate(double width, double height) {
  const Ref<Node> plate = PlateOf(maker_, width, height);
  panel->Add(plate);
  return plate;
}

}  // namespace social
