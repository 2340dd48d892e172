// sl_set_user_name.h
// Asks a new player what he wants to be called, before others see him: in the chat, in a guild, in
// a list of players. It proposes a name, and closes when the server has taken one; then he goes on
// to what he wanted.
//
//   if (game.player.profile.name().empty()) return shell.setUserName->init({this, &Chat::Open});
#pragma once

#include "core/patterns/game_calls.h"
#include "shell/dialog.h"

namespace shell {

class SLSetUserName : public Dialog, core::GameCalls {
 public:
  explicit SLSetUserName(ui::SLUIMaker& maker);

  void init(base::Callback<> named = {});  // nothing while it is open
  bool hasInit() const { return isOpen(); }
  void closeMe();

 private:
  void OnBuilt() override { AskForName(); }
  void OnClick(std::string_view key) override;
  void AskForName();
  void OnTaken();

  base::Callback<> named_;
};

}  // namespace shell
