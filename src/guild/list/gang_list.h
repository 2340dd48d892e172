// gang_list.h
// All guilds of the server. Who has none looks for one here, or founds it; the others see where they
// stand, and whom they might fight.
#pragma once

#include "guild/list/gang_list_detail_view.h"
#include "guild/parts/panel.h"
#include "guild/parts/piece.h"
#include "ui/widgets/lists/cell_list.h"

namespace guild {

class GangList : public Panel {
 public:
  explicit GangList(Desk& desk);

  // Asks for the guilds anew, and opens unless it stands already.
  void init();
  void release() override;
  void releaseLittleUi() { card_->release(); }

  base::Callback<> closed;

 private:
  void OnBuilt() override;
  void OnHidden() override { closed(); }
  void OnTouch(const ui::ItemTouch& touch) override;

  void refresh();
  void ShowMembership();  // the own emblem, and buttons for members or for others
  void ShowRows(bool fromTop);
  void ScrollToOwn();
  void FillRow(Piece& row, const GuildRow& guild);
  void Choose(int place);
  const GuildRow& At(int place) const;

  void OnMainButton();
  void AskForName();
  void createGangCallBack(const core::MsgAnswer& answer);
  void Search();
  void OfferNews();

  const Ref<GangListDetailView> card_;
  Ref<ui::CellList> list_;
  std::optional<std::vector<int>> found_;  // by the last search
  bool wants_ = false;                     // it is to open once the guilds are there
};

}  // namespace guild
