// One model under the lamp. Drag to turn it, zoom with the wheel; the list switches clips, methods,
// light and shadow. Words behind the page's name choose a model, a clip and the view:
//
//   showroom model role/hero0 run 20     pan in degrees
#include <algorithm>
#include <cstdlib>

#include "base/events/guarded.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/draw3d/view/orbit_controller.h"
#include "showroom/draw3d/figures.h"
#include "showroom/page.h"
#include "showroom/switches.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;
namespace app = platform::app;

// Shows one model at a time on a wide ground and lets the pointer, the wheel and a list of
// switches change how it is seen. Show builds the mesh, swaps it into the scene, frames it with
// the orbit camera and puts the chosen methods on its own new material. The methods live as long
// as the page, so they and their on or off state pass from model to model. Dragging changes the
// angles only; what depends on the distance is kept in line by Zoom. The switches are added last,
// since their callbacks read the mesh and the file name that Show sets.
constexpr std::uint32_t kBack = 0x3E5C93, kGround = 0x365286, kWall = 0x24365C;

// What can be put on a material, one at a time.
struct Look {
  char key;
  std::string label;
  Ref<Method> method;
  bool on;
};

// Bright above, dark below, with a window.
Ref<platform::draw2d::Texture> Surroundings() {
  constexpr int kSide = 64;
  auto sky = MakeRef<platform::draw2d::Bitmap>(kSide, kSide);
  for (int y = 0; y < kSide; ++y) {
    // One grey for each row: 208 at the top falls to 177 in row 31, then drops to 64 in row 32 and
    // ends at 49. The factor 0x10101 copies the grey into red, green and blue.
    const std::uint32_t grey = y < kSide / 2 ? 0xD0 - y : 0x50 - y / 2;
    sky->Fill({0, double(y), kSide, 1}, 0xFF000000 | grey * 0x10101);
  }
  sky->Fill({12, 8, 16, 16}, 0xFFFFFFFF);
  return platform::draw2d::Texture::Make(sky);
}

// The outline comes from the caller, because the page keeps hold of it to switch its inner lines;
// the other methods are reached through the list alone.
std::vector<Look> AllLooks(const Ref<Outline>& outline) {
  auto flash = MakeRef<ColorMatrix>();
  flash->numbers.fill(1);
  auto red = MakeRef<ColorTransform>();
  red->factors = {1, 0.4f, 0.4f, 1};
  auto fog = MakeRef<Fog>();
  fog->minDistance = 100;
  fog->maxDistance = 600;
  fog->fogColor = kBack;
  auto mirror = MakeRef<EnvironmentMap>(Surroundings());
  mirror->alpha = 0.5f;
  return {{'1', "light in steps", MakeRef<CelDiffuse>(), true},
          {'2', "highlights at the rim", MakeRef<FresnelSpecular>(), true},
          {'3', "outline", outline, true},
          {'4', "x-ray", MakeRef<XRay>(), false},
          {'5', "white flash", flash, false},
          {'6', "red tint", red, false},
          {'7', "fog", fog, false},
          {'8', "mirror", mirror, false},
          {'9', "mirror at the rim", MakeRef<FresnelEnvironmentMap>(Surroundings()), false}};
}

class ModelPage : public base::Counted {
 public:
  explicit ModelPage(app::Application& app) : app_(app), figures_(app.time) {
    view_->surfaceColor = kBack;
    view_->camera()->lens = {.fieldOfView = 40, .near = 20};
    Open(view_, app);
    AddSurroundings();
    ListenToPointer();

    // Show has to come first: it makes the mesh and starts the first clip, which the second word
    // then replaces. With "role/hero0 run 20" the model plays "run" at a pan of 20. A third word
    // that is no number gives 0.
    const std::vector<std::string>& words = app.device.facts.arguments;
    Show(figures_.Find(words.empty() ? "hero0" : words[0]));
    if (words.size() > 1) Play(words[1]);
    if (words.size() > 2) orbit_.SetPanAngle(std::strtof(words[2].c_str(), nullptr));
    AddSwitches();
  }

 private:
  void AddSurroundings() {
    ground_->material->lightPicker = figures_.lights();
    ground_->material->specular = 0;
    ground_->material->shadow.light = figures_.light();
    ground_->material->Add(haze_);
    // The colour of the view's background, so that the far ground melts into it.
    haze_->fogColor = kBack;
    wall_->SetPosition({0, 20, -60});
    wall_->visible = false;
    view_->scene->Add(ground_);
    view_->scene->Add(wall_);
  }

  void ListenToPointer() {
    scope_.Own(app_.pointers.Listen(app::PointerStep::HouseStage,
                                    {this, [this](app::PointerEvent& event) { Drag(event); }}));
    scope_.Own(app_.pointers.Listen("wheel", {this, [this](base::Event& event) {
                                                Zoom(event.data.toNumber() > 0 ? 0.9f : 1.1f);
                                              }}));
  }
  // Turns by the way covered since the last event: 100 to the right add 50 degrees of pan, 100
  // down add 30 of tilt, which is held between -10 and 89.
  void Drag(const app::PointerEvent& event) {
    if (event.phase == app::PointerPhase::Moved) {
      const auto right = static_cast<float>(event.surface.x - last_.x);
      const auto down = static_cast<float>(event.surface.y - last_.y);
      orbit_.SetPanAngle(orbit_.panAngle() + right * 0.5f);
      orbit_.SetTiltAngle(std::clamp(orbit_.tiltAngle() + down * 0.3f, -10.0f, 89.0f));
    }
    // Kept in every phase, so that the first move after a press is measured from the press and not
    // from the end of the drag before.
    last_ = event.surface;
  }
  // A factor of 1 leaves a distance of 60 or more as it is and only fits the far plane and the
  // haze to it. From 300, a factor of 0.9 gives 270: the far plane moves to 5400 and the ground
  // fades between 270 and 810.
  void Zoom(float factor) {
    orbit_.SetDistance(std::max(orbit_.distance() * factor, 60.0f));
    view_->camera()->lens.far = 20 * orbit_.distance();  // shadows reach a tenth of it
    haze_->minDistance = orbit_.distance();
    haze_->maxDistance = 3 * orbit_.distance();
  }

