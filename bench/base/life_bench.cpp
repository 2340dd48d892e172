// Events, timers and properties: what runs thousands of times a frame.
#include <benchmark/benchmark.h>

#include "base/events/event.h"
#include "base/properties/properties_builder.h"
#include "base/time/time.h"

namespace base {
namespace {

// Times the dispatch of events, passes of timers and writes of properties, with handlers that only
// add one, so that nearly all the time goes to the machinery around them. Each benchmark sets up
// its listeners, timers or property before the loop. Callbacks name their target by a raw pointer,
// so a Ref in the same function keeps it alive while the loop runs.
struct Target : Host {
  static const PropertyTable& Properties() {
    static const PropertyTable table = PropertyTable::Of<Target>("target").Number<&Target::x>("x");
    return table;
  }
  const PropertyTable& properties() const override { return Properties(); }
  void Hear(Event&) { ++x; }
  void Tick() { ++x; }
  double x = 0;
};

void DispatchTo100Listeners(benchmark::State& state) {
  Dispatcher source;
  std::vector<Ref<Target>> ears;
  for (int i = 0; i < 100; ++i) {
    ears.push_back(MakeRef<Target>());
    source.Listen("tick", {ears.back().get(), &Target::Hear});
  }
  const Name tick = "tick";
  for (auto _ : state) source.Dispatch(tick);
}
BENCHMARK(DispatchTo100Listeners)->Unit(benchmark::kMicrosecond);

// All due in every pass: the worst case.
void PassOf10000Timers(benchmark::State& state) {
  ManualClock clock;
  Timers timers(clock);
  const auto target = MakeRef<Target>();
  for (int i = 0; i < 10'000; ++i) timers.Every(10, {target.get(), &Target::Tick});
  for (auto _ : state) clock.Advance(10);
}
BENCHMARK(PassOf10000Timers)->Unit(benchmark::kMicrosecond);

void StartAndStopBeside10000Timers(benchmark::State& state) {
  ManualClock clock;
  Timers timers(clock);
  const auto target = MakeRef<Target>();
  // Delays run from 1000 to 10999, so the one of 5000 falls among them. The clock never advances:
  // nothing fires, and each cancel leaves the same 10,000 behind.
  for (int i = 0; i < 10'000; ++i) timers.After(1000 + i, {target.get(), &Target::Tick});
  for (auto _ : state) timers.After(5000, {target.get(), &Target::Tick}).Cancel();
}
BENCHMARK(StartAndStopBeside10000Timers)->Unit(benchmark::kNanosecond);

void ListenAndUnlistenBeside10000Listeners(benchmark::State& state) {
  Dispatcher source;
  std::vector<Ref<Target>> ears;
  for (int i = 0; i < 10'000; ++i) {
    ears.push_back(MakeRef<Target>());
    // The last argument cycles through 0, 1 and 2; the listener that comes and goes below has 1,
    // the middle one.
    source.Listen("tick", {ears.back().get(), &Target::Hear}, i % 3);
  }
  const auto target = MakeRef<Target>();
  for (auto _ : state) {
    source.Listen("tick", {target.get(), &Target::Hear}, 1);
    source.Unlisten("tick", {target.get(), &Target::Hear});
  }
}
BENCHMARK(ListenAndUnlistenBeside10000Listeners)->Unit(benchmark::kNanosecond);

void Write10000Properties(benchmark::State& state) {
  const auto target = MakeRef<Target>();
  // Resolved once, so the loop times the writes and not the search for the name.
  const Property* x = target->Resolve("x");
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i) x->set(*target, i);
    benchmark::DoNotOptimize(target->x);
  }
}
BENCHMARK(Write10000Properties)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace base
