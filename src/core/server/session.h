// session.h
// Who plays. Everybody reads it; signing in writes it (`GameManager::SetCurUsr`).
#pragma once

#include <string>

namespace core {

struct Session {
  std::string uid;                // of the player
  std::string session;            // the token of the sign-in, sent with every call and never logged
  bool newPlayer = false;         // the account was made by this sign-in
  std::string account, password;  // in memory only

  bool isLogin = false;    // the player's record is there; set by the shell
  int loginType = 0;       // the start that runs: 1 of the program, 2 after signing out
  bool isExiting = false;  // the player is being asked whether to leave
};

}  // namespace core