  void Show(const std::string& file) {
    file_ = file;
    // Make may throw, so it runs before the scene is touched and the old model stays in place. By
    // then file_ names the new file, so the next NextModel goes on from a broken one instead of
    // trying it again.
    const Ref<Mesh> next = figures_.Make(file);
    view_->scene->Remove(mesh_);
    view_->scene->Add(next);
    mesh_ = next;
    Bounds bounds = mesh_->bounds();
    for (const auto& part : mesh_->children()) {
      const Bounds more = part.as<Mesh>()->bounds();
      bounds.Add(more.min);
      bounds.Add(more.max);
    }
    orbit_.SetLookAt(bounds.center());
    // One and a half diagonals away: a size of 60, 120, 40 has a diagonal of 140 and gives 210.
    // Very small models are moved out to 60 by the Zoom that follows.
    orbit_.SetDistance(glm::length(bounds.size()) * 1.5f);
    Zoom(1);
    if (mesh_->animator) Play(mesh_->animator->clips->clips().front()->name);
    // The material is new with each model, so the looks that are on have to be put on again.
    for (const Look& look : looks_) Wear(look);
  }
  void Wear(const Look& look) {
    look.on ? mesh_->material->Add(look.method) : mesh_->material->Remove(look.method);
  }
  void Play(const std::string& clip) {
    if (mesh_->animator) mesh_->animator->Play(clip);
  }

  // After the last file comes the first again. file_ is taken from this same list, so the search
  // finds it and at + 1 is at most the end.
  void NextModel() {
    const auto& files = figures_.files();
    const auto at = std::find(files.begin(), files.end(), file_);
    base::Guarded("model", [&] { Show(at + 1 < files.end() ? at[1] : files.front()); });
  }
  std::string clip() const { return mesh_->animator ? mesh_->animator->clip()->name : "none"; }
  void NextClip() {
    if (!mesh_->animator) return;
    const auto& clips = mesh_->animator->clips->clips();
    const auto at = std::find(clips.begin(), clips.end(), mesh_->animator->clip());
    Play((at + 1 < clips.end() ? at[1] : clips.front())->name);
  }

  void AddSwitches() {
    switches_ = MakeRef<Switches>(app_);
    switches_->Add(
        'M', "model", [this] { return file_; }, [this] { NextModel(); });
    switches_->Add(
        'C', "clip", [this] { return clip(); }, [this] { NextClip(); });
    switches_->Add('P', "slow", slow_, [this] {
      if (mesh_->animator) mesh_->animator->speed = slow_ ? 0.1 : 1;
    });
    // The callbacks keep references to the elements, so looks_ must not grow or shrink once the
    // switches exist.
    for (Look& look : looks_) {
      switches_->Add(look.key, look.label, look.on, [this, &look] { Wear(look); });
    }
    switches_->Add('I', "inner lines", outline_->showInner);
    switches_->Add('L', "light", lit_,
                   [this] { mesh_->material->lightPicker = lit_ ? figures_.lights() : nullptr; });
    switches_->Add('S', "shadow", figures_.light()->castsShadows);
    switches_->Add('W', "wall", wall_->visible);
    switches_->Add('B', "bounds", bounds_, [this] { mesh_->showBounds = bounds_; });
  }

  app::Application& app_;
  base::Scope scope_;
  Figures figures_;
  // Members are made in the order in which they stand here: view_ has to come before orbit_, which
  // takes its camera, and outline_ before looks_, which holds it.
  const Ref<View> view_ = MakeRef<View>();
  OrbitController orbit_{view_->camera(), 150, 12, 300};
  const Ref<Mesh> ground_ =
      MakeRef<Mesh>(MakeRef<Geometry>(Plane(9000, 9000)), MakeRef<Material>(kGround));
  const Ref<Fog> haze_ = MakeRef<Fog>();  // the ground has no end
  const Ref<Mesh> wall_ =
      MakeRef<Mesh>(MakeRef<Geometry>(Box(60, 40, 4)), MakeRef<Material>(kWall));
  Ref<Mesh> mesh_;
  std::string file_;
  const Ref<Outline> outline_ = MakeRef<Outline>(Figures::kInk);
  std::vector<Look> looks_ = AllLooks(outline_);
  bool slow_ = false, lit_ = true, bounds_ = false;
  app::SurfacePoint last_;
  Ref<Switches> switches_;
};

const Page page("model", "A model to turn, with all its clips and methods",
                [](app::Application& app) { return MakeRef<ModelPage>(app); });

}  // namespace
}  // namespace showroom
