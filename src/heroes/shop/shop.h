// shop.h
// What is on sale today: materials and things to use. The server tells it with the heartbeat, or
// when it is asked, and decides whether the player can pay.
#pragma once

#include "heroes/shared/goods_page.h"

namespace heroes {

class Shop : public GoodsPage {
 public:
  Shop(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box);

  void init() override;
  void release() override;

 private:
  int& tab() override;
  Ref<Node> MakeCell() override;
  void FillCell(Node& cell, int index) override;
  void Fill(bool fromTop) override;
  void Choose(int index) override;

  void OnNews(core::NoticeEvent& event);
  std::vector<std::string> GoodsOf(int tab) const;

  Value goods_;                     // numbers of items
  std::vector<std::string> shown_;  // ids of those in the tab
  int shownTab_ = -1;               // none since it was opened
};

}  // namespace heroes
