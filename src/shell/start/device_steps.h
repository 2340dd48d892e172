// device_steps.h
// The first half of a start: the device, the shipped files, the layers and their pictures. These
// steps run once in a run.
#pragma once

#include "common/steps.h"
#include "core/patterns/game_calls.h"
#include "shell/start/device_life.h"

namespace shell {

class Shell;

class DeviceSteps : core::GameCalls {
 public:
  DeviceSteps(Shell& shell, common::Steps& steps);

  void InitBase();
  void LoadSource();
  void InitCfg();
  void Support();
  void LoadPictures();  // beside the logo, while the screen is measured
  void InitDevice();
  void InitSource();

 private:
  void ReadFiles();
  void Refuse(core::Text text);

  Shell& shell_;
  common::Steps& steps_;
  DeviceLife life_;
  base::Value preLoadCfg_;  // what was read, until it is used
};

}  // namespace shell
