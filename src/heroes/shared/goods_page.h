// goods_page.h
// What bag and shop have in common: a panel that comes from the right edge, with two tabs above one
// long list of items. The hub's money stays in sight beside it.
#pragma once

#include "core/patterns/base_ui.h"
#include "heroes/shared/prop_data.h"
#include "heroes/shared/prop_msg_box.h"
#include "ui/widgets/lists/cell_list.h"

namespace heroes {

class GoodsPage : public core::BaseUi {
 public:
  void init() override;
  void refresh() override { Refresh(false); }
  void release() override;

  const base::PropertyTable& properties() const override;

 protected:
  enum Tab { MATERIALS, DRUGS };

  // `module` is its name here and at the maker.
  GoodsPage(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box, Text module,
            const char* description, int helpTopic);

  virtual int& tab() = 0;  // in the state's record
  virtual Ref<Node> MakeCell() = 0;
  virtual void FillCell(Node& cell, int index) = 0;
  virtual void Fill(bool fromTop) = 0;  // tables and record are there
  virtual void Choose(int index) = 0;
  virtual void Leave() = 0;  // to the hub

  bool isOpen() const { return isOpen_; }
  // The list, by the numbers of the description; none: the window alone.
  ui::CellList::Grid GridOf(int columns, double scale = 1) const;
  void Refresh(bool fromTop);
  void SelectTab(int index);
  const Value& propsCon() const { return tables_[0]; }
  const Value& pubinfo() const { return tables_[1]; }
  const Value& items() const { return record_; }  // the part "2" of the player's record

  ui::SLUIMaker& maker_;
  const Ref<PropMsgBox> box_;
  Ref<ui::CellList> list_;

 private:
  const Value& description() const;
  void OnBuilt();
  void OnTables(const Value& names, const Value& values);
  void OnRecord(const Value& names, const Value& values);
  void OnChange(core::NoticeEvent& event);
  void OnTouch(const ui::ItemTouch& touch);
  void changeTabCallBack(const std::string& bar, const std::string& tab);
  void TweenEndCallback(const std::string& name);
  void Slide(bool in);

  const std::string module_, descriptionUrl_;
  const int helpTopic_;
  bool isOpen_ = false;
  Value tables_, record_;
  base::Scope refreshing_;  // at the next frame
  bool waits_ = false;
};

}  // namespace heroes
