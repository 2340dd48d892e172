// The hub at rest: a hero stands, the ring of cards does not move, the ticker has a line. And what
// it costs to draw it to its last pixel.
#include "bench/support/allocations.h"
#include "device/device.h"
#include "hub/hub.h"
#include "tests/support/whole_game.h"

namespace {

struct Home : WholeGame {
  hub::Hub hub{shell};

  Home() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    SignIn();
    Step(9 * 30);  // somebody has come, and the ring is dim
    driver.Picture();
  }
};

void Frame(benchmark::State& state) {
  Home home;
  const Allocations taken;
  for (auto _ : state) home.driver.Step();
  Tell(state, taken);
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond)->Iterations(60);

void Picture(benchmark::State& state) {
  Home home;
  const auto& layers = home.ground.device.layers;
  for (auto _ : state) home.driver.Picture();
  state.counters["drawCalls"] = layers.houseStelvo->drawCalls() + layers.stelvo->drawCalls() +
                                layers.classic->drawCalls() + layers.view->statistics.drawCalls;
}
BENCHMARK(Picture)->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
