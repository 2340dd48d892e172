// What the whole program asks of a device, as a player goes through it: each screen at rest, and
// the longest picture of each way. The graphics driver counts, too: it draws on the processor here.
//
//   work      ms of the main thread for a picture, with all that happens since the one before
//   longest   the dearest one
//   cpu       ms of all threads for a picture, or its omission
//   pictures  that were drawn, of the 60 of a second
//   answers   of servers that were awaited one after another
//   MB        of memory at the end, the server's share included
#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

#include <ctime>
#include <fstream>

#include "tests/journey/players/road_player.h"
#include "tests/journey/players/screens.h"

namespace {

double Spent(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

double Megabytes() {
  constexpr double kPagesOfOne = 256;
  double all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident / kPagesOfOne;
}

// Draws two pictures a frame, as a display of 60 Hz wants them.
class Watched : public RoadPlayer {
 public:
  using RoadPlayer::RoadPlayer;

  // What it costs until `end`.
  template <class Way>
  void Measure(benchmark::State& state, Way way) {
    work_ = longest_ = 0;
    pictures_ = drawn_ = 0;
    const int rounds = http->rounds;
    const double begin = Spent(CLOCK_PROCESS_CPUTIME_ID);
    last_ = Spent(CLOCK_THREAD_CPUTIME_ID);
    onFrame = [this] { Draw(); };
    const bool arrived = way();
    onFrame = nullptr;
    if (!arrived) state.SkipWithError("the way ends nowhere");
    const double all = Spent(CLOCK_PROCESS_CPUTIME_ID) - begin;
    state.SetIterationTime(work_ / 1000);
    state.counters["longest"] = longest_;
    state.counters["cpu"] = all / pictures_;
    state.counters["pictures"] = 60.0 * drawn_ / pictures_;
    state.counters["answers"] = http->rounds - rounds;
    state.counters["MB"] = Megabytes();
  }

 private:
  void Draw() {
    const double next = driver.time.frames.nextDue();
    for (const double blend : {0.5, 1.0}) {
      drawn_ += driver.app.loop.Draw(next - (1 - blend) * base::Frames::kFrameMs);
      glFinish();
      const double now = Spent(CLOCK_THREAD_CPUTIME_ID), work = now - std::exchange(last_, now);
      longest_ = std::max(longest_, work);
      work_ += work;
      ++pictures_;
    }
  }

  double work_ = 0, longest_ = 0, last_ = 0;
  int pictures_ = 0, drawn_ = 0;
};

Watched& Player() {
  static Watched* player = [] {
    auto* made = new Watched;
    made->driver.Picture();  // there is a window
    return made;
  }();
  return *player;
}

template <class Way>
void Row(const std::string& name, Way way) {
  benchmark::RegisterBenchmark(name.c_str(),
                               [way](benchmark::State& state) {
                                 for (auto _ : state) Player().Measure(state, way);
                               })
      ->Iterations(1)
      ->UseManualTime()
      ->Unit(benchmark::kMillisecond);
}

void Rest(const std::string& name) {
  Row("at rest: " + name, [] {
    Player().Pause(60);
    return true;
  });
}

// What they leave in memory; few of their pictures are drawn.
void TenFights(benchmark::State& state) {
  Watched& player = Player();
  for (auto _ : state) {
    for (int i = 0; i < 10; ++i) {
      const bool fights = player.program.fights.currentGame() || player.Fight();
      if (!fights) return state.SkipWithError("no fight");
      player.driver.Picture();
      const auto hero = player.program.fights.currentGame()->hero();
      hero->attack = hero->attackOrg = 1000;
      if (!player.Play() || !player.GoHome()) return state.SkipWithError("no way home");
      player.driver.Picture();
    }
  }
  state.counters["MB"] = Megabytes();
}

void RegisterAll() {
  Row("start to title", [] { return Player().AwaitState(core::STATE_LOGIN); });
  Row("the title appears", [] {
    Player().Pause(60);
    return true;
  });
  Rest("title");
  Row("title to house", [] { return Player().Begin(); });
  for (const Screen& screen : kScreens) {
    Row("first pictures: " + std::string(screen.name), [state = screen.state] {
      Player().program.game.SetState(state);
      Player().Pause(90);
      return true;
    });
    Rest(screen.name);
  }
  Row("sign-out to title", [] {
    Player().program.game.RestartGame();
    return Player().AwaitState(core::STATE_LOGIN);
  });
  Row("title to house, known there", [] { return Player().Begin(); });
  Row("stage to first blow", [] { return Player().Fight(); });
  Rest("fight");
  benchmark::RegisterBenchmark("ten fights", TenFights)->Iterations(1)->Unit(benchmark::kSecond);
}

}  // namespace

int main(int count, char** arguments) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  RegisterAll();
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
