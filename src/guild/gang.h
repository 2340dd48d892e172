// gang.h
// The screen of the guild: the player's own one or, for who has none, the list of all. It changes
// with what he belongs to, also while he looks on.
//
// How the room is divided:
//
//   cmd_gang, proxy_gang   what the screens want, and how the server is asked
//   data/                  all guilds; the own one
//   list/                  all guilds and the card of another one
//   own/                   the own guild: its tabs, members, applications, what officers do
//   parts/                 what the screens are made of
#pragma once

#include "core/patterns/base_ui.h"
#include "core/states/state_records.h"
#include "guild/list/gang_list.h"
#include "guild/own/gang_detail.h"

namespace guild {

class Gang : public core::BaseUi {
 public:
  Gang(core::GameManager& game, shell::Shell& shell, const WriteLetter& writeLetter);

  void init() override;
  void refresh() override { Choose(); }
  void release() override;

 private:
  void OnData(const Value& names, const Value& values);
  void Choose();
  void OnListClosed();
  void OnRecord(core::NoticeEvent& event);
  void OnChange(core::NoticeEvent& event);
  void Leave() { desk_.Send(ConstGang::closeGang); }

  Desk desk_;
  const Ref<GangList> list_;
  const Ref<GangDetail> detail_;
  std::string shownFor_;  // the guild whose screen is open
  bool open_ = false;
};

}  // namespace guild
