// game_user_input_device_parkour.h
// The controls of runner stages: the hero runs ahead by himself. The player jumps, higher the
// longer he presses, and strikes.
#pragma once

#include "control/game_user_input_device.h"

namespace writing {
struct SetParkourParam;
}

namespace control {

class GameUserInputDeviceParkour : public GameUserInputDevice {
 public:
  explicit GameUserInputDeviceParkour(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  void Update() override;
  void UpdateJoystick(double angle, double power, std::optional<double> source = {}) override;
  // What is left out stays.
  void SetParam(const writing::SetParkourParam& param);

 private:
  void OnKey(std::string_view id) override;
  void ClickJump();
  void ClickAttack();

  int jumpTimes_ = 0, jumpTotleTime_ = 1;    // made, and allowed, in one flight
  double jumpSpeed_ = 40, jumpWeight_ = -5;  // units in a frame, and their change
  std::optional<int> risesSince_;            // the frame; until he lets the button go
};

}  // namespace control
