// A video of 1280 x 720 pictures, 30 a second: what it costs the frames, and how much faster than
// needed it is decoded beside them.
#include <chrono>
#include <fstream>

#include "bench/support/allocations.h"
#include "platform/app/driver.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/media/video/video.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"
#include "tests/support/media/flash_video.h"
#include "tests/support/temporary.h"

namespace platform::media {
namespace {

double Ms(std::chrono::steady_clock::duration time) {
  return std::chrono::duration<double, std::milli>(time).count();
}

// Each round is one frame with its picture on the screen. "longest" is what the longest frame took
// on the main thread, "beside" what the workers needed for a picture, both in ms.
void Playing(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  const Temporary folder;
  const std::string place = folder.path("film.avi");
  const FlashVideo film{.width = 1280, .height = 720, .pictures = 3000};
  std::ofstream(place, std::ios::binary) << film.File()->view();

  app::Driver driver;
  storage::Files files(driver.time);
  const auto http = net::OpenHttp(driver.time, files);
  Mixer mixer(driver.time, *http, Mixer::Output::Clock);
  const auto stage =
      base::MakeRef<draw2d::Stage2D>("main", driver.app, app::PointerStep::MainStage);
  driver.app.loop.renderers.Insert(stage);
  const auto video = base::MakeRef<Video>(driver.time, mixer, place, base::Callback<>());
  const auto image = base::MakeRef<draw2d::Image>(video->texture);
  image->SetWidth(1136);
  image->SetHeight(640);
  stage->root->Add(image);
  driver.time.workers.Settle();
  driver.Picture();

  double longest = 0, beside = 0;
  const Allocations taken;
  for (auto _ : state) {
    const auto begin = Clock::now();
    driver.Step();
    stage->Prepare(1);
    stage->Draw();
    const auto drawn = Clock::now();
    driver.time.workers.Settle();
    state.SetIterationTime(Ms(drawn - begin) / 1000);
    longest = std::max(longest, Ms(drawn - begin));
    beside += Ms(Clock::now() - drawn);
  }
  Tell(state, taken);
  state.counters["longest"] = longest;
  state.counters["beside"] = benchmark::Counter(beside, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Playing)->Iterations(300)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace platform::media
