// container.h
// A titled block of a stage's panel, in which icons or texts stand.
#pragma once

#include "map/parts/base_map.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace map {

class container : public Container {
 public:
  // The pictures of their titles.
  static constexpr const char *ACHIEVEMENT = "success", *ROLE = "warRole", *AWARD = "mayGet",
                              *BUFF = "assistProp", *CONSUME = "consumeX", *JOIN = "roleDeclare";

  container(ui::SLUIMaker& maker, Text title);
  void setBackH(double height);
  // A line of small type below what ends at `y`; the block ends with it.
  void EndWith(const std::string& line, double y);
  double backH() const { return back_->height(); }

 private:
  Ref<ui::SLScrollGridItem> back_;
  Ref<Node> title_;
};

// A picture of the atlases; `PanelOf` gives one that is stretched in nine parts.
Ref<platform::draw2d::Image> PictureOf(ui::SLUIMaker& maker, Text name);

}  // namespace map
