// bag.h
// What the player has: materials and things to use, each in a cell. Behind the open cells one more
// can be unlocked.
#pragma once

#include "core/player/items.h"
#include "heroes/shared/goods_page.h"

namespace heroes {

class Bag : public GoodsPage {
 public:
  Bag(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box);

 private:
  int& tab() override;
  Ref<Node> MakeCell() override;
  void FillCell(Node& cell, int index) override;
  void Fill(bool fromTop) override;
  void Choose(int index) override;

  std::vector<core::Item> ItemsOf(bool drugs) const;
  const core::Item* ItemAt(int index) const;
  void ShowItem(const core::Item& item);
  void AskToThrow(const core::Item& item, int count);
  void OpenCell(int index);

  std::vector<core::Item> items_;  // of the tab
  int open_ = 0;                   // cells that have no lock
  double scale_ = 1;
};

}  // namespace heroes
