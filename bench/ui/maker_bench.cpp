// What the maker costs: a pointer over a busy screen, pictures by name, opening a panel, one text.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "bench/support/allocations.h"
#include "tests/support/ui.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/widgets.h"

namespace {

using base::Value;

struct Screen : TestUi {
  Screen() {
    ui::RegisterWidgets(maker);
    const auto sheet = platform::draw2d::Texture::Make(
        base::MakeRef<platform::draw2d::Bitmap>(64, 64, 0xFF80A0C0));
    std::string xml = "<TextureAtlas>";
    for (int i = 0; i < 64; ++i) {
      xml += fmt::format(R"(<SubTexture name="icon_{}" x="{}" y="{}" width="8" height="8"/>)", i,
                         i % 8 * 8, i / 8 * 8);
    }
    maker.atlas.SetTextureAtlas(
        base::MakeRef<platform::draw2d::Atlas>(sheet, xml + "</TextureAtlas>"), "icons");
  }

  // Two thirds pictures, one third texts.
  static Value Items(int count) {
    Value items = Value::List();
    for (int i = 0; i < count; ++i) {
      Value item = Value::Record({{"key", fmt::format("item{}", i)},
                                  {"x", fmt::format("%stageW-{}", 1000 - i % 20 * 50)},
                                  {"y", i / 20 * 30},
                                  {"event", i % 10 == 0}});
      if (i % 3) {
        item.Set("type", "add");
        item.Set("className", fmt::format("icon_{}", i % 64));
      } else {
        item.Set("type", "dytext");
        item.Set("text", "5110");
        item.Set("allUseDevFont", true);
      }
      items.Push(item);
    }
    return items;
  }
};

// Over so many modules with 20 click areas each.
void MovePointer(benchmark::State& state) {
  Screen screen;
  for (int i = 0; i < state.range(0); ++i) {
    screen.maker.MakeSLUIByConfig(fmt::format("module{}", i), Screen::Items(200));
  }
  int x = 0;
  const auto move = [&] { screen.driver.Move({double(x = (x + 7) % 1136), 100}); };
  move();
  const Allocations taken;
  for (auto _ : state) move();
  Tell(state, taken);
}
BENCHMARK(MovePointer)->Arg(0)->Arg(10);

void GetTexture(benchmark::State& state) {
  Screen screen;
  const Allocations taken;
  for (auto _ : state) benchmark::DoNotOptimize(screen.maker.atlas.GetTexture("icon_42"));
  Tell(state, taken);
}
BENCHMARK(GetTexture);

void OpenPanel(benchmark::State& state) {
  Screen screen;
  const Value items = Screen::Items(200);
  for (auto _ : state) {
    screen.maker.MakeSLUIByConfig("panel", items);
    state.PauseTiming();
    screen.maker.ReleaseSLModuleUI("panel");
    screen.driver.Step();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenPanel)->Unit(benchmark::kMillisecond);

// In modules of 50 and of 500 items.
void ChangeText(benchmark::State& state) {
  Screen screen;
  screen.maker.MakeSLUIByConfig("panel", Screen::Items(int(state.range(0))));
  int gold = 100'000;
  Value change = Value::Record({{"key", "item30"}});
  for (auto _ : state) {
    change.Set("text", std::to_string(++gold));
    screen.maker.ResetItemShow("panel", change);
  }
}
BENCHMARK(ChangeText)->Arg(50)->Arg(500);

}  // namespace
