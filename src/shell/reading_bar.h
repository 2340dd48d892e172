// reading_bar.h
// The bar beside a list that tells how much of it is seen, and where. Unlike the one that lists
// show while they move, it stays: so one knows that there is more.
//
//   reading_ = MakeRef<ReadingBar>(list, track);   // a picture of the panel, upright or lying
#pragma once

#include "platform/draw2d/tree/shape.h"
#include "ui/widgets/scroll/sl_scroll_area.h"

namespace shell {

class ReadingBar : public base::Counted {
 public:
  ReadingBar(base::Ref<ui::SLScrollArea> list, base::Ref<ui::Node> track);
  ~ReadingBar() override { block_->RemoveFromParent(); }

  // Is seen while more follows.
  void SetMore(const base::Ref<ui::Node>& sign) { more_ = sign; }

 private:
  void OnFrame();
  void Draw(double length);

  const base::Ref<ui::SLScrollArea> list_;
  const base::Ref<ui::Node> track_;
  base::Ref<ui::Node> more_;
  const base::Ref<platform::draw2d::Shape> block_;
  double length_ = 0;
};

}  // namespace shell
