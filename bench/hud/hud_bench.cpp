// A tick of the HUD while two blows land in each: numbers, lights, combo, a boss's bars, two times that
// run. And what it all costs to draw.
#include "bench/support/allocations.h"
#include "hud/parts/fight_hud.h"
#include "tests/hud/hud_game.h"

namespace {

using base::Value;

void Tick(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  HudGame game;
  if (!game.SignIn() || !game.Enter("practice")) return state.SkipWithError("no fight");
  auto& stage = *game.fights.currentGame();
  const auto hud = base::MakeRef<hud::FightHud>(
      game.maker, stage, nullptr,
      hud::AutoFight::Options{.hero = [&stage] { return stage.hero(); },
                              .ownsPress = [] { return true; }});
  hud->ShowBossLife(game.hero());
  hud->timerShow->Show(1e6);
  hud->startTimer->Show(1e6);
  int blows = 0;
  const auto tick = [&] {
    for (int i = 0; i < 2; ++i) {
      ++blows;
      hud->numbers.Create(hud::FloatingDigits::Hurt, -20 - blows % 80, {400.0 + blows % 200, 300});
      for (int light = 0; light < 3; ++light) hud->powerPoints.CreatePowerPoint(game.hero());
    }
    hud->combo->SetComboHit(blows % 900);
    hud->SetScore(blows * 50);
    hud->life->SetPercent(blows % 100 / 100.0);
    hud->Tick(stage);
  };
  for (int i = 0; i < 3000; ++i) tick();
  const Allocations taken;
  for (auto _ : state) tick();
  Tell(state, taken);

  const auto calls = [&] {
    game.driver.Step();
    game.driver.Picture();
    return game.ground.device.layers.stelvo->drawCalls();
  };
  const int shown = calls();
  stage.contain->SetVisible(false);
  state.counters["calls"] = shown - calls();
}
BENCHMARK(Tick)->Unit(benchmark::kMicrosecond);

// From the order of a fight to its first blow, with all files at hand.
void LoadLevel(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  HudGame game;
  if (!game.SignIn()) return state.SkipWithError("nobody is signed in");
  for (auto _ : state) {
    if (!game.Enter("level3")) return state.SkipWithError("no fight");
    state.PauseTiming();
    game.fights.world.Empty();
    state.ResumeTiming();
  }
}
BENCHMARK(LoadLevel)->Unit(benchmark::kMillisecond);

// A frame of a fight in which opponents think, walk and strike.
void Fight(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  HudGame game;
  if (!game.SignIn() || !game.Enter("level3")) return state.SkipWithError("no fight");
  for (int i = 0; i < 300; ++i) game.driver.Step();
  const Allocations taken;
  for (auto _ : state) game.driver.Step();
  Tell(state, taken);
}
BENCHMARK(Fight)->Unit(benchmark::kMicrosecond)->Iterations(600);

}  // namespace
