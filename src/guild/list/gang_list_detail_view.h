// gang_list_detail_view.h
// The card of another guild. Who has none asks to be let in; a member may challenge its hall, and a
// leader fights for its place when it is the next one above. The map takes these fights.
#pragma once

#include "guild/desk.h"
#include "ui/panel.h"

namespace guild {

class GangListDetailView : public base::Host {
 public:
  explicit GangListDetailView(Desk& desk);

  void init(const std::string& id);
  void release() { panel_.Close(); }

 private:
  enum Fight { Hall, Ranking };

  void OnBuilt();
  void OnTouch(const ui::ItemTouch& touch);

  void Apply();
  void ChallengeHall();
  void FightForRank();
  // A stage that is made for this fight, with what the server is told, what is read before it, and
  // its price in diamonds.
  void HandOver(Fight fight, const Value& upload, const std::string& info, int cost);
  int CountToday(const Value& date, const Value& times) const;

  Desk& desk_;
  ui::Panel panel_;
  std::string id_;
};

}  // namespace guild
