// A frame of a film of 500 steps in which nothing falls due: 50 of them wait, 10 figures act. The
// longest frame of a fight into which a film breaks.
#include <chrono>

#include "bench/support/allocations.h"
#include "tests/cutscene/cinema.h"
#include "tests/cutscene/studio.h"

namespace {

void QuietFrame(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Studio studio;
  std::string steps = R"([{"id": 1, "action": "addSkip"})";
  const auto add = [&](int id, int previous, const std::string& rest) {
    steps += fmt::format(R"(,{{"id": {}, "idPrevType": {}, {}}})", id, previous, rest);
  };
  for (int i = 0; i < 50; ++i) add(100 + i, 1, R"("action": "timeDelay", "time": 1000000)");
  for (int i = 0; i < 10; ++i) {
    const std::string who = fmt::format(R"("roleID": "f{}")", i);
    add(200 + i, 1, R"("action": "addRoleAbsolute", "sourceName": "grunt", )" + who);
    add(300 + i, 200 + i,
        R"("action": "geDouRoleAction", "roleAction": "readySide", "time": -1, )" + who);
  }
  for (int i = 0; i < 430; ++i) add(1000 + i, 100 + i % 50, R"("action": "addSkip")");
  if (!studio.Play(steps + "]")) return state.SkipWithError("no film");
  studio.Step(90);
  const Allocations taken;
  for (auto _ : state) studio.driver.Step();
  Tell(state, taken);
}
BENCHMARK(QuietFrame)->Unit(benchmark::kMicrosecond);

// What is read and decoded beside the frames is waited for outside of them.
void LongestFrame(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  constexpr int kWholeFilm = 300;
  for (auto _ : state) {
    Cinema cinema;
    if (!cinema.SignIn() || !cinema.ReachThePier()) return state.SkipWithError("no fight");
    double longest = 0;  // seconds
    for (int i = 0; i < kWholeFilm; ++i) {
      cinema.driver.time.workers.Settle();
      const auto begin = std::chrono::steady_clock::now();
      cinema.driver.Step();
      const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
      longest = std::max(longest, passed.count());
    }
    state.SetIterationTime(longest);
  }
}
BENCHMARK(LongestFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
