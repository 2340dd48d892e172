// sl_turn_page.h
// Arrows on both sides of "3/10", and perhaps two more that lead to the first and the last page. It
// shows which page it is; the screen shows the page.
#pragma once

#include "ui/widgets/pictures/sl_scroll_grid_item.h"
#include "ui/widgets/texts/sl_textfield.h"

namespace ui {

class SLTurnPage : public Widget {
 public:
  static constexpr int ICONSPACE = 20, TEXTSPACE = 100;

  explicit SLTurnPage(SLUIMaker& maker) : maker_(maker) {}

  // Pictures of the arrows back and forward, and of those to the first and last page, if any; the
  // page, counted from 0; the number of pages; whether it goes round; who hears of a turned page:
  // (name, arrow, page); the format of the text.
  void Init(Arguments arguments) override;

  // 0: the usual room; for the next `Init`.
  int iconSpace = 0, textSpace = 0;
  // Without `pages` their number stays.
  void ResetPageNum(int page = 0, int pages = 0);

  void TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) override;
  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  enum Arrow { kFirst, kPrevious, kNext, kLast, kNone };

  double AddArrow(Arrow arrow, const Value& picture, double x);
  Arrow ArrowAt(double x, double y) const;
  void Turn(Arrow arrow);
  void ShowPage();

  SLUIMaker& maker_;
  Ref<SLScrollGridItem> arrows_[kNone];
  Ref<SLTextfield> text_;  // none: the pager has not begun
  double textStart_ = 0;
  int page_ = 0, pages_ = 0;
  bool loop_ = false;
  Value callback_;
  Arrow pressed_ = kNone;
};

}  // namespace ui
