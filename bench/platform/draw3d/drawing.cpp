// What a picture of a big fight costs the processor outside of the graphics driver: 30 fighters of
// 50 joints and 3,000 triangles in the comic look, 60 pieces of scenery, 300 billboards, and
// shadows. With hits, a white flash comes or goes on every fighter before each picture; with sparks,
// 4,000 particles in 40 layers fly between them.
#include "bench/support/allocations.h"
#include "platform/app/driver.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/render/pieces/particle_rows.h"
#include "platform/draw3d/render/pieces/piece_values.h"
#include "platform/draw3d/render/scene_renderer.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/view/view.h"
#include "tests/platform/draw3d/figure.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

// Sets up a large 3D fight and times its pictures, once only as far as the lists a renderer would
// need and once through to the graphics. Advance plays one frame: it sets the fighters' clips to
// the new time between BeginFrame and EndFrame. Picture calls Advance, then fills the sight from
// the view, the draw list from the sight, and rows, shadows and values from those two, so the
// order of these calls matters. The drawn benchmark calls Advance alone and leaves the rest to a
// SceneRenderer.
class ComicFight {
 public:
  const Ref<View> view = MakeRef<View>();

  explicit ComicFight(bool sparks = false) {
    light->castsShadows = true;
    view->camera()->z = -1000;
    const auto clips = MakeRef<ClipSet>();
    for (const Ref<Clip>& clip : figure.parts[0].clips) clips->Add(clip);
    for (int i = 0; i < 30; ++i) {
      // The fighters share one geometry, but each has its own material, because Hit adds and
      // removes a method on it.
      const auto mesh = MakeRef<Mesh>(figure.parts[0].geometry, MakeMaterial());
      for (const auto& method : ToonLook()) mesh->material->Add(method);
      mesh->animator = MakeRef<Animator>(clips, figure.parts[0].skeleton);
      // Advance sets the time of each fighter by hand, so the clips move by exactly one frame for
      // each picture.
      mesh->animator->automatic = false;
      mesh->animator->Play("bend");
      mesh->castsShadows = true;
      Place(mesh, i, 30);
      fighters.push_back(mesh);
    }
    const auto box = MakeRef<Geometry>(Box(50, 50, 50));
    for (int i = 0; i < 60; ++i) Place(MakeRef<Mesh>(box, MakeMaterial()), i, 60);
    const auto spark = MakeRef<Material>(0xFFFFFF);
    for (int i = 0; i < 300; ++i) Place(MakeRef<Billboard>(spark, 10, 10), i, 300);
    flash->numbers.fill(1);
    if (sparks) AddSparks();
  }

  // Turns the flash on or off for every fighter. One and the same matrix goes into all 30
  // materials, and Has decides the direction, so a material doesn't get it twice.
  void Hit() {
    for (const Ref<Mesh>& fighter : fighters) {
      if (fighter->material->Has(flash)) {
        fighter->material->Remove(flash);
      } else {
        fighter->material->Add(flash);
      }
    }
  }
  void Advance() {
    view->BeginFrame();
    time += Clip::kFrameMs;
    for (const Ref<Mesh>& fighter : fighters) fighter->animator->SetTime(time);
    view->EndFrame();
  }
  void Picture() {
    Advance();
    view->Show(sight, 0.5f);
    list.Build(sight);
    // The rows live on from picture to picture and take in two lists, so they are emptied once,
    // ahead of both.
    rows.Clear();
    for (auto* pieces : {&list.blended, &list.topmost}) rows.Join(*pieces, sight);
    benchmark::DoNotOptimize(FrameShadows(sight, list));
    values.Write({}, list, sight);
  }

