// The clips of a figure, each in a row of eight phases, for a critical eye; all of them, or those
// that are named:
//
//   showroom clips role/hero0 --size 1040x1600 --picture clips.png
//   showroom clips role/hero0 run hit
#include <algorithm>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/draw3d/model/animator.h"
#include "showroom/draw3d/figures.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;
using platform::draw2d::Stage2D;
using platform::draw2d::TextField;
namespace app = platform::app;

constexpr int kPhases = 8, kCells = 1 + kPhases;  // in a row; the name comes first
constexpr float kRoom = 1.35f;                    // a cell, in heights of the figure
constexpr float kLens = 5;                        // nearly without perspective

// One row for each clip, below and beside one another so that all are as big as possible.
struct Grid {
  Grid(int count, float aspect) {
    const auto cellOf = [&](int blocks) {
      return std::min(aspect / float(blocks * kCells), 1 / float((count + blocks - 1) / blocks));
    };
    while (cellOf(blocks + 1) > cellOf(blocks)) ++blocks;
    rows = (count + blocks - 1) / blocks;
  }
  Vec2 size() const { return {blocks * kCells, rows}; }
  Vec2 corner(int row) const { return {row / rows * kCells, row % rows}; }

  int blocks = 1, rows;
};

class ClipsPage : public base::Counted {
 public:
  explicit ClipsPage(platform::app::Application& app)
      : figures_(app.time), names_(MakeRef<Stage2D>("names", app, app::PointerStep::MainStage)) {
    const std::vector<std::string>& words = app.device.facts.arguments;
    Open(view_, app);
    app.loop.renderers.Insert(names_);
    view_->surfaceColor = 0x3E5C93;

    const Ref<Mesh> figure = figures_.Make(figures_.Find(words.empty() ? "hero0" : words[0]));
    if (!figure->animator) return;
    std::vector<Ref<Clip>> clips = figure->animator->clips->clips();
    std::erase_if(clips, [&](const Ref<Clip>& clip) {
      return words.size() > 1 &&
             std::find(words.begin() + 1, words.end(), clip->name) == words.end();
    });
    if (clips.empty()) return;
    const Grid grid(static_cast<int>(clips.size()), view_->camera()->aspect);
    cell_ = figure->bounds().max.y * kRoom;
    LookAt(grid.size() * cell_);
    for (int i = 0; i < static_cast<int>(clips.size()); ++i) {
      AddRow(*figure, *clips[i], grid.corner(i) * cell_);
    }
  }

 private:
  // From so far away that all of it fits.
  void LookAt(Vec2 size) {
    const auto& camera = view_->camera();
    camera->lens = {.fieldOfView = kLens, .near = 1000, .far = 100000};
    const Vec2 away = size / 2.0f / camera->lens.slopes(camera->aspect);
    camera->SetPosition({size.x / 2, -size.y / 2, -std::max(away.x, away.y)});
  }

  void AddRow(const Mesh& figure, const Clip& clip, Vec2 corner) {
    AddName(clip.name, corner);
    for (int phase = 0; phase < kPhases; ++phase) {
      const auto copy = figure.Clone().as<Mesh>();
      copy->SetPosition({corner.x + cell_ * (float(phase) + 1.5f), -corner.y - cell_ * 0.9f, 0});
      copy->animator->automatic = false;
      copy->animator->Play(clip.name);
      const int last = clip.looping ? clip.frames : clip.frames - 1;
      const int steps = clip.looping ? kPhases : kPhases - 1;
      copy->animator->SetTime(last * phase / steps * Clip::kFrameMs);
      view_->scene->Add(copy);
    }
  }
  void AddName(const std::string& name, Vec2 corner) {
    const Projected place = view_->Project({corner.x, -corner.y - cell_ / 2, 0});
    const auto text = MakeRef<TextField>(200, 20, name, "", 12, 0xFFFFFF);
    text->SetAlign(platform::draw2d::HAlign::Left);
    text->SetPosition(place.x + 8, place.y - 10);
    names_->root->Add(text);
  }

  Figures figures_;
  const Ref<View> view_ = MakeRef<View>();
  const Ref<Stage2D> names_;
  float cell_ = 0;
};

const Page page("clips", "All clips of a figure in rows of pictures",
                [](platform::app::Application& app) { return MakeRef<ClipsPage>(app); });

}  // namespace
}  // namespace showroom
