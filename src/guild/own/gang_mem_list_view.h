// gang_mem_list_view.h
// The members, with what they have done for the guild. A tap on one opens a strip in his row's place,
// with what the player may do: by their two jobs, as the description's table has it.
#pragma once

#include <vector>

#include "guild/desk.h"
#include "guild/parts/piece.h"
#include "ui/panel.h"

namespace guild {

class GangMemListView : public base::Host {
 public:
  explicit GangMemListView(Desk& desk);

  void init() { desk_.OpenAbove(panel_, {this, &GangMemListView::release}); }
  void refresh();  // the guild has changed
  void release();

 private:
  void OnTouch(const ui::ItemTouch& touch);
  const Value& data() const { return panel_.description()["data"]; }

  void refreshUi(const std::vector<Member>& members);
  void FillRow(Piece& row, const Member& member);
  const Value& AuthorityOver(const Member& member) const;
  // The strip lies over this row, and those below it make room; -1: there is none.
  void Select(int row);
  void PlaceRows();
  void OnRows(const ui::ItemTouch& touch);
  void Act(const std::string& action, const Member& member);

  Desk& desk_;
  ui::Panel panel_;
  std::vector<Member> members_;
  Ref<platform::draw2d::Container> list_;
  std::vector<Ref<Piece>> rows_;
  Ref<Piece> strip_;
  int selected_ = -1;
};

}  // namespace guild
