// scrolled_view.h
// What a scroll area shows: the part of its content that lies in its window, and a thumb for each
// axis that scrolls. The areas of both layers are made of one, and bring the fingers to it.
#pragma once

#include "ui/widgets/scroll/ios_scroll_thumb.h"
#include "ui/widgets/scroll/scroller.h"

namespace ui {

class ScrolledView {
 public:
  explicit ScrolledView(base::Time& time) : scroller(time) {}

  Scroller scroller;
  base::Ref<IOSScrollThumb> thumbX, thumbY;  // empty: the axis has none

  const base::Ref<platform::draw2d::Node>& item() const { return item_; }
  void SetItem(const base::Ref<platform::draw2d::Node>& item);

  platform::draw2d::Rect window() const;
  void SetWindow(double width, double height);
  // Where the content stands at its start, and how large it is. It goes back there.
  void SetContent(platform::draw2d::Point zero, double width, double height);

  // The mouse wheel turns by so many notches: the content moves, up to its ends. 0: it has no way
  // to go, else how far it went.
  double Turn(double notches);

  // Puts the content where it belongs now; for each frame, and after every change.
  void Show();
  // The thumbs too.
  void ShowAll();
  // One frame in which nothing moved; false: the thumbs are gone.
  bool Fade();

 private:
  base::Ref<platform::draw2d::Node> item_;
};

}  // namespace ui
