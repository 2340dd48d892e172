/*
 * Builds the hint beside the book: a mark above it and a panel with a line of text.
 */
#include "hub/overlay/book_tip.h"

#include <algorithm>

namespace hub {

BookTip::BookTip(const Site& place, const Rect& book, double right) {
  constexpr double kMark = 48, kWide = 374, kTall = 62, kBeside = 30, kGap = 6;
  constexpr std::uint32_t kInk = 0x141B2D;
  // The whole tip is scaled by s, so surface sizes are divided by it first.
  const double s = place.stage.s, wide = book.width / s, tall = book.height / s;
  touchable = false;
  SetPosition(book.x, book.y);
  SetScale(s);
  const auto mark = place.NewImage("look_64", 0, -kMark);
  mark->SetWidth(kMark);
  mark->SetHeight(kMark);
  Add(mark);
  // With s = 1, a book at 900 that is 100 wide and a right edge of 1136, the smaller value is
  // -144: the panel moves left and ends at 1130, 6 before the edge.
  const double left = std::min(wide + kBeside, (right - book.x) / s - kGap - kWide);
  const double top = tall - kTall / 2;
  const auto back = place.NewBack("talk_other_all", kWide, kTall);
  back->SetPosition(left, top);
  Add(back);
  const auto tail = place.NewImage("talk_other_tail", left + 5, top + 13);
  tail->SetScaleX(-1);
  Add(tail);
  const auto line = NewLine(kWide, kTall, 25, "", kInk);
  line->SetPosition(left, top);
  line->SetAlign(HAlign::Centre);
  line->SetBold(true);
  line->SetText(place.text("bookTip"));
  Add(line);
}

}  // namespace hub
