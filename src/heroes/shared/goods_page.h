// goods_page.h
// What bag and shop have in common: a panel that comes from the right edge, with two tabs above one
// long list of items. The hub's money stays in sight beside it.
#pragma once

#include "core/patterns/base_ui.h"
#include "heroes/shared/prop_msg_box.h"
#include "ui/panel.h"
#include "ui/widgets/lists/cell_list.h"

namespace heroes {

class GoodsPage : public core::BaseUi {
 public:
  void init() override;
  void refresh() override { Draw(false); }
  void release() override;

  const base::PropertyTable& properties() const override;

 protected:
  enum Tab { MATERIALS, DRUGS };

  // `state` is that of its screen; `module` its name at the maker.
  GoodsPage(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box, int state, Text module,
            const char* description, int helpTopic);

  virtual int& tab() = 0;  // in the state's record
  virtual Ref<Node> MakeCell() = 0;
  virtual void FillCell(Node& cell, int index) = 0;
  virtual void Fill(bool fromTop) = 0;
  virtual void Choose(int index) = 0;

  // The list, by the numbers of the description.
  ui::CellList::Grid GridOf(int columns, double scale = 1) const;
  void Draw(bool fromTop);
  void SelectTab(int index);
  void Leave();  // to the hub

  ui::SLUIMaker& maker_;
  const Ref<PropMsgBox> box_;
  ui::Panel panel_;
  Ref<ui::CellList> list_;

 private:
  void OnBuilt();
  void OnTouch(const ui::ItemTouch& touch);
  void changeTabCallBack(const std::string& bar, const std::string& tab);
  Value Slide(const char* tween, bool in) const;

  const int state_, helpTopic_;
};

}  // namespace heroes
