// devices.h
// The hero's controls by the names that levels use in `userInput`.
#pragma once

#include "control/game_user_input_device.h"

namespace control {

// A name that nobody knows gives stick and keys without buttons.
base::Ref<HandleInputBase> MakeDevice(std::string_view name, Desk desk, Joystick::Mode mode);

}  // namespace control
