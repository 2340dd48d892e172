// gang.h
// The screen of the guild: the player's own one or, for who has none, the list of all. It changes
// with what he belongs to, also while he looks on.
//
// How the room is divided:
//
//   cmd_gang, proxy_gang   what data may order, and how the server is asked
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
  // For whom it shows what it does; it changes with any of these.
  struct Visitor {
    std::string guild, applied, name;
    bool operator==(const Visitor&) const = default;
  };
  Visitor visitor() const;

  void Choose();
  void OnListClosed();
  void OnRecord();
  void OnChange(core::NoticeEvent& event);
  void AskAgain();

  Desk desk_;
  const Ref<GangList> list_;
  const Ref<GangDetail> detail_;
  Visitor shownFor_;
};

}  // namespace guild
