// A tick of 31 drivers: the hero's, with all his buttons, and 30 fighters who each get a record.
#include "bench/support/allocations.h"
#include "control/arcade_input.h"
#include "tests/support/fight/hands.h"

namespace {

// Times a round in which 30 drivers each take the same record of keys and update, followed by the
// device's own update. 200 rounds go by before allocations are counted.
void Tick(benchmark::State& state) {
  TestHands hands;
  std::vector<base::Ref<control::ArcadeInput>> drivers;
  for (int i = 0; i < 30; ++i) {
    const auto fighter = hands.Add<world::Monster>("m" + std::to_string(i), i % 2 ? "a" : "b",
                                                   {i * 30.0, 0, i % 5 * 60.0}, "hero");
    drivers.push_back(base::MakeRef<control::ArcadeInput>());
    fighter->SetInput(drivers.back());
    drivers.back()->Start();
  }
  control::KeyBoardCtrl record;
  record.Press("a", 0);
  int tick = 0;
  const auto round = [&] {
    // Changes sides every 50 rounds: rounds 1 to 49 hold left, 50 to 99 right. Left is worked out
    // from right, so right must be set first.
    record.right.Set(++tick / 50 % 2);
    record.left.Set(1 - record.right.value);
    for (const auto& driver : drivers) {
      driver->ActiveOneAiCtrl(record);
      driver->Update();
    }
    hands.device().Update();
  };
  for (int i = 0; i < 200; ++i) round();
  const Allocations taken;
  for (auto _ : state) round();
  Tell(state, taken);
}
BENCHMARK(Tick)->Unit(benchmark::kMicrosecond);

}  // namespace
