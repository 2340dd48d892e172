#include "shell/start/device_life.h"

#include "core/actions/back_key.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/screen/click_manager.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "device/system/native_application_manager.h"
#include "platform/app/application.h"

namespace shell {

namespace {

constexpr double kPinch = 10;  // between two moves: two fingers that close count as "back"

}  // namespace

void DeviceLife::Listen() {
  device::Device& device = game.ground.device;
  device.life.AddFun({this, &DeviceLife::OnLife});
  device.clicks.Init();
  device.clicks.AddHandler({this, &DeviceLife::OnFingers});
}

// A window that is being closed asks nothing: it cannot be held up.
void DeviceLife::OnLife(base::Event& event) {
  if (event.type == "Keyboard_Back") game.backKey.Exit(true);
  if (event.type == "activate") SetActive(true);
  if (event.type == "deactivate") SetActive(false);
}

void DeviceLife::SetActive(bool active) {
  game.nativeType = active ? "activate" : "deactivate";
  game.ground.device.sounds.SetActive(active);
}

// Both must come: a finger that is drawn towards a resting thumb is no pinch.
void DeviceLife::OnFingers(const device::Click& click) {
  if (click.type == device::ClickManager::EvtBegin) lastDistance_ = 0;
  if (click.type != device::ClickManager::EvtMove || click.distance == 0) return;
  const double shrink = lastDistance_ - click.distance;
  lastDistance_ = click.distance;
  const double closer = click.closer * game.ground.app.surface.gameScale().width;
  if (closer < game.ground.device.equipment.toleranceDots()) return;
  if (shrink >= kPinch) game.backKey.Exit(false);
}

}  // namespace shell
