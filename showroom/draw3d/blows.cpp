// The blows of a fighter, each in a row of moments around the one in which it lands, with the boxes
// of its role: red ones strike, green ones can be hit. All of them, or those that are named:
//
//   showroom blows hero0 --size 1200x1400 --picture blows.png
//   showroom blows boss1 K1 K2
#include <algorithm>

#include "base/codec/json.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/storage/files.h"
#include "showroom/draw3d/figures.h"
#include "showroom/page.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;
using base::Value;
using platform::draw2d::Stage2D;
using platform::draw2d::TextField;
namespace app = platform::app;

constexpr int kMoments[] = {-4, -2, 0, 1, 3, 7};  // frames around the blow
constexpr float kWide = 2, kHigh = 1.45f;         // a cell, in heights of the figure
constexpr std::uint32_t kStrikes = 0xF2545B, kCanBeHit = 0x2BC4B6;

// Rows are laid out first, in sizes of the figure, while they are counted. Only then can the
// camera be placed, and only after that the titles, which lie on a flat stage over the scene.
class BlowsPage : public base::Counted {
 public:
  explicit BlowsPage(app::Application& app)
      : figures_(app.time), names_(MakeRef<Stage2D>("names", app, app::PointerStep::MainStage)) {
    // The first word is the role, all others are names of actions. This is a copy, so that a
    // default can be put in.
    std::vector<std::string> words = app.device.facts.arguments;
    if (words.empty()) words = {"hero0"};
    Open(view_, app);
    app.loop.renderers.Insert(names_);
    view_->surfaceColor = 0x3E5C93;

    // The closing slash matters, as the folder is also searched for as a part of model paths:
    // without it hero1 would match hero10 too.
    const std::string folder = "res/world/role/" + words[0] + "/";
    const auto bytes = platform::storage::Files(app.time).Read(folder + "data");
    if (!bytes) throw std::runtime_error("there is no role " + words[0]);
    const Value role = base::ParseJson(bytes->view());
    const Ref<Mesh> figure = figures_.Make(figures_.Find(folder));
    // The unit of all distances here; it must be known before the first row is added.
    cell_ = role["fight"]["meshBound"]["height"].toNumber();
    for (const auto& [action, record] : role["baseAct"].entries()) {
      const std::string name(action);
      const bool isWanted = std::find(words.begin(), words.end(), name) != words.end();
      // A role without further words shows every action that has a blow.
      if (words.size() == 1 || isWanted) AddRow(*figure, name, record["show"]);
    }
    // Waits for the loop, as only now the number of rows is final. Six moments make it 12 heights
    // wide; three rows make it 4.35 high.
    LookAt({std::size(kMoments) * kWide * cell_, float(rows_) * kHigh * cell_});
  }

 private:
  // From so far away that all of it fits, nearly without perspective.
  void LookAt(Vec2 size) {
    const auto& camera = view_->camera();
    camera->lens = {.fieldOfView = 5, .near = 1000, .far = 200000};
    // Half the size divided by the slope of the view is the distance at which that side just fits.
    // The larger of the two distances is used, so both sides fit.
    const Vec2 away = size / 2.0f / camera->lens.slopes(camera->aspect);
    camera->SetPosition({size.x / 2, -size.y / 2, -std::max(away.x, away.y)});
    // Projecting depends on the camera, so titles wait in the scene's units until it stands.
    for (const auto& [text, place] : titles_) {
      const Projected at = view_->Project(place);
      text->SetPosition(at.x + 6, at.y + 4);
    }
  }

  // Blows that land more than once show the last time.
  void AddRow(const Mesh& figure, const std::string& action, const Value& frames) {
    int lands = -1;
    for (int i = 0; i < static_cast<int>(frames.size()); ++i) {
      if (frames[i]["fight"].has("attack_area")) lands = i;
    }
    // An action that never strikes gets no row, and rows_ stays as it is, so no gap is left.
    if (lands < 0) return;
    // Rows go down from 0 and the feet stand at nine tenths of each: the first floor is at -1.305
    // heights, the second at -2.755.
    const float floor = -(float(rows_) + 0.9f) * kHigh * cell_;
    AddTitle(action + " " + std::to_string(lands), {0, -float(rows_) * kHigh * cell_, 0});
    for (std::size_t i = 0; i < std::size(kMoments); ++i) {
      // Moments outside the action repeat its first or last frame. A blow at frame 2 of 10 shows
      // 0, 0, 2, 3, 5, 9.
      const int frame = std::clamp(lands + kMoments[i], 0, static_cast<int>(frames.size()) - 1);
      const Vec3 place((float(i) + 0.4f) * kWide * cell_, floor, 0);
      const auto copy = figure.Clone().as<Mesh>();
      copy->SetPosition(place);
      // The animator must not run on by itself, or the pose would leave the frame whose boxes are
      // drawn around it.
      copy->animator->automatic = false;
      copy->animator->Play(action);
      copy->animator->SetTime(frame * Clip::kFrameMs);
      view_->scene->Add(copy);
      const Value& fight = frames[frame]["fight"];
      AddBoxes(fight["defence_area"], place, kCanBeHit);
      AddBoxes(fight["attack_area"], place, kStrikes);
    }
    ++rows_;
  }

  void AddBoxes(const Value& areas, Vec3 place, std::uint32_t color) {
    for (const Value& area : areas.items()) {
      const auto number = [&](const char* key) { return static_cast<float>(area[key].toNumber()); };
      const Vec3 from(number("x"), number("y"), number("z"));
      const Vec3 size(number("width"), number("height"), number("depth"));
      // The boxes are given relative to the figure, with one corner and a size; moving the mesh to
      // the figure's place makes them fit.
      const auto box =
          MakeRef<Mesh>(MakeRef<Geometry>(Wire({from, from + size})), MakeRef<Material>(color));
      box->SetPosition(place);
      view_->scene->Add(box);
    }
  }

  void AddTitle(const std::string& title, Vec3 place) {
    const auto text = MakeRef<TextField>(200, 20, title, "", 13, 0xFFFFFF);
    text->SetAlign(platform::draw2d::HAlign::Left);
    names_->root->Add(text);
    titles_.emplace_back(text, place);
  }

  Figures figures_;
  const Ref<View> view_ = MakeRef<View>();
  const Ref<Stage2D> names_;
  std::vector<std::pair<Ref<TextField>, Vec3>> titles_;
  float cell_ = 0;
  // Also the index of the row being added, so it may grow only after the row is complete.
  int rows_ = 0;
};

const Page page("blows", "Where the blows of a fighter land",
                [](app::Application& app) { return MakeRef<BlowsPage>(app); });

}  // namespace
}  // namespace showroom
