// desk.h
// What the screens of the guild share while they are open: the player's account, the table of rules,
// the guilds, and the way to ask for something.
#pragma once

#include "guild/const_gang.h"
#include "guild/data/gang_list_data.h"
#include "guild/data/my_gang_data.h"
#include "shell/shell.h"

namespace guild {

using base::MakeRef;
using base::Ref;
using base::Value;
using core::Text;

// Asks the player for a letter to somebody, and gives its text. Empty: the editor does it.
using WriteLetter = core::Slot<void(const std::string& to, base::Callback<const std::string&>)>;

struct Desk {
  Desk(shell::Shell& shell, const WriteLetter& writeLetter)
      : shell(shell), game(shell.game), maker(shell.maker), writeLetter(writeLetter) {}

  shell::Shell& shell;
  core::GameManager& game;
  ui::SLUIMaker& maker;
  const WriteLetter& writeLetter;

  const Ref<GangListData> all = MakeRef<GangListData>(game);
  const Ref<MyGangData> own = MakeRef<MyGangData>(game);
  Value userData0;    // the player's category "0", which lives on: step down to "gang" at each read
  Value gangCfgObj;   // the table "gang"
  bool nickNameSet = false;

  const Value& gang() const { return userData0["gang"]; }
  std::string gangId() const { return gang()["id"].textOr(""); }  // "": he has none
  std::string text(Text key) const { return game.configuration.text("gang", key); }
  // In the words of this server, else in the usual ones.
  std::string text(Text key, const char* usual) const { return texts()[key].textOr(usual); }
  const Value& texts() const { return game.configuration.lanCon()["gang"]; }

  // Tells the module's command what the player wants.
  void Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> more = {}) const {
    Value body = Value::Record(more);
    body.Set("type", type);
    game.facade.DispatchEvent(core::ModuleConfige::gang, ConstGang::cmdGang, body);
  }
};

}  // namespace guild
