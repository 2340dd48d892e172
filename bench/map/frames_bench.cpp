// A chapter that stands, two that follow a finger, the panel of a stage that opens for the second
// time, and the question which files of a thousand are missing.
#include "bench/support/allocations.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/patterns/base_ui.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "map/map_room.h"
#include "net/packs/web_res_loader.h"
#include "tests/support/whole_game.h"

namespace {

// Brings a complete game to its open map and times four things there: plain steps, a drag, opening
// a stage, and a lookup of missing files. The constructor does the long way outside the timed
// loops: it gives the safehouse an empty hub, signs in, switches to the map and waits for "1-1"
// before 60 more steps pass. Each benchmark builds its own map, so none inherits a pressed finger
// or an open panel from another.
struct OpenMap : WholeGame {
  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  map::MapRoom room{shell};

  OpenMap() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    SignIn();
    game.SetState(core::STATE_MAP);
    Until([this] { return Shows("1-1"); });
    Step(60);
    driver.Picture();
  }
  // Draws a picture first, so the count belongs to the map as the timed rounds left it.
  int drawCalls() {
    driver.Picture();
    return ground.device.layers.stelvo->drawCalls();
  }
};

void Rest(benchmark::State& state) {
  OpenMap map;
  const Allocations taken;
  for (auto _ : state) map.driver.Step();
  Tell(state, taken);
  state.counters["drawCalls"] = map.drawCalls();
}
BENCHMARK(Rest)->Unit(benchmark::kMicrosecond)->Iterations(60);

void Drag(benchmark::State& state) {
  OpenMap map;
  map.driver.Press({800, 300});
  map.driver.Move({600, 300});  // the neighbour is drawn
  map.Step(10);
  double x = 600;
  const Allocations taken;
  for (auto _ : state) {
    // The 60 rounds take x from 600 down to 480, so each step has a new finger position to handle.
    map.driver.Move({x -= 2, 300});
    map.driver.Step();
  }
  Tell(state, taken);
  state.counters["drawCalls"] = map.drawCalls();
}
BENCHMARK(Drag)->Unit(benchmark::kMicrosecond)->Iterations(60);

void OpenStage(benchmark::State& state) {
  OpenMap map;
  const auto open = [&] {
    map.driver.Tap({232, 478});
    map.driver.Step();
  };
  const auto close = [&] {
    map.Until([&] { return map.Shows("Btn_war"); }, 0.1);
    map.Step(20);
    map.driver.Tap({883, 39});
    map.Step(20);
  };
  // One untimed round, so that the costs of the very first opening stay out of the figures.
  open();
  close();
  for (auto _ : state) {
    open();
    state.PauseTiming();
    close();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenStage)->Unit(benchmark::kMillisecond)->Iterations(10);

void MissingOfAThousand(benchmark::State& state) {
  OpenMap map;
  base::Value table;
  // The keys are read straight after this call, so the callback has to run before it returns.
  map.game.GetConData({"resAll"},
                      [&](const auto&, const base::Value& tables) { table = tables[0]; });
  std::vector<std::string> files = table.keys();
  std::erase_if(files, [](const std::string& key) { return key.find('/') == key.npos; });
  // Repeats names from the front until there are 1000: with 300 names, the 301st is the first
  // again. An empty list stays empty instead of being indexed.
  for (std::size_t i = 0; files.size() < 1000 && !files.empty(); ++i) files.push_back(files[i]);
  for (auto _ : state) benchmark::DoNotOptimize(map.ground.webResources.getLoadQue(files));
}
BENCHMARK(MissingOfAThousand)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
