// shell.h
// From the logo to the hub's door: start, sign-in, tables, the player's record, messages and the
// loading screen. Made once, after the maker; rooms above fill its slots.
//
//   shell::Shell shell(game, maker);
//   shell.slots.InitBaseClase = [&] { fights.Prepare(); };
//   game.init();
#pragma once

#include "shell/loading/progressbar.h"
#include "shell/slots.h"

namespace shell {

class Shell : public base::Counted {
 public:
  Shell(core::GameManager& game, ui::SLUIMaker& maker);
  ~Shell() override;  // closes the game's modules, which speak to it to their end

  Slots slots;
  const base::Ref<Progressbar> progressbar;

 private:
  core::GameManager& game_;
};

}  // namespace shell
