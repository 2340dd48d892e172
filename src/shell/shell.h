// shell.h
// From the logo to the hub's door: start, sign-in, tables, the player's record, messages and the
// loading screen. Made once, after the maker; rooms above fill its slots.
//
//   shell::Shell shell(game, maker);
//   shell.slots.BeginFirstFight = [&] { map.startFight(stage::FirstFight(game)); };
//   game.init();
//
// How the room is divided:
//
//   start/      from the first file to the hub, and back to the title
//   data/       tables, the player's record, what the server wants done
//   loading/    the loading screen
//   messages/   message boxes
//   account/    title, sign-in, choice of the server
//   settings/   what players change of themselves
//   ticker/     one line of news
//   tooltip/    the bubble that explains things
//   pages/      pages of the web, the opening video, films
#pragma once

#include "shell/loading/progressbar.h"
#include "shell/messages/pop_up_box.h"
#include "shell/settings/sl_set_user_name.h"
#include "shell/slots.h"
#include "shell/tooltip/light_role_atlas.h"

namespace core {
class NewPlayerGuide;
class PushNotificationsLogic;
}  // namespace core

namespace shell {

class Shell : public base::Counted {
 public:
  Shell(core::GameManager& game, ui::SLUIMaker& maker);
  ~Shell() override;  // closes the game's modules, which speak to it to their end

  core::GameManager& game;
  ui::SLUIMaker& maker;
  Slots slots;
  const base::Ref<Progressbar> progressbar;
  // The one that all messages share. Who opens it himself closes it himself.
  const base::Ref<PopUpBox> popUpBox;
  // For screens that show the player to others: a new one has no name yet.
  const base::Ref<SLSetUserName> setUserName;

 private:
  void AddModules();
  void FillSlots();

  const base::Ref<LightRoleAtlas> tooltip_;
  const base::Ref<core::NewPlayerGuide> guide_;
  const base::Ref<core::PushNotificationsLogic> reminders_;
};

}  // namespace shell
