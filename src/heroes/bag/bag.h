// bag.h
// What the player has: materials and things to use, each in a cell. Behind the open cells one more
// can be unlocked.
#pragma once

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
  void Leave() override;

  const PropData* PropAt(int index) const;
  int opened();  // cells of the tab, by the player himself
  void ShowProp(const PropData& prop);
  void AskToThrow(const std::string& key, const std::string& name, int num);
  void OpenCell(int index);
  void Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body);

  std::vector<PropData> props_;  // of the tab
  int open_ = 0;                 // cells that have no lock
  double scale_ = 1;
};

}  // namespace heroes
