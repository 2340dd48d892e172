// social.h
// Where players meet. Made once, after the shell; it opens the hub's doors to its screens, and
// brings comments into the fights.
//
//   chat/       the connection, the log, who is followed or blocked
//   comments/   what runs over a fight, and the panel to write it
//   mail/       letters with gifts, conversations
//   room/       the chat's screen, and what opens over it
//   parts/      what the screens are made of
#pragma once

#include "social/chat/chat.h"
#include "social/comments/comments.h"

namespace shell {
class Shell;
}

namespace social {

class Social : public base::Counted {
 public:
  Social(shell::Shell& shell, stage::MainWorldFun& fights);
  ~Social() override;  // closes the screens, which stand on what follows

  Comments comments;
  Chat chat;

 private:
  core::GameManager& game_;
};

}  // namespace social
