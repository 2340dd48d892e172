// What each camera costs in a tick, over 30 fighters.
#include "bench/support/allocations.h"
#include "camera/camera.h"
#include "tests/support/fight/world.h"

namespace {

// Times Update() of the one camera that the name and config select, following a hero among 29
// monsters. The cameras are added to the world before SetCamera() picks one by name, and the
// target is set before the first update.
void Follow(benchmark::State& state, const char* name, const char* config) {
  TestWorld test;
  camera::AddCameras(test.world);
  const auto hero = test.Add<world::Master>("hero", "master", {0, 0, 300});
  hero->input()->Start();
  test.world.master = hero;
  for (int i = 1; i < 30; ++i) {
    test.Add<world::Monster>("m" + std::to_string(i), "monster", {i * 60.0, 0, i % 5 * 80.0});
  }
  test.world.scene.SetCamera(name, base::ParseJson(config));
  const auto camera = test.world.scene.camera().as<camera::Camera>();
  camera->SetTarget(hero.get());
  camera->SetMasterLook(1);
  const Allocations taken;
  double x = 0;
  // The target moves on by 10 in each pass, so the camera never gets the same point twice. After
  // 900 passes it has reached x 9000, the last point of kRail, and goes on beyond it.
  for (auto _ : state) camera->Update({x += 10, 0, 300}, true);
  Tell(state, taken);
}
constexpr const char* kDepths = R"({"minY":260,"maxY":360,"minZ":-620,"maxZ":-420,"minPlayerZ":100,
    "maxPlayerZ":500,"lookHeight":120})";
constexpr const char* kRail = R"({"pointArr":[{"x":0,"y":90,"z":200},{"x":1000,"y":90,"z":200},
    {"x":9000,"y":90,"z":0}]})";
BENCHMARK_CAPTURE(Follow, Camera, "Camera", kDepths);
BENCHMARK_CAPTURE(Follow, CameraFight, "CameraFight", "{}");
BENCHMARK_CAPTURE(Follow, CameraHeng, "CameraHeng", kRail);
BENCHMARK_CAPTURE(Follow, CameraPoint, "CameraPoint", "{}");
BENCHMARK_CAPTURE(Follow, CameraShoot, "CameraShoot", "{}");
BENCHMARK_CAPTURE(Follow, CameraWatch, "CameraWatch", "{}");

}  // namespace
