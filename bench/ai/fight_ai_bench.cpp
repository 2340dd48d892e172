// A tick of the fight AI: steered fighters among scenery.
#include "base/codec/json.h"
#include "bench/support/allocations.h"
#include "tests/support/fight/plain_fight.h"

namespace {

// Times one tick of a fight between a hero and monsters that share one parsed character, with 70
// more entries in a row at z 900. The fight first runs 900 ticks, and allocations are counted only
// from there on.
void Tick(benchmark::State& state) {
  const auto character = base::ParseJson(R"({"ver":"1.4","charNum":1,"char0":{"reactionRate":0.8,
      "bravery":0.7,"maxEnergy":100,"energyRate":1,"actCombineGroup":{"actCombineNum":2,
      "actCombine0":{"costEnergy":40,"coolDown":90,"weight":1,"ctrlNum":2,
        "term":{"termNum":2,"term0":{"type":"enemyExist"},"term1":{"type":"disFEnemyLess","dis":150}},
        "ctrl0":{"delay":1,"a":1},"ctrl1":{"delay":10,"end":1}},
      "actCombine1":{"costEnergy":200,"ctrlNum":1,"ctrl0":{"delay":1,"b":1,"end":1}}}}})");
  const int fighters = static_cast<int>(state.range(0));
  PlainFight fight;
  fight.Add("hero", "master", {0, 0, 0}, {}).life = 1e9;
  // The hero counts as one of the fighters, so 30 means 29 monsters. They stand 20 apart in x and
  // in nine lanes of z: number 10 is at x -100, z -140.
  for (int i = 1; i < fighters; ++i) {
    fight.Add("m" + std::to_string(i), "monster", {i * 20.0 - 300, 0, i % 9 * 40.0 - 180},
              character);
  }
  for (int i = 0; i < 70; ++i) fight.Add("s" + std::to_string(i), "", {i * 90.0, 0, 900}, {});
  fight.control.reset();
  for (int i = 0; i < 900; ++i) fight.Tick();
  const Allocations taken;
  for (auto _ : state) fight.Tick();
  Tell(state, taken);
}
BENCHMARK(Tick)->Arg(30)->Arg(60)->Unit(benchmark::kMicrosecond);

}  // namespace
