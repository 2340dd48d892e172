// player_steps.h
// The second half of a start: server, sign-in, tables, the player's record, and the door of the
// hub. After a sign-out the way begins here.
#pragma once

#include "common/steps.h"
#include "core/patterns/game_calls.h"
#include "shell/start/chat_sign_in.h"

namespace shell {

class Shell;

class PlayerSteps : public base::Counted, core::GameCalls {
 public:
  PlayerSteps(Shell& shell, common::Steps& steps);

  void InitServer();
  void Login();
  void NewPlayer();
  void LoadConData();
  void LoadUsrData();
  void PreLoadRes();
  void EnterGame();

 private:
  // A message after which the player signs in again.
  void Fail(core::Text section, core::Text key);
  void BeginFirstFight();
  void OnRecord(bool loaded);
  void OnResources(int code);
  void OnBuyMoney(core::NoticeEvent& event);

  Shell& shell_;
  common::Steps& steps_;
  ChatSignIn chat_;
  bool isUmeng_ = false;  // the statistics of use have begun
};

}  // namespace shell
