// control_device_ios.h
// The game pad of a phone. It tells only that it is there, so it is asked once a frame.
#pragma once

#include <array>

#include "control/control_source.h"
#include "device/system/game_input_ane.h"
#include "platform/app/application.h"

namespace control {

class ControlDeviceIos : public ControlSource {
 public:
  ControlDeviceIos(platform::app::Application& app, const platform::native::Extensions& extensions,
                   Change change);
  ~ControlDeviceIos() override { pad_.Release(); }

  void Start() override;
  void Stop() override;

 private:
  void OnStatus(base::Event& event);
  void Ask();

  platform::app::Application& app_;
  device::GameInputAne pad_;
  std::array<bool, 8> held_ = {};
  bool connected_ = false, started_ = false;
  base::Handle<> frames_;
};

}  // namespace control
