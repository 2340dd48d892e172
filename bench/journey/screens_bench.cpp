// What the whole program asks of a device, as a player goes through it: each screen at rest and
// while a finger moves on it, and the longest picture of each way. There are as many pictures as
// the program would draw on a display of 60 Hz. The graphics driver counts, too: it draws on the
// processor here.
//
//   Time      of the main thread
//   cores     that are busy: all threads, for a second of the game
//   pictures  that were drawn in such a second
//   picture   ms of all threads for one of them
//   longest   ms of the main thread for the dearest one, with all that happens since the one before
//   answers   of servers that were awaited one after another
//   MB        of memory at the end, the server's share included
//
// `bench_journey --screen=1920x1080` goes the same way on a larger screen.
#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

#include <cmath>
#include <cstdio>
#include <ctime>
#include <fstream>

#include "platform/app/picture/pace.h"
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

class Watched : public RoadPlayer {
 public:
  using RoadPlayer::RoadPlayer;

  // What it costs until `end`.
  template <class Way>
  void Measure(benchmark::State& state, Way way) {
    work_ = longest_ = 0;
    frames_ = drawn_ = 0;
    const int rounds = http->rounds;
    const double begin = Spent(CLOCK_PROCESS_CPUTIME_ID);
    last_ = Spent(CLOCK_THREAD_CPUTIME_ID);
    onFrame = [this] { Draw(); };
    const bool arrived = way();
    onFrame = nullptr;
    if (!arrived) state.SkipWithError("the way ends nowhere");
    const double all = Spent(CLOCK_PROCESS_CPUTIME_ID) - begin;
    const double seconds = double(frames_) / base::Frames::kRate;
    state.SetIterationTime(work_ / 1000);
    state.counters["cores"] = all / 1000 / seconds;
    state.counters["pictures"] = drawn_ / seconds;
    state.counters["picture"] = drawn_ ? all / drawn_ : 0;
    state.counters["longest"] = longest_;
    state.counters["answers"] = http->rounds - rounds;
    state.counters["MB"] = Megabytes();
  }

  // Two seconds in which nobody does anything; the program has seen that.
  bool Rest() {
    rests_ = true;
    Pause(60);
    rests_ = false;
    return true;
  }
  // Two seconds in which a finger goes to and fro.
  bool Stroke() {
    constexpr int kFrames = 60, kTurn = 15;
    constexpr double kX = 250, kY = 450, kStep = 8;
    driver.Press({kX, kY});
    for (int i = 1; i <= kFrames; ++i) {
      driver.Move({kX + kStep * std::abs((i + kTurn) % (2 * kTurn) - kTurn), kY});
      Pause(1);
    }
    driver.Release({kX + kStep * kTurn, kY});
    return true;
  }

 private:
  // All pictures until the next frame. One that takes long keeps the next one waiting.
  void Draw() {
    constexpr double kPictureMs = 1000.0 / 60, kLong = 1e6;
    const double end = driver.time.frames.nextDue();
    ++frames_;
    pace_.Adapt(kPictureMs, rests_ && !driver.app.loop.isWatched() ? kLong : 0);
    while (pace_.next() < end) {
      const double due = std::max(pace_.next(), driver.clock.now());
      const double begin = AloneMs();
      drawn_ += driver.app.loop.Draw(pace_.MomentAt(due));
      glFinish();
      pace_.Presented(due + AloneMs() - begin, false);
      const double now = Spent(CLOCK_THREAD_CPUTIME_ID), work = now - std::exchange(last_, now);
      longest_ = std::max(longest_, work);
      work_ += work;
    }
  }
  // How far the clock would be if nobody else used the machine: the driver shares its work out.
  static double AloneMs() {
    const double own = Spent(CLOCK_THREAD_CPUTIME_ID), all = Spent(CLOCK_PROCESS_CPUTIME_ID);
    return own + (all - own) / std::max(std::thread::hardware_concurrency(), 1u);
  }

  platform::app::Pace pace_;
  bool rests_ = false;
  double work_ = 0, longest_ = 0, last_ = 0;
  int frames_ = 0, drawn_ = 0;
};

platform::app::Size screen{1136, 640};

Watched& Player() {
  static Watched* player = [] {
    auto* made = new Watched(R"({"0":{"guideRemember":{"first":1}}})", screen);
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

void BothOf(const std::string& name) {
  Row("at rest: " + name, [] { return Player().Rest(); });
  Row("in use: " + name, [] { return Player().Stroke(); });
}

// The first press on the first level does something else.
bool OpenPause() {
  Watched& player = Player();
  const auto stage = player.program.fights.currentGame();
  for (int i = 0; i < 2 && !player.Shows("goon"); ++i) stage->BackKeyStop();
  return player.Shows("goon");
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
  BothOf("title");
  Row("title to house", [] { return Player().Begin(); });
  for (const Screen& screen : kScreens) {
    Row("first pictures: " + std::string(screen.name), [state = screen.state] {
      Player().program.game.SetState(state);
      Player().Pause(90);
      return true;
    });
    BothOf(screen.name);
  }
  Row("sign-out to title", [] {
    Player().program.game.RestartGame();
    return Player().AwaitState(core::STATE_LOGIN);
  });
  Row("title to house, known there", [] { return Player().Begin(); });
  Row("stage to first blow", [] { return Player().Fight(); });
  BothOf("fight");
  Row("a pause begins", [] {
    const bool isOpen = OpenPause();
    Player().Pause(300);
    return isOpen;
  });
  BothOf("pause");
  Row("the fight goes on", [] { return Player().Tap("goon"); });
  benchmark::RegisterBenchmark("ten fights", TenFights)->Iterations(1)->Unit(benchmark::kSecond);
}

}  // namespace

int main(int count, char** arguments) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  for (int i = 1; i < count; ++i) {
    std::sscanf(arguments[i], "--screen=%lfx%lf", &screen.width, &screen.height);
  }
  RegisterAll();
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
