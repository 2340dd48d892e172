/*
 * Shows a long list through a small ring of cells in a scrolled item. Show enters the item on
 * first use, sizes it for the whole list and makes the cells; Place gives them entries, and
 * OnFrame calls it again when another row comes first. For touches, OnTouch computes the entry
 * under the finger, checks it against the button of its cell and reports clicks through chosen.
 * make and fill must be set before Show needs cells.
 */
#include "ui/widgets/lists/cell_list.h"

#include <algorithm>
#include <cmath>

#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/widgets/base/touch_place.h"

namespace ui {

using platform::draw2d::Point;

namespace {

constexpr double kPressed = 0.6;    // how much of a cell shows under a finger
constexpr double kEndless = 1e6;    // the window alone limits where it takes touches
constexpr double kRestMs = 500;
constexpr int kBeyond = 2;          // rows of cells above and below the window together
constexpr double kLeastStep = 8;    // from cell to cell, whatever a description says

}  // namespace

CellList::CellList(SLUIMaker& maker, std::string module, std::string item)
    : maker_(maker), module_(std::move(module)), item_(std::move(item)) {
  name = item_ + "_cells";
}

void CellList::Enter() {
  const Value area = Value::Record({{"x", 0}, {"y", 0}, {"w", kEndless}, {"h", kEndless}});
  maker_.AddItemToModule(
      module_, Ref<Node>(this),
      Value::Record({{"key", name}, {"event", true}, {"noResetBase", true}, {"eventArea", area}}),
      item_);
  scroll_ = maker_.GetModuleScrollItem(module_, item_).as<SLScrollArea>();
  Listen(platform::draw2d::event::kFrame, {this, &CellList::OnFrame});
}

double CellList::now() const { return maker_.game.ground.app.time.clock.now(); }

void CellList::Release() {
  pressed_.reset();
  cells_.clear();
  maker_.RemoveItemFromModule(module_, name);
  Dispose();
}

// ---- Cells and their entries

void CellList::Show(Grid grid, int count, bool fromTop) {
  if (!scroll_) Enter();
  if (!scroll_) return;
  for (double* step : {&grid.stepX, &grid.stepY}) {
    // Written as a negation so that NaN fails it too. FirstRow and EntryAt divide by the steps,
    // and a tiny stepY would ask for a huge number of cells.
    if (!(*step >= kLeastStep)) *step = kLeastStep;  // nor is it a number
  }
  const double formerY = scroll_->itemY();
  const bool sameSize = grid == grid_ && count == count_;
  // An entry has gone, and others lie under the finger that has just tapped it.
  if (grid == grid_ && count < count_) restsUntil_ = now() + kRestMs;
  // Stored only now, since the comparisons above need the former grid and count.
  grid_ = grid;
  count_ = count;
  // Rounded up: 500 entries in 3 columns make 502 / 3 = 167 rows.
  const int listRows = (count + grid.columns - 1) / grid.columns;
  const double height =
      std::max(grid.showHeight, grid.top + listRows * grid.stepY + grid.bottom);
  if (!sameSize) scroll_->setItemSize(0, 0, int(grid.showWidth), int(height));
  if (!sameSize || fromTop) {
    // The offset is 0 at the top and negative further down. A window of 600 over a height of 1000
    // allows -400 to 0, so a list that stood at -700 before it shrank moves to -400.
    scroll_->SetItemY(fromTop ? 0 : std::clamp(formerY, grid.showHeight - height, 0.0));
  }

  // A window of 600 with steps of 200 needs 3 + 2 = 5 rows, a list of two rows only 2. An empty
  // list has 0, for which OnFrame stops early.
  rows_ = int(std::min<double>(listRows, std::ceil(grid.showHeight / grid.stepY) + kBeyond));
  const std::size_t needed = std::size_t(rows_ * grid.columns);
  while (cells_.size() < needed) {
    cells_.push_back({make()});
    Add(cells_.back().node);
  }
  for (Cell& cell : cells_) {
    // Forgetting the entries makes PlaceCell fill each cell again, even where the number is the
    // same but its content has changed.
    cell.entry = -1;
    cell.node->SetVisible(false);
  }
  Place();
}

int CellList::FirstRow() const {
  // At offset -450 with top 0 and steps of 200, row 2 is the first in sight and row 1 is returned.
  return std::max(int(std::floor((-scroll_->itemY() - grid_.top) / grid_.stepY)) - kBeyond / 2, 0);
}

// Each row of cells stands for that row of the list which is a whole number of windows away.
void CellList::Place() {
  firstRow_ = FirstRow();
  const int columns = grid_.columns;
  for (int i = 0; i < rows_ * columns; ++i) {
    // The remainder can be negative, hence the second one. With 5 rows of cells and firstRow_ 7,
    // cell row 2 shows row 7 and cell row 0 shows row 10. When firstRow_ becomes 8, only cell row
    // 2 changes, to row 12.
    const int ahead = ((i / columns - firstRow_) % rows_ + rows_) % rows_;
    PlaceCell(cells_[std::size_t(i)], (firstRow_ + ahead) * columns + i % columns);
  }
}

void CellList::PlaceCell(Cell& cell, int entry) {
  if (entry == cell.entry) return;
  cell.entry = entry < count_ ? entry : -1;
  cell.node->SetVisible(cell.entry >= 0);
  if (cell.entry < 0) return;
  cell.node->SetPosition(entry % grid_.columns * grid_.stepX,
                         entry / grid_.columns * grid_.stepY + grid_.top);
  fill(*cell.node, entry);
  cell.node->Snap();
}

Ref<Node> CellList::CellOf(int entry) const {
  const auto found = std::ranges::find(cells_, entry, &Cell::entry);
  // Hidden cells carry -1, so a search for a negative entry could find one of them and must yield
  // null.
  return entry < 0 || found == cells_.end() ? nullptr : found->node;
}

void CellList::OnFrame(base::Event&) {
  if (rows_ == 0) return;
  if (pressed_ && scroll_->moved()) Press(nullptr);
  if (FirstRow() != firstRow_) Place();
}

// ---- Fingers

int CellList::EntryAt(Point at) const {
  const int column = int(std::floor(at.x / grid_.stepX));
  const int row = int(std::floor((at.y - grid_.top) / grid_.stepY));
  if (column < 0 || column >= grid_.columns || row < 0) return -1;
  const int entry = row * grid_.columns + column;
  const Ref<Node> button = ButtonOf(entry);
  // The cell's place alone is not enough: a finger in the space between buttons hits none. Entries
  // past the end have no cell and give -1 as well.
  return button && button->Bounds(this).Contains(at) ? entry : -1;
}

Ref<Node> CellList::ButtonOf(int entry) const {
  const Ref<Node> cell = CellOf(entry);
  return cell && buttonOf ? buttonOf(*cell) : cell;
}

void CellList::Press(const Ref<Node>& button) {
  if (pressed_) pressed_->SetAlpha(1);
  pressed_ = button;
  if (pressed_) pressed_->SetAlpha(kPressed);
}

bool CellList::OnTouch(const ItemTouch& touch) {
  if (touch.key != name) return false;
  if (touch.type == SLMouseEvent::TYPE_MOVE || touch.type == SLMouseEvent::TYPE_HOVER) return true;
  // During the rest after a removal, touches are taken but do nothing.
  if (now() < restsUntil_) return true;
  const int entry = EntryAt(PlaceOn(*this, maker_, touch.x, touch.y));
  Press(touch.type == SLMouseEvent::TYPE_DOWN ? ButtonOf(entry) : nullptr);
  // Called last, after the press has been cleared, because the receiver may well show the list
  // anew.
  if (touch.type == SLMouseEvent::TYPE_CLICK && entry >= 0) chosen(entry);
  return true;
}

}  // namespace ui
