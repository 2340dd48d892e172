// A frame of a film of 500 steps in which nothing falls due: 50 of them wait, 10 figures act.
#include "bench/support/allocations.h"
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
    add(300 + i, 200 + i, R"("action": "geDouRoleAction", "roleAction": "readySide", "time": -1, )" + who);
  }
  for (int i = 0; i < 430; ++i) add(1000 + i, 100 + i % 50, R"("action": "addSkip")");
  if (!studio.Play(steps + "]")) return state.SkipWithError("no film");
  studio.Step(90);
  const Allocations taken;
  for (auto _ : state) studio.driver.Step();
  Tell(state, taken);
}
BENCHMARK(QuietFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
