// gang_list.h
// All guilds of the server. Who has none looks for one here, or founds it; the others see where
// they stand, and whom they might fight.
#pragma once

#include "guild/list/gang_list_detail_view.h"
#include "guild/parts/piece.h"
#include "ui/panel.h"
#include "ui/widgets/lists/cell_list.h"

namespace guild {

class GangList : public base::Host {
 public:
  explicit GangList(Desk& desk);

  // Asks for the guilds anew, and opens unless it stands already.
  void init();
  void Renew();  // while it is open
  void release();
  bool isOpen() const { return panel_.isOpen(); }
  void CloseCard() { card_->release(); }

  base::Callback<> closed;

 private:
  void OnBuilt();
  void OnTouch(const ui::ItemTouch& touch);
  const Value& data() const { return panel_.description()["data"]; }

  void refresh();
  void ShowMembership();  // the own emblem, and buttons for members or for others
  void ShowRows(bool fromTop);
  void ScrollToOwn();
  void FillRow(Piece& row, const GuildRow& guild);
  void Choose(const std::string& id);
  const GuildRow& At(int place) const;
  bool isNamed() const { return !desk_.game.player.profile.name().empty(); }

  void OnMainButton();
  void AskForName();
  void createGangCallBack(const core::MsgAnswer& answer);
  void Search();
  void OfferNews();

  Desk& desk_;
  ui::Panel panel_;
  const Ref<GangListDetailView> card_;
  Ref<ui::CellList> list_;
  std::optional<std::vector<int>> found_;  // by the last search
};

}  // namespace guild
