// What a list costs while it moves, whatever its length; the ring of cards, turning; counters that
// change in every frame; and a screen of many widgets, built twice. Nothing here is drawn to its
// last pixel.
#include <fmt/format.h>

#include "bench/support/allocations.h"
#include "device/device.h"
#include "platform/draw2d/paint/card_painter.h"
#include "tests/support/ui.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/ring/sl_scroll_card_area.h"
#include "ui/widgets/scroll/sl_scroll_area.h"
#include "ui/widgets/sl_button.h"
#include "ui/widgets/texts/sl_textfield.h"
#include "ui/widgets/widgets.h"

namespace ui {
namespace {

using platform::draw2d::CardPainter;

// The game with an atlas of four pictures, two of which are stretched in nine parts.
struct Desk : TestUi {
  CardPainter painter;

  Desk() : TestUi((setenv("SDL_VIDEODRIVER", "offscreen", 0), true)) {
    RegisterWidgets(maker);
    driver.Picture();
    std::string sheet = "<TextureAtlas>";
    const auto bitmap = base::MakeRef<Bitmap>(256, 256);
    int y = 0;
    for (const char* name : {"CPublic_btn_blue", "CPublic_btn_shadow", "row", "icon"}) {
      bitmap->Fill({1, y + 1.0, 94, 58}, 0xFF4060A0 + std::uint32_t(y));
      sheet +=
          fmt::format(R"(<SubTexture name="{}" x="0" y="{}" width="96" height="60"/>)", name, y);
      y += 64;
    }
    const auto atlas =
        base::MakeRef<platform::draw2d::Atlas>(Texture::Make(bitmap), sheet + "</TextureAtlas>");
    maker.atlas.SetTextureAtlas(atlas, "bench");
    for (const char* name : {"CPublic_btn_blue", "row"})
      maker.grids.RegistScaleGrid(name, {20, 20, 56, 20});
  }

