#include "ui/widgets/scroll/scrolled_view.h"

#include <algorithm>

namespace ui {

using platform::draw2d::Point;
using platform::draw2d::Rect;

void ScrolledView::SetItem(const base::Ref<platform::draw2d::Node>& item) {
  if (item_ && item_ != item) item_->SetScroll({});
  item_ = item;
}

Rect ScrolledView::window() const {
  return {0, 0, std::max(scroller.x.window(), 0.0), std::max(scroller.y.window(), 0.0)};
}

void ScrolledView::SetWindow(double width, double height) {
  scroller.x.SetWindow(width);
  scroller.y.SetWindow(height);
}

void ScrolledView::SetContent(Point zero, double width, double height) {
  scroller.x.SetContent(width, zero.x);
  scroller.y.SetContent(height, zero.y);
  scroller.x.SetPosition(zero.x);
  scroller.y.SetPosition(zero.y);
  Show();
}

double ScrolledView::Turn(double notches) {
  constexpr double kNotch = 80;
  ScrollAxis& axis = scroller.scrolls(Scroller::VERTICAL) ? scroller.y : scroller.x;
  if (axis.content() <= axis.window()) return 0;
  scroller.Stop();
  const double before = axis.position();
  axis.SetPosition(std::clamp(before + notches * kNotch, axis.end(), axis.start()));
  ShowAll();
  return axis.position() - before;
}

void ScrolledView::Show() {
  const Point shown = scroller.Show();
  if (!item_) return;
  const ScrollAxis &x = scroller.x, &y = scroller.y;
  item_->SetScroll(Rect{x.start() - shown.x, y.start() - shown.y, x.window(), y.window()});
}

void ScrolledView::ShowAll() {
  Show();
  // The thumbs follow what is seen.
  const auto show = [](const auto& thumb, ScrollAxis axis, double position) {
    axis.SetPosition(position);
    if (thumb) thumb->Show(axis);
  };
  show(thumbX, scroller.x, scroller.shown().x);
  show(thumbY, scroller.y, scroller.shown().y);
}

bool ScrolledView::Fade() {
  const bool across = thumbX && thumbX->Fade(), down = thumbY && thumbY->Fade();
  return across || down;
}

}  // namespace ui
