// heroes.h
// The room of what the fights bring home. Made once, after the hub, whose buttons lead here.
//
// How the room is divided:
//
//   bag/       what the player has
//   shop/      what he may buy
//   missions/  what he can do today, and what it brings
//   role/      one hero: his clothes, the forge, his skills
//   grow/      one who still sleeps, and what wakes him
//   shared/    what the screens are made of; the card that shows one item
#pragma once

#include "heroes/shared/prop_msg_box.h"

namespace shell {
class Shell;
}

namespace heroes {

class Heroes {
 public:
  explicit Heroes(shell::Shell& shell);
  ~Heroes();  // closes the game's modules, which speak to it to their end

  const Ref<PropMsgBox> propMsgBox;  // letters are shown in it, too

 private:
  core::GameManager& game_;
};

}  // namespace heroes
