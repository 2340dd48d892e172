// chat_sign_in.h
// Signs the player in to the chat, and again under each new name and in each new guild.
#pragma once

#include "core/patterns/game_calls.h"
#include "shell/slots.h"

namespace shell {

class Shell;

class ChatSignIn : public base::Counted, core::GameCalls {
 public:
  explicit ChatSignIn(Shell& shell);

  // The player's record is there.
  void Start();

 private:
  ChatPlayer Player() const;
  void OnChange();

  Shell& shell_;
  ChatPlayer known_;  // as the chat knows him
  base::Handle<> changes_;
};

}  // namespace shell
