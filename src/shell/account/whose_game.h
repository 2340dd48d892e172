// whose_game.h
// This device knows the game of a guest and that of an account: whose shall it be? Two cards, with
// the hero, his name and how far he has come.
#pragma once

#include "shell/account/known_players.h"
#include "shell/dialog.h"

namespace shell {

class WhoseGame : public Dialog {
 public:
  explicit WhoseGame(ui::SLUIMaker& maker);

  void Ask(const KnownPlayers& known);
  base::Callback<const base::Value&> chosen;  // a record of the cookie
  base::Callback<> cancelled;                 // a tap beside it

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void ShowCard(const std::string& card, const base::Value& player);

  base::Value guest_, account_;
};

}  // namespace shell
