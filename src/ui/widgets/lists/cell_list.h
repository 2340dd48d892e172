// cell_list.h
// A long list of equal cells in a scrolled item of a module. It is made of the few cells that the
// window has room for: one that leaves it comes back on the other side for another entry.
//
//   list_ = base::MakeRef<CellList>(maker, "shop", "child_store");
//   list_->make = [this] { return base::MakeRef<ShopProp>(maker_); };
//   list_->fill = [this](Node& cell, int entry) { … };
//   list_->chosen = {this, &Shop::ShowGood};
//   list_->Show({.columns = 3, .stepX = 194, .stepY = 200, …}, 500);
//
// The screen hands it the touches of its module.
#pragma once

#include <functional>
#include <vector>

#include "ui/widgets/scroll/sl_scroll_area.h"

namespace ui {

class CellList : public Container {
 public:
  struct Grid {
    int columns = 1;
    double stepX = 0, stepY = 0;           // from one cell to the next
    double top = 0, bottom = 0;            // room above the first row and below the last one
    double showWidth = 0, showHeight = 0;  // of the window
    bool operator==(const Grid&) const = default;
  };

  CellList(SLUIMaker& maker, std::string module, std::string item);

  std::function<Ref<Node>()> make;
  std::function<void(Node& cell, int entry)> fill;  // it stands for this entry now
  base::Callback<int> chosen;
  // The part of a cell that can be pressed; all of it without this.
  std::function<Ref<Node>(Node& cell)> buttonOf;

  // Also when entries have changed. It stays where the player has scrolled it to, or goes back to
  // its top.
  void Show(Grid grid, int count, bool fromTop = false);
  // True when the touch was for it.
  bool OnTouch(const ItemTouch& touch);
  // The cell of an entry that is in sight; null for others.
  Ref<Node> CellOf(int entry) const;

  void Release();

 private:
  struct Cell {
    Ref<Node> node;
    int entry = -1;  // none: hidden
  };
  void Enter();  // into its item
  double now() const;
  int FirstRow() const;  // that has cells: one above the window
  void Place();
  void PlaceCell(Cell& cell, int entry);
  Ref<Node> ButtonOf(int entry) const;  // in sight; null for others
  int EntryAt(platform::draw2d::Point at) const;
  void Press(const Ref<Node>& button);
  void OnFrame(base::Event&);

  SLUIMaker& maker_;
  const std::string module_, item_;
  Ref<SLScrollArea> scroll_;
  Grid grid_;
  int count_ = 0, firstRow_ = 0, rows_ = 0;  // `rows_`: of cells
  double restsUntil_ = 0;  // ms of the clock
  std::vector<Cell> cells_;
  Ref<Node> pressed_;
};

}  // namespace ui