 private:
  // As a heavy blow throws them.
  void AddSparks() {
    using namespace particles;
    constexpr int kLayers = 40, kEach = 100;
    const auto material = MakeRef<Material>(0xFFC060);
    material->alphaBlending = true;
    const auto clock = MakeRef<ParticleClock>();
    for (int i = 0; i < kLayers; ++i) {
      std::vector<Vec4> ways;
      for (int k = 0; k < kEach; ++k) {
        // One velocity for each particle, on a circle of radius 80 with a depth of 0 to 8:
        // particle 0 flies along 80, 0, 0. The number of entries matches the count given to the
        // layer.
        ways.emplace_back(std::cos(float(k)) * 80, std::sin(float(k)) * 80, k % 9, 0);
      }
      ParticleLayer::Parts parts{.shape = Plane(6, 6, PlaneStands::Yes), .count = kEach};
      // Looping keeps the particles in flight; with a duration of 1 and no loop they would run out
      // while the benchmark is still measuring.
      parts.times = {.duration = Spread(Vec4(1)), .usesDuration = true, .usesLooping = true};
      parts.nodes = {Velocity{Spread(std::move(ways))}, Acceleration{Spread(Vec4(0, -90, 0, 0))},
                     Scale{.scale = Spread(Vec4(1, 0.2f, 0, 0))}, RotateToHeading{},
                     particles::Billboard{}};
      const auto mesh =
          MakeRef<ParticleMesh>(MakeRef<ParticleLayer>(std::move(parts)), material, clock);
      mesh->isShowAll = true;
      Place(mesh, i, kLayers);
    }
    // All 40 layers share this clock, so one start sets them off together.
    clock->Start();
  }
  Ref<Material> MakeMaterial() {
    auto material = MakeRef<Material>(0x808080);
    material->lightPicker = lights;
    material->shadow.light = light;
    return material;
  }
  void Place(const Ref<Node>& node, int i, int count) {
    // Spreads the nodes evenly from -500 on, in rows of depth 0 to 300. Of 30 fighters the first
    // stands at -500 and the last at about 467.
    node->SetPosition({float(i) * 1000 / float(count) - 500, 0, float(i % 7) * 50});
    view->scene->Add(node);
  }

  const Model figure = MakeFigure({.joints = 50, .boxes = 250, .frames = 30});
  const Ref<Light> light = MakeRef<Light>(Light::Kind::Direct);
  // Built from the light above, so it has to stay declared after it: members are made in the order
  // of their declaration.
  const Ref<LightPicker> lights = MakeRef<LightPicker>(std::vector{light});
  const Ref<ColorMatrix> flash = MakeRef<ColorMatrix>();
  std::vector<Ref<Mesh>> fighters;
  Sight sight;
  DrawList list;
  ParticleRows rows;
  PieceValues values;
  double time = 0;
};

void PictureOfAFight(benchmark::State& state) {
  const bool hits = state.range(0) != 0;
  ComicFight fight(state.range(1) != 0);
  // Three hits turn the flash on, off and on again, so both looks have been through a picture
  // before the measuring starts. Without hits, the timed fighters therefore keep the flash on.
  for (int i = 0; i < 3; ++i) {
    fight.Hit();
    fight.Picture();
  }
  const Allocations taken;
  for (auto _ : state) {
    if (hits) fight.Hit();
    fight.Picture();
  }
  Tell(state, taken);
}
BENCHMARK(PictureOfAFight)
    ->ArgNames({"hits", "sparks"})
    ->Args({0, 0})
    ->Args({1, 0})
    ->Args({0, 1})
    ->Unit(benchmark::kMicrosecond);

// The whole way to the pixels, driver included.
void DrawnPictureOfAFight(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  app::Driver driver;
  ComicFight fight(state.range(0) != 0);
  fight.view->SetArea({0, 0, 1136, 640});
  // Set before the first drawing, so that what the blur needs at first use falls into the untimed
  // rounds.
  if (state.range(1) != 0) fight.view->filters = {MakeRef<RadialBlurFilter>()};
  driver.app.loop.renderers.Insert(MakeRef<SceneRenderer>(fight.view, driver.app));
  driver.Step();
  const auto draw = [&] {
    // Only the fight moves on here, not the driver's own step, so a round holds one frame of the
    // clips and one drawing.
    fight.Advance();
    driver.app.graphics.BindTarget();
    driver.app.loop.DrawNewest();
  };
  driver.Picture();
  for (int i = 0; i < 3; ++i) draw();
  const Allocations taken;
  for (auto _ : state) draw();
  Tell(state, taken);
  state.counters["calls"] = fight.view->statistics.drawCalls;
}
BENCHMARK(DrawnPictureOfAFight)
    ->ArgNames({"sparks", "blur"})
    ->Args({0, 0})
    ->Args({1, 0})
    ->Args({0, 1})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace platform::draw3d
