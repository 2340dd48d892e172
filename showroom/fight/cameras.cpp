// Every camera class, and every view of the fight camera, over the same fight.
//
//   showroom cameras
//
// "V" goes on to the next one; the other keys are those of `stage_page.h`.
#include "base/codec/json.h"
#include "camera/camera_fight.h"
#include "device/device.h"
#include "platform/draw2d/text/text_field.h"
#include "showroom/fight/stage_page.h"
#include "world/objects/scene_object.h"

namespace showroom {
namespace {

using base::Value;
using camera::CameraFight;
using world::WorldEvent;

// Lets one key go through a table of cameras while the same fight goes on. Show replaces the
// scene's camera by the chosen entry, points it at the hero, sets a mode where the entry has one
// and writes the name on the screen. Opponent looks for a living enemy for those modes and places
// a new one when there is none, for the first time when the stage is complete.
constexpr const char* kDepths = R"({"minY":260,"maxY":360,"minZ":-620,"maxZ":-420,"minPlayerZ":100,
    "maxPlayerZ":500,"lookHeight":120})";
constexpr const char* kRail = R"({"pointArr":[{"x":-600,"y":90,"z":200},{"x":2400,"y":90,"z":200}]})";

// The config is parsed for every entry, so one without settings needs the empty object. A turn may
// stand only beside "CameraFight", because Show casts the camera to that class before the call.
struct View {
  const char *name, *config = "{}";
  void (*turn)(CameraFight&, world::SceneObject*) = nullptr;
};

constexpr View kViews[] = {
    {"CameraFight"},
    {"CameraFight", "{}", [](CameraFight& c, world::SceneObject* enemy) { c.SetOnlineMode(enemy); }},
    {"CameraFight", "{}", [](CameraFight& c, world::SceneObject* enemy) { c.SetFightMode(enemy); }},
    {"CameraFight", "{}",
     [](CameraFight& c, world::SceneObject*) { c.SetFirstPersonMode(-160, 190, 0); }},
    {"Camera", kDepths},
    {"CameraParkour", kDepths},
    {"CameraHeng", kRail},
    {"CameraPoint"},
    {"CameraWatch"},
    {"CameraShoot"}};

class CamerasPage : public StagePage {
 public:
  explicit CamerasPage(platform::app::Application& app) : StagePage(app, "practice") {}

 private:
  void OnStage(stage::GameCopyBase& stage) override {
    begins_ = stage.Listen(WorldEvent::GAME_COMPLETE, {this, [this](base::Event&) {
      if (const auto hero = fights_.world.master.Lock()) Opponent(*hero);
    }});
  }

  void OnKey(int code) override {
    StagePage::OnKey(code);
    // view_ counts on and is cut to the table where it is used. The first press shows entry 1;
    // entry 0 comes with the tenth.
    if (code == 'V') Show(kViews[++view_ % std::size(kViews)]);
  }

  void Show(const View& view) {
    const auto hero = fights_.world.master.Lock();
    if (!hero) return;
    fights_.world.scene.SetCamera(view.name, base::ParseJson(view.config));
    const auto camera = fights_.world.scene.camera().as<camera::Camera>();
    camera->SetTarget(hero.get());
    world::SceneObject* opponent = Opponent(*hero);
    if (view.turn) view.turn(*camera.as<CameraFight>(), opponent);
    // Comes after target and mode, so that the jump can take both into account.
    camera->JumpThere();
    // The number tells the modes of one class apart: entry 2 is written as "CameraFight 2".
    Write(view.name + std::string(view.turn ? " " + std::to_string(view_ % std::size(kViews)) : ""));
  }

  // Somebody is always there to look at.
  world::SceneObject* Opponent(const world::SceneObject& hero) {
    world::SceneObject* found = nullptr;
    fights_.world.scene.Each([&](world::DisplayObject& object) {
      world::SceneObject* fighter = object.AsSceneObject();
      if (fighter && fighter->currentGroupID != hero.currentGroupID && fighter->life() > 0) {
        found = fighter;
      }
      return !found;
    });
    // The new one is not returned: this call gives null, and a later search can find him.
    if (!found) {
      const writing::Place place{.x = int(hero.x()) + 300, .z = int(hero.z()) + 60};
      fights_.currentGame()->placements.ShowObject("grunt", place);
    }
    return found;
  }

  void Write(const std::string& text) {
    if (label_) label_->RemoveFromParent();
    label_ = base::MakeRef<platform::draw2d::TextField>(500, 50, text, "", 30, 0xFFFFFF);
    label_->SetPosition(360, 90);
    ground.device.layers.ctn->Add(label_);
  }

  std::size_t view_ = 0;
  base::Handle<> begins_;
  base::Ref<platform::draw2d::TextField> label_;
};

const Page page("cameras", "Every camera over the same fight", OpenStagePage<CamerasPage>);

}  // namespace
}  // namespace showroom