  template <class T>
  Ref<T> Make(Container& holder, Arguments arguments, double x, double y) {
    const auto widget = base::MakeRef<T>(maker);
    widget->Init(arguments);
    widget->SetPosition(x, y);
    holder.Add(widget);
    return widget;
  }
  // Six nodes.
  void AddRow(Container& holder, int index) {
    const double y = index * 50;
    Make<SLScrollGridItem>(holder, {"row"}, 0, y)->SetWidth(380);
    Make<SLScrollGridItem>(holder, {"icon"}, 10, y);
    Make<SLTextfield>(holder, {fmt::format("{}. 请伙伴吃牛肉面", index), true, "", 22, 0xFFFFFF},
                      120, y);
  }
  Container& stage() { return *ground.device.layers.stelvoContain; }
  void Gather() {
    platform::draw2d::Look look = painter.Begin();
    look.between = 0.5;
    stage().Draw(painter, look);
  }
};

// Dragged, let go, caught again. Memory is counted for the frames, not for the fingers' events.
void MovingList(benchmark::State& state) {
  Desk desk;
  const auto rows = base::MakeRef<Container>();
  for (int i = 0; i < state.range(0); ++i) desk.AddRow(*rows, i);
  desk.stage().Add(rows);
  const auto area = desk.Make<SLScrollArea>(desk.stage(), {400, 500}, 0, 0);
  area->SetItem(rows);
  area->setItemSize(0, 0, 400, int(state.range(0)) * 50);
  int frame = 0;
  std::size_t taken = 0;
  const auto step = [&] {
    const int at = ++frame % 60;
    if (at == 1) desk.driver.Press({200, 450});
    if (at > 1 && at < 20) desk.driver.Move({200, 450.0 - 20 * at});
    if (at == 20) desk.driver.Release({200, 70});
    const Allocations ofFrame;
    desk.driver.Step();
    taken += ofFrame.count();
  };
  for (int i = 0; i < 600; ++i) step();
  taken = 0;
  for (auto _ : state) step();
  state.counters["allocations"] = double(taken);
}
BENCHMARK(MovingList)->Name("moving list, rows")->Arg(20)->Arg(500)->Unit(benchmark::kMicrosecond);

void Counters(benchmark::State& state) {
  Desk desk;
  std::vector<Ref<SLTextfield>> counters;
  for (int i = 0; i < 50; ++i) {
    counters.push_back(desk.Make<SLTextfield>(desk.stage(), {"", true, "", 24, 0xFFFFFF},
                                              i % 5 * 200, i / 5 * 60));
  }
  int number = 100'000;
  const auto step = [&] {
    for (const auto& counter : counters)
      counter->SetText(std::to_string(state.range(0) ? ++number : 7));
    desk.Gather();
  };
  for (int i = 0; i < 100; ++i) step();
  const std::size_t before = Texture::bytesOnCard();
  const Allocations taken;
  for (auto _ : state) step();
  Tell(state, taken);
  state.counters["new bytes on card"] = double(Texture::bytesOnCard() - before);
}
BENCHMARK(Counters)->Name("50 counters, changing")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Five cards of seven pictures, turned on and on. Memory is taken only by the sound of each page.
void TurningRing(benchmark::State& state) {
  Desk desk;
  const auto ring = base::MakeRef<SLScrollCardArea>(desk.maker);
  ring->Init(278, 450, 5, true);
  ring->circle = true;
  const auto icon = desk.maker.atlas.GetTexture("icon");
  for (const char* card : {"a", "b", "c", "d", "e"}) {
    ring->AddCard(card, {.texture = icon, .width = 278, .height = 450});
    for (int i = 0; i < 5; ++i) {
      ring->AddCardDisplay(card, base::MakeRef<platform::draw2d::Image>(icon), 0, 0);
    }
  }
  ring->SetCardsData({{130, 200, 0.6}, {300, 250, 0.8}, {470, 200, 0.6}, {380, 130}, {220, 130}});
  int left = 0;
  desk.ground.device.layers.houseTopLayer->Add(ring);
  ring->RefreshShowCards();
  ring->SetCardPicShow();
  for (const auto& card : ring->children()) {
    card->Listen(platform::draw2d::event::kRemoved, [&](base::Event&) { ++left; });
  }
  const auto step = [&] {
    ring->SetFirstCardIndex(ring->firstCardIndex() + 0.2);
    ring->RefreshShowCards();
    platform::draw2d::Look look = desk.painter.Begin();
    look.between = 0.5;
    ring->Draw(desk.painter, look);
  };
  for (int i = 0; i < 100; ++i) step();
  const std::size_t before = Texture::bytesOnCard();
  const Allocations taken;
  for (auto _ : state) step();
  Tell(state, taken);
  state.counters["new bytes on card"] = double(Texture::bytesOnCard() - before);
  state.counters["left the stage"] = left;
}
BENCHMARK(TurningRing)->Name("turning ring")->Unit(benchmark::kMicrosecond);

// Buttons, pictures and texts in turn.
void Screen(benchmark::State& state) {
  Desk desk;
  const auto build = [&] {
    const auto screen = base::MakeRef<Container>();
    for (int i = 0; i < state.range(0); ++i) {
      const double x = i % 15 * 70, y = i / 15 * 30;
      if (i % 3 == 0) desk.Make<SLButton>(*screen, {"blue", "领取"}, x, y);
      if (i % 3 == 1) desk.Make<SLScrollGridItem>(*screen, {"icon"}, x, y);
      if (i % 3 == 2) desk.Make<SLTextfield>(*screen, {"体力 60", true, "", 20, 0xFFFFFF}, x, y);
    }
    desk.stage().Add(screen);
    desk.Gather();
    return screen;
  };
  build()->Dispose();
  const std::size_t before = Texture::bytesOnCard();
  for (auto _ : state) build()->Dispose();
  state.counters["new bytes on card"] = double(Texture::bytesOnCard() - before);
  build();
  desk.painter.Finish();
  state.counters["calls"] = desk.painter.drawCalls();
}
BENCHMARK(Screen)->Name("screen of widgets")->Arg(30)->Arg(300)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ui
