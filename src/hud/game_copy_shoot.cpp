/*
 * Turns actions of a level's script into calls on the scene's camera and on the hero's input
 * device. The constructor only sets the flags of the base stage and enters the handlers. Camera
 * and hero are looked up anew when an action runs, so an action that finds no camera or no
 * shooting device has no effect there.
 */
#include "hud/game_copy_shoot.h"

#include "control/special/game_user_input_device_shoot.h"
#include "writing/level/screen.h"

namespace hud {

using control::GameUserInputDeviceShoot, stage::EventContext;

GameCopyShoot::GameCopyShoot(Hud& hud, const Ref<world::Config>& level,
                             const world::FightOrder& order)
    : GameCopyFightUI(hud, level, order) {
  // The base constructor has run by now, so these values replace its defaults.
  isShowLife_ = isOverHuan_ = isShowComboHit_ = false;
  SetAction<writing::CameraShootParam>([this](const auto& action, auto&) {
    if (action.param.isRecord()) TellCamera("SetShootCameraParam", {action.param});
  });
  SetActionFun(writing::CameraShootChange::kTitle.name,
               [this](const Value& action, const EventContext&) {
                 TellCamera("ChangeShootCamera", {action});
               });
  SetAction<writing::CameraShootStop>([this](const auto&, auto&) {
    TellCamera("ShootStop");
    const auto device = hero() ? hero()->input().as<GameUserInputDeviceShoot>() : nullptr;
    if (device) device->ShootStop();
  });
  SetAction<writing::ChangeZiDan>([this](const auto& action, auto&) { ChangeShell(action.zidan); });
}

// Only the camera of these stages knows what is meant; any other one goes on as it does.
void GameCopyShoot::TellCamera(std::string_view method,
                               std::initializer_list<Value> arguments) const {
  const auto& camera = world.scene.camera();
  if (camera) camera->CallMethod(method, {arguments.begin(), arguments.size()}, base::kData);
}

void GameCopyShoot::ChangeShell(const std::string& key) const {
  // A copy, because the url set below must not get into the level's own table.
  Value shell = config()["monsters"][key].Clone();
  const auto device = hero() ? hero()->input().as<GameUserInputDeviceShoot>() : nullptr;
  // A key without a record in that table leaves the device with the shell it has.
  if (!device || !shell.isRecord()) return;
  shell.Set("url", ResourceOf(shell));
  device->ChangeZiDan(shell);
}

}  // namespace hud
