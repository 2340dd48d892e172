// Actions on the camera.
#include "camera/camera_fight.h"
#include "camera/camera_heng.h"
#include "stage/actions/actions.h"

namespace stage {

using base::Value;
using camera::Camera;
using camera::CameraFight;

namespace {

base::Ref<CameraFight> FightCamera(GameCopyBase& stage) {
  return stage.world.scene.camera().as<CameraFight>();
}

double Given(const Value& value) { return value.numberOr(camera::kNone); }

void SetCamera(GameCopyBase& stage, const Value& action, const EventContext&) {
  const Value& config = action["config"];
  stage.world.scene.SetCamera(action["camera"].textOr(""),
                              config.isNothing() ? stage.world.map.data()["camera"] : config);
  const auto camera = stage.world.scene.camera().as<Camera>();
  if (!camera) return;
  if (stage.hero()) camera->SetTarget(stage.hero().get());
  camera->JumpThere();
}

constexpr std::pair<std::string_view, Actions::Function> kCameraActions[] = {
    {"setCamera", SetCamera},
    {"cameraZ",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       const double speed = a["speed"].numberOr(0);
       if (const auto camera = stage.world.scene.camera().as<Camera>()) {
         camera->SetCameraZMapInfo(Given(a["minZ"]), Given(a["maxZ"]), Given(a["minPlayerZ"]),
                                   Given(a["maxPlayerZ"]), speed == 0 ? 30 : speed);
       }
     }},
    {"cameraSetNear",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       const auto camera = stage.world.scene.camera().as<Camera>();
       if (camera && !a["near"].isNothing()) camera->SetNearLen(a["near"].toNumber());
     }},
    {"cameraFightOffset",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = FightCamera(stage)) {
         camera->SetOffset(Given(a["offsetX"]), Given(a["offsetY"]), Given(a["offsetZ"]),
                           a["speed"].numberOr(30));
       }
     }},
    {"cameraLineTarget",
     [](GameCopyBase& stage, const Value& a, const EventContext& context) {
       const auto camera = FightCamera(stage);
       world::SceneObject* object = Actions::Fighter(stage, a, context);
       if (!camera || !object) return;
       camera->SetOnlineMode(object, Given(a["offsetY"]), a["offsetSpeed"].numberOr(30),
                             a["angle"].numberOr(0), Given(a["offsetDis"]));
       if (!stage.hero()) return;
       const auto driver = stage.hero()->input().as<control::HandleInputBase>();
       if (driver) driver->targetEnemy = object;
     }},
    {"cameradymictarget",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = FightCamera(stage)) {
         camera->SetDynamic(Given(a["offsetY"]), a["offsetSpeed"].numberOr(30),
                            a["angle"].numberOr(0), Given(a["offsetDis"]));
       }
     }},
    {"cameraVerticalTarget",
     [](GameCopyBase& stage, const Value& a, const EventContext& context) {
       const auto camera = FightCamera(stage);
       world::SceneObject* object = Actions::Fighter(stage, a, context);
       if (camera && object) {
         camera->SetFightMode(object, Given(a["offsetY"]), a["offsetSpeed"].numberOr(30));
       }
     }},
    {"cameraFirstPerson",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = FightCamera(stage)) {
         camera->SetFirstPersonMode(Given(a["offsetX"]), Given(a["offsetY"]), Given(a["offsetZ"]));
       }
     }},
    {"setDistanceAdd",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = FightCamera(stage)) {
         camera->SetDistanceAdd(Given(a["distanceAdd"]), Given(a["angleAdd"]));
       }
     }},
    {"setCameraOffsetYAngle",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = FightCamera(stage))
         camera->SetCameraOffsetYAngle(Given(a["yAngle"]));
     }},
    {"setLastLookAt",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       if (const auto camera = stage.world.scene.camera().as<camera::CameraHeng>()) {
         camera->SetLastLookAt(Given(a["lastLookX"]), Given(a["lastLookZ"]));
       }
     }},
    {"cameraCallMethod",
     [](GameCopyBase& stage, const Value& a, const EventContext&) {
       const auto camera = stage.world.scene.camera().as<Camera>();
       constexpr std::size_t kMost = 16;
       if (!camera || a["param"].size() > kMost) return;
       const std::string name = a["funName"].textOr("");
       const base::Property* method = camera->Resolve(name);
       if (method && method->call) {
         camera->CallMethod(name, a["param"].items());
       } else {
         camera->ScriptCallFunction(name, a["param"]);
       }
     }},
};

}  // namespace

Actions::Table Actions::OfCamera() { return kCameraActions; }

}  // namespace stage
