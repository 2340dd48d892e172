// cmd_act.h
// Leads from nothing to the hub, and after a sign-out from the title to the hub: the table of the
// steps, and who may move it on.
//
//   {type: "gameStart", startType}     1 the program's start, 2 after a sign-out
//   {type: "finishStep", stepName}     somebody has carried out what a step waits for
//   {type: "relogin"}                  signs out
#pragma once

#include "core/patterns/base_command.h"
#include "shell/start/device_steps.h"
#include "shell/start/player_steps.h"

namespace shell {

class Shell;

class CmdAct : public core::BaseCommand {
 public:
  CmdAct(core::GameManager& game, Shell& shell);
  void execute(core::NoticeEvent& event) override;

 private:
  std::vector<common::Steps::Step> StepsOf(int startType);
  void GameStart(int startType);
  void Relogin();
  void ForgetFiles();
  void OnError();

  Shell& shell_;
  common::Steps steps_{"start", [this] { OnError(); }};
  DeviceSteps device_;
  PlayerSteps player_;
};

}  // namespace shell
