// desk.h
// What the screens of the guild share: the guilds, what the player's record and the tables say of
// them, and the way to ask for something.
#pragma once

#include "core/actions/back_key.h"
#include "core/player/player.h"
#include "core/tables.h"
#include "guild/data/gang_list_data.h"
#include "guild/data/my_gang_data.h"
#include "guild/proxy_gang.h"
#include "shell/shell.h"
#include "ui/panel.h"

namespace guild {

using base::MakeRef;
using base::Ref;
using base::Value;
using core::Text;

// Asks the player for a letter to somebody, which may begin with a text, and gives what he has
// written. Empty: the editor does it.
using WriteLetter = core::Slot<void(const std::string& to, const std::string& text,
                                    base::Callback<const std::string&>)>;

struct Desk {
  Desk(shell::Shell& shell, const WriteLetter& writeLetter)
      : shell(shell), game(shell.game), maker(shell.maker), writeLetter(writeLetter) {}

  shell::Shell& shell;
  core::GameManager& game;
  ui::SLUIMaker& maker;
  const WriteLetter& writeLetter;

  const Ref<GangListData> all = MakeRef<GangListData>(game);
  const Ref<MyGangData> own = MakeRef<MyGangData>(game);

  std::string gangId() const { return game.player.account.guild(); }  // "": he has none
  const Value& gang() const { return game.player.account.data()["gang"]; }
  const Value& rules() const { return game.tables["gang"]; }
  Ref<ProxyGang> server() const {
    return game.facade.retrieveProxy(ProxyGang::kName.module, ProxyGang::kName.name)
        .as<ProxyGang>();
  }

  // A window over the screen: the back key closes it, and it alone.
  void OpenAbove(ui::Panel& window, base::Callback<> close) const {
    if (window.isOpen()) return;
    window.Open();
    window.opening.Own(game.backKey.Over([close = std::move(close)](base::Event& key) {
      key.Stop();
      close();
    }));
  }

  std::string text(Text key) const { return game.configuration.text("gang", key); }
  // In the words of this server, else in the usual ones.
  std::string text(Text key, const char* usual) const { return texts()[key].textOr(usual); }
  const Value& texts() const { return game.configuration.lanCon()["gang"]; }
};

}  // namespace guild
