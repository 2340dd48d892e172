// A tick of a big fight: 30 fighters, 60 pieces of scenery, 20 props and 100 delayed calls.
#include "bench/support/allocations.h"
#include "tests/support/fight/world.h"
#include "world/objects/things/gold.h"

namespace {

using base::MakeRef;

struct BigFight {
  static constexpr int kFighters = 30, kScenery = 60, kProps = 20, kDelays = 100;

  TestWorld test;
  std::vector<base::Ref<world::SceneObject>> fighters;

  BigFight() {
    test.Role("house", R"({"readySide":{"frames":1}})");
    test.Role("coin", R"({"readySide":{"frames":20},"die":{"frames":2}})");
    for (int i = 0; i < kScenery; ++i) Place<world::DisplayObject>("house", i, 900);
    for (int i = 0; i < kProps; ++i) Place<world::Gold>("coin", i, -900);
    fighters.push_back(test.Add<world::Master>("hero", "master", {0, 0, 0}));
    for (int i = 1; i < kFighters; ++i) {
      const std::string camp = i % 2 ? "monster" : "master";
      fighters.push_back(
          test.Add<world::Monster>("m" + std::to_string(i), camp, {i / 2 * 45.0, 0, i % 2 * 30.0}));
    }
    for (const auto& fighter : fighters) {
      fighter->maxLifeOrg = 1e9;
      fighter->SetMaxLife(1e9);
      fighter->SetLife(1e9);
    }
    constexpr double kLater = 1e9;
    for (int i = 0; i < kDelays; ++i) test.world.delay.DelayCall(kLater, [] {});
    test.Tick(60);
  }

  template <class T>
  void Place(const std::string& role, int number, double z) {
    const auto object = MakeRef<T>(test.world);
    object->id = role + std::to_string(number);
    object->SetX(number * 40);
    object->SetZ(z);
    object->SetURL(role);
    test.world.scene.AddObject(object);
    test.Tick();
  }
};

// Nobody is hit and no action begins: they walk, stand or swing at the air.
void Quiet(benchmark::State& state) {
  BigFight fight;
  for (const auto& fighter : fight.fighters) {
    fighter->speed = 1e-6;
    fighter->MoveTo(fighter->place() + common::Vector{1000, 0, 0});
  }
  fight.test.Tick(60);
  const Allocations taken;
  for (auto _ : state) fight.test.world.scene.Tick();
  Tell(state, taken);
}
BENCHMARK(Quiet)->Unit(benchmark::kMicrosecond);

// Each strikes in each tick, and most of them hit somebody.
void AllStrike(benchmark::State& state) {
  BigFight fight;
  for (auto _ : state) {
    for (const auto& fighter : fight.fighters) {
      fighter->PlayAction("attack0", {.angle = 0, .beginFrame = 2, .force = true, .times = 0});
      fighter->StopX();
    }
    fight.test.world.scene.Tick();
  }
  state.counters["blows"] =
      benchmark::Counter(fight.fighters[0]->hitTimes(), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AllStrike)->Unit(benchmark::kMicrosecond);

// Ten monsters of a model that is there come at once, and go again.
void TenAppear(benchmark::State& state) {
  BigFight fight;
  for (auto _ : state) {
    std::vector<base::Ref<world::Monster>> wave;
    for (int i = 0; i < 10; ++i) {
      wave.push_back(MakeRef<world::Monster>(fight.test.world));
      wave.back()->id = "new" + std::to_string(i);
      wave.back()->SetURL("fighter");
      fight.test.world.scene.AddObject(wave.back());
    }
    fight.test.Tick(2);
    for (const auto& monster : wave) fight.test.world.scene.RemoveObject(std::string(monster->id));
  }
}
BENCHMARK(TenAppear)->Unit(benchmark::kMicrosecond);

}  // namespace
