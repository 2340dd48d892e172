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
  // The record is asked each time: a part of it that somebody kept may have been emptied since.
  void AskPlayer(std::function<void(const ChatPlayer& player, bool named)> answer);
  void OnChange(core::NoticeEvent& event);

  Shell& shell_;
};

}  // namespace shell
