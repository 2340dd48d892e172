// Every clip of a figure in a row of eight phases, for a critical eye:
//
//   showroom clips role/hero0 --size 1040x1600 --picture clips.png
#include <cmath>

#include "platform/draw3d/model/animator.h"
#include "showroom/figures.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;

constexpr int kPhases = 8;
constexpr float kRoom = 1.35f;  // a cell, in heights of the figure
constexpr float kLens = 5;      // nearly without perspective

class ClipsPage : public base::Counted {
 public:
  explicit ClipsPage(platform::app::Application& app) : figures_(app.time) {
    const std::vector<std::string>& words = app.device.facts.arguments;
    Open(view_, app);
    view_->surfaceColor = 0x3E5C93;

    const Ref<Mesh> figure = figures_.Make(figures_.Find(words.empty() ? "hero0" : words[0]));
    if (!figure->animator) return;
    const float cell = figure->bounds().max.y * kRoom;
    int row = 0;
    for (const Ref<Clip>& clip : figure->animator->clips->clips())
      AddRow(*figure, *clip, cell, row++);

    // The camera stands so far away that all of them fit.
    const auto& camera = view_->camera();
    camera->lens = {.fieldOfView = kLens, .near = 1000, .far = 100000};
    const Vec2 size(cell * kPhases, cell * static_cast<float>(row));
    const Vec2 away = size / 2.0f / camera->lens.slopes(camera->aspect);
    camera->SetPosition({size.x / 2, -size.y / 2, -std::max(away.x, away.y)});
  }

 private:
  void AddRow(const Mesh& figure, const Clip& clip, float cell, int row) {
    for (int phase = 0; phase < kPhases; ++phase) {
      const auto copy = figure.Clone().as<Mesh>();
      copy->SetPosition({cell * (float(phase) + 0.5f), -cell * (float(row) + 0.9f), 0});
      copy->animator->automatic = false;
      copy->animator->Play(clip.name);
      const int last = clip.looping ? clip.frames : clip.frames - 1;
      const int steps = clip.looping ? kPhases : kPhases - 1;
      copy->animator->SetTime(last * phase / steps * Clip::kFrameMs);
      view_->scene->Add(copy);
    }
  }

  Figures figures_;
  const Ref<View> view_ = MakeRef<View>();
};

const Page page("clips", "All clips of a figure in rows of pictures",
                [](platform::app::Application& app) { return MakeRef<ClipsPage>(app); });

}  // namespace
}  // namespace showroom
