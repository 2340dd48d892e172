#include "control/devices.h"

#include "control/arcade_input.h"
#include "control/brawler/game_user_input_device_fight_2d.h"
#include "control/special/game_user_input_catch.h"
#include "control/special/game_user_input_device_parkour.h"
#include "control/special/game_user_input_device_shoot.h"

namespace control {

namespace {

using Make = base::Ref<HandleInputBase> (*)(Desk, Joystick::Mode);

template <class T>
base::Ref<HandleInputBase> Device(Desk desk, Joystick::Mode mode) {
  return base::MakeRef<T>(std::move(desk), mode);
}

constexpr std::pair<std::string_view, Make> kDevices[] = {
    {"GameUserInputDeviceFight2D", Device<GameUserInputDeviceFight2D>},
    {"GameUserInputDevicePoint", Device<GameUserInputDevicePoint>},
    {"GameUserInputDeviceParkour", Device<GameUserInputDeviceParkour>},
    {"GameUserInputCatch", Device<GameUserInputCatch>},
    {"GameUserInputDeviceShoot", Device<GameUserInputDeviceShoot>},
    {"GameUserInputDeviceShoot1", Device<GameUserInputDeviceShoot1>},
    {"GameUserAiInput",
     [](Desk, Joystick::Mode) -> base::Ref<HandleInputBase> {
       return base::MakeRef<GameUserAiInput>();
     }},
};

}  // namespace

base::Ref<HandleInputBase> MakeDevice(std::string_view name, Desk desk, Joystick::Mode mode) {
  for (const auto& [known, make] : kDevices) {
    if (known == name) return make(std::move(desk), mode);
  }
  return Device<GameUserInputDevice>(std::move(desk), mode);
}

}  // namespace control
