// gang_list_detail_view.h
// The card of another guild. Who has none asks to be let in; a member may challenge its hall, and a
// leader fights for its place when it is the next one above. The map takes these fights.
#pragma once

#include "guild/parts/panel.h"

namespace guild {

class GangListDetailView : public Panel {
 public:
  explicit GangListDetailView(Desk& desk);

  void init(const std::string& id);

 private:
  enum Fight { Hall, Ranking };

  void OnBuilt() override;
  void OnTouch(const ui::ItemTouch& touch) override;

  void Apply();
  void inputJoinText(const std::string& text, bool confirmed);
  void ChallengeHall();
  void FightForRank();
  // A stage that is made for this fight, with what the server is told, what is read before it, and
  // its price in diamonds.
  void HandOver(Fight fight, const Value& upload, const std::string& info, int cost);
  int CountToday(const Value& date, const Value& times) const;

  std::string id_;
};

}  // namespace guild
