// Texts of a busy screen: 500 fields, of which 50 show another number in every frame.
#include <benchmark/benchmark.h>

#include "platform/draw2d/text/measure.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {
namespace {

// Times the text fields without any graphics: a painter that only counts the outlines handed to it
// takes the place of a real one. Frame puts 500 fields under one container, changes some of them
// in each round and draws the whole tree. MeasureParagraph times the measuring of one mixed
// Chinese and English paragraph on its own, at a width of 300.
class NoPainter : public Painter {
 public:
  Look BeginLayer(const Look& look) override { return look; }
  void EndLayer() override {}
  int outlines = 0;

 protected:
  void Fill(const Look&, const Ink&, std::span<const Corner>) override { ++outlines; }
};

void Frame(benchmark::State& state) {
  const auto root = MakeRef<Container>();
  std::vector<Ref<TextField>> fields;
  for (int i = 0; i < 500; ++i) {
    const char* text = i % 2 ? "网络断开了，要重新连接吗？" : "Safehouse 18:42:07";
    fields.push_back(MakeRef<TextField>(300, 30, text, "", 18 + i % 3 * 2, 0xFFFFFF));
    fields.back()->SetPosition(i % 4 * 300, i % 100 * 6);
    if (i % 10 == 0) fields.back()->SetEffects({Glow{.colour = 0}});
    root->Add(fields.back());
  }
  NoPainter painter;
  const ClipArea target({0, 0, 1136, 640});
  const auto changes = static_cast<int>(state.range(0));
  int number = 100'000;
  for (auto _ : state) {
    // Changes fields 1, 11, 21 up to 491, none of which glows. More than 50 changes would reach
    // past the last field. The number only grows, so no text comes twice.
    for (int i = 0; i < changes; ++i) fields[i * 10 + 1]->SetText(std::to_string(++number));
    root->Draw(painter, {.clip = &target});
  }
  // The painter counts over all rounds; kAvgIterations divides that by their number and leaves the
  // outlines of one picture.
  state.counters["glyphs"] =
      benchmark::Counter(painter.outlines, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Frame)->Name("500 texts, changed")->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

void MeasureParagraph(benchmark::State& state) {
  const TextFormat format{.size = 20};
  const char* text = "阿七推开安全屋的门，看见桌上放着一封信。 Tonight at nine, bring your gloves.";
  for (auto _ : state) benchmark::DoNotOptimize(Measure(text, format, 300));
}
BENCHMARK(MeasureParagraph)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace platform::draw2d
