// What a fight costs the processor before anything is drawn: 30 fighters of 50 joints, 60 pieces of
// scenery and 300 billboards; and how long a big model keeps a worker busy.
#include <benchmark/benchmark.h>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/render/shape/outward.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/view/sight.h"
#include "platform/draw3d/view/view.h"
#include "tests/platform/draw3d/figure.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

// Times the 3D scene without a renderer, and the reading and outlining of a large model. Fight
// builds the scene once; Frame moves and turns the fighters and sets their clips, and Picture
// collects what the camera sees and bends the skins of the animated meshes. Picture needs no Frame
// of its own: called again with another blend, it shows the same frame at another moment, which
// the second benchmark measures. The model benchmarks prepare their input before the loop.
constexpr FigureSize kFighter{.joints = 50, .boxes = 250, .frames = 30};  // 3000 triangles

class Fight {
 public:
  Fight() {
    const Model figure = MakeFigure(kFighter);
    const ModelPart& part = figure.parts[0];
    const auto clips = MakeRef<ClipSet>();
    for (const Ref<Clip>& clip : part.clips) clips->Add(clip);
    const auto white = MakeRef<Material>(0xFFFFFF);
    for (int i = 0; i < 30; ++i) {
      // The holder carries place and turn while the mesh hangs below it, so a moving fighter also
      // makes the tree pass a changed position down to a child. Frame reaches it through parent().
      const auto holder = MakeRef<Node>();
      const auto mesh = MakeRef<Mesh>(part.geometry, white);
      mesh->animator = MakeRef<Animator>(clips, part.skeleton);
      mesh->animator->automatic = false;
      mesh->animator->Play("bend");
      holder->Add(mesh);
      Place(*holder, i, 30);
      fighters.push_back(mesh);
    }
    const auto box = MakeRef<Geometry>(Box(50, 50, 50));
    for (int i = 0; i < 60; ++i) Place(*MakeRef<Mesh>(box, white), i, 60);
    for (int i = 0; i < 300; ++i) Place(*MakeRef<Billboard>(white, 10, 10), i, 300);
    view.camera()->z = -1000;
  }

  void Frame() {
    view.BeginFrame();
    // Time starts over after 1000 ms. In the first half the fighters go one way, in the second
    // half back, so they stay near their places and in sight in long runs.
    time = std::fmod(time + Clip::kFrameMs, 1000);
    for (const Ref<Mesh>& fighter : fighters) {
      fighter->parent()->x += time < 500 ? 1 : -1;
      fighter->parent()->rotationY += 1;
      fighter->animator->SetTime(time);
    }
    view.EndFrame();
  }
  void Picture(float blend) {
    view.Show(sight, blend);
    for (const Sight::SeenMesh& seen : sight.meshes) {
      // Scenery has no animator and therefore no skin to bend.
      if (!seen.mesh->animator) continue;
      benchmark::DoNotOptimize(seen.mesh->animator->Skin(seen.blend).data());
    }
  }

  View view;
  Sight sight;

 private:
  void Place(Node& node, int i, int count) {
    node.SetPosition({float(i) * 1000 / float(count) - 500, 0, float(i % 7) * 50});
    // Takes a share in the node at once. Some callers pass a node held only by a temporary Ref,
    // which ends with their statement; the scene must own it by then.
    view.scene->Add(Ref<Node>(&node));
  }
  std::vector<Ref<Mesh>> fighters;
  double time = 0;
};

void FrameAndPicture(benchmark::State& state) {
  Fight fight;
  for (auto _ : state) {
    fight.Frame();
    fight.Picture(0.5f);
  }
  state.counters["meshes"] = double(fight.sight.meshes.size());
}
BENCHMARK(FrameAndPicture)->Unit(benchmark::kMicrosecond);

void SecondPictureOfAFrame(benchmark::State& state) {
  Fight fight;
  fight.Frame();
  float blend = 0;
  // Blend climbs 0.1, 0.2 and so on to about 0.9, then drops to 0, so no two pictures in a row ask
  // for the same skin.
  for (auto _ : state) fight.Picture(blend = blend < 0.9f ? blend + 0.1f : 0);
}
BENCHMARK(SecondPictureOfAFrame)->Unit(benchmark::kMicrosecond);

void ReadBigModel(benchmark::State& state) {
  // At 12 triangles a box, 2700 boxes make 32,400 triangles.
  Model model = MakeFigure({.joints = 50, .boxes = 2700, .frames = 10});
  for (int i = 0; i < 60; ++i) {
    model.parts[0].clips.push_back(MakeClip("clip" + std::to_string(i), {50, 1, 500}, true));
  }
  // Written once in memory, so the loop times the reading alone, without the disk and without
  // unpacking.
  const std::vector<std::uint8_t> file = WriteAd3(model, Packed::No);
  for (auto _ : state) benchmark::DoNotOptimize(ReadAd3(file));
  state.counters["MB"] = double(file.size()) / 1e6;
}
BENCHMARK(ReadBigModel)->Unit(benchmark::kMillisecond);

// Reckoned once for each shape, at its first draw: where the line round it goes.
void OutlineOfBigModel(benchmark::State& state) {
  const Model model = MakeFigure({.joints = 50, .boxes = 2700, .frames = 1});
  const Shape& shape = model.parts[0].geometry->shape();
  for (auto _ : state) benchmark::DoNotOptimize(OutwardOf(shape));
  state.counters["triangles"] = double(shape.indices.size()) / 3;
}
BENCHMARK(OutlineOfBigModel)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace platform::draw3d
