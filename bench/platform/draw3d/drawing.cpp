// What a picture of a big fight costs the processor outside of the graphics driver: 30 fighters of
// 50 joints and 3,000 triangles in the comic look, 60 pieces of scenery, and shadows. With hits, a
// white flash comes or goes on every fighter before each picture.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/render/piece_values.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/scene/view.h"
#include "tests/platform/draw3d/figure.h"

namespace {
std::atomic<std::size_t> allocations = 0;
}

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace platform::draw3d {
namespace {

using base::MakeRef;

class ComicFight {
 public:
  ComicFight() {
    light->castsShadows = true;
    view.camera()->z = -1000;
    const auto clips = MakeRef<ClipSet>();
    for (const Ref<Clip>& clip : figure.parts[0].clips) clips->Add(clip);
    for (int i = 0; i < 30; ++i) {
      const auto mesh = MakeRef<Mesh>(figure.parts[0].geometry, MakeMaterial());
      for (const auto& method : ToonLook()) mesh->material->Add(method);
      mesh->animator = MakeRef<Animator>(clips, figure.parts[0].skeleton);
      mesh->animator->automatic = false;
      mesh->animator->Play("bend");
      mesh->castsShadows = true;
      Place(mesh, i, 30);
      fighters.push_back(mesh);
    }
    const auto box = MakeRef<Geometry>(Box(50, 50, 50));
    for (int i = 0; i < 60; ++i) Place(MakeRef<Mesh>(box, MakeMaterial()), i, 60);
    flash->numbers.fill(1);
  }

  void Hit() {
    for (const Ref<Mesh>& fighter : fighters) {
      if (fighter->material->Has(flash)) {
        fighter->material->Remove(flash);
      } else {
        fighter->material->Add(flash);
      }
    }
  }
  void Picture() {
    view.BeginFrame();
    time += Clip::kFrameMs;
    for (const Ref<Mesh>& fighter : fighters) fighter->animator->SetTime(time);
    view.EndFrame();
    view.Show(sight, 0.5f);
    list.Build(sight);
    benchmark::DoNotOptimize(FrameShadows(sight, list));
    values.Write({}, list, sight);
  }

 private:
  Ref<Material> MakeMaterial() {
    auto material = MakeRef<Material>(0x808080);
    material->lightPicker = lights;
    material->shadow.light = light;
    return material;
  }
  void Place(const Ref<Mesh>& mesh, int i, int count) {
    mesh->SetPosition({float(i) * 1000 / float(count) - 500, 0, float(i % 7) * 50});
    view.scene->Add(mesh);
  }

  const Model figure = MakeFigure({.joints = 50, .boxes = 250, .frames = 30});
  const Ref<Light> light = MakeRef<Light>(Light::Kind::Direct);
  const Ref<LightPicker> lights = MakeRef<LightPicker>(std::vector{light});
  const Ref<ColorMatrix> flash = MakeRef<ColorMatrix>();
  std::vector<Ref<Mesh>> fighters;
  View view;
  Sight sight;
  DrawList list;
  PieceValues values;
  double time = 0;
};

void PictureOfAFight(benchmark::State& state) {
  const bool hits = state.range(0) != 0;
  ComicFight fight;
  for (int i = 0; i < 3; ++i) {
    fight.Hit();
    fight.Picture();
  }
  const std::size_t before = allocations;
  for (auto _ : state) {
    if (hits) fight.Hit();
    fight.Picture();
  }
  state.counters["allocations"] =
      benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PictureOfAFight)->ArgName("hits")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace platform::draw3d
