// Actions on the camera.
#include "camera/camera_fight.h"
#include "camera/camera_heng.h"
#include "stage/actions/actions.h"
#include "writing/level/camera.h"

namespace stage {

using base::Value;
using camera::Camera;
using camera::CameraFight;

namespace {

base::Ref<CameraFight> FightCamera(GameCopyBase& stage) {
  return stage.world.scene.camera().as<CameraFight>();
}

double Given(const std::optional<double>& value) { return value.value_or(camera::kNone); }

void Do(GameCopyBase& stage, const writing::SetCamera& action, const EventContext&) {
  const Value& config = action.config;
  stage.world.scene.SetCamera(action.camera,
                              config.isNothing() ? stage.world.map.data()["camera"] : config);
  const auto camera = stage.world.scene.camera().as<Camera>();
  if (!camera) return;
  if (stage.hero()) camera->SetTarget(stage.hero().get());
  camera->JumpThere();
}

void Do(GameCopyBase& stage, const writing::CameraZ& action, const EventContext&) {
  if (const auto camera = stage.world.scene.camera().as<Camera>()) {
    camera->SetCameraZMapInfo(Given(action.minZ), Given(action.maxZ), Given(action.minPlayerZ),
                              Given(action.maxPlayerZ), action.speed == 0 ? 30 : action.speed);
  }
}

void Do(GameCopyBase& stage, const writing::CameraSetNear& action, const EventContext&) {
  const auto camera = stage.world.scene.camera().as<Camera>();
  if (camera && action.near) camera->SetNearLen(*action.near);
}

void Do(GameCopyBase& stage, const writing::CameraFightOffset& action, const EventContext&) {
  if (const auto camera = FightCamera(stage)) {
    camera->SetOffset(Given(action.offsetX), Given(action.offsetY), Given(action.offsetZ),
                      action.speed);
  }
}

void Do(GameCopyBase& stage, const writing::CameraLineTarget& action, const EventContext& context) {
  const auto camera = FightCamera(stage);
  world::SceneObject* object = Actions::Fighter(stage, action.id, context);
  if (!camera || !object) return;
  camera->SetOnlineMode(object, Given(action.offsetY), action.offsetSpeed, action.angle,
                        Given(action.offsetDis));
  if (!stage.hero()) return;
  const auto driver = stage.hero()->input().as<control::HandleInputBase>();
  if (driver) driver->targetEnemy = object;
}

void Do(GameCopyBase& stage, const writing::CameraDynamicTarget& action, const EventContext&) {
  if (const auto camera = FightCamera(stage)) {
    camera->SetDynamic(Given(action.offsetY), action.offsetSpeed, action.angle,
                       Given(action.offsetDis));
  }
}

void Do(GameCopyBase& stage, const writing::CameraVerticalTarget& action,
        const EventContext& context) {
  const auto camera = FightCamera(stage);
  world::SceneObject* object = Actions::Fighter(stage, action.id, context);
  if (camera && object) camera->SetFightMode(object, Given(action.offsetY), action.offsetSpeed);
}

void Do(GameCopyBase& stage, const writing::CameraFirstPerson& action, const EventContext&) {
  if (const auto camera = FightCamera(stage)) {
    camera->SetFirstPersonMode(Given(action.offsetX), Given(action.offsetY), Given(action.offsetZ));
  }
}

void Do(GameCopyBase& stage, const writing::SetDistanceAdd& action, const EventContext&) {
  if (const auto camera = FightCamera(stage)) {
    camera->SetDistanceAdd(Given(action.distanceAdd), Given(action.angleAdd));
  }
}

void Do(GameCopyBase& stage, const writing::SetCameraOffsetYAngle& action, const EventContext&) {
  if (const auto camera = FightCamera(stage)) camera->SetCameraOffsetYAngle(Given(action.yAngle));
}

void Do(GameCopyBase& stage, const writing::SetLastLookAt& action, const EventContext&) {
  if (const auto camera = stage.world.scene.camera().as<camera::CameraHeng>()) {
    camera->SetLastLookAt(Given(action.lastLookX), Given(action.lastLookZ));
  }
}

void Do(GameCopyBase& stage, const writing::CameraCallMethod& action, const EventContext&) {
  constexpr std::size_t kMost = 16;
  const auto camera = stage.world.scene.camera().as<Camera>();
  if (!camera || action.param.size() > kMost) return;
  const base::Property* method = camera->Resolve(action.funName);
  if (method && method->call) {
    camera->CallMethod(action.funName, action.param);
  } else {
    camera->ScriptCallFunction(action.funName, Value::ListOf(action.param));
  }
}

}  // namespace

Actions::Table Actions::OfCamera() {
  static constexpr auto kRows =
      RowsOf(writing::CameraActions(), [](auto&&... with) { Do(with...); });
  return kRows;
}

}  // namespace stage
