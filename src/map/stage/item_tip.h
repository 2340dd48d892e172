// item_tip.h
// Tells what an item is, as long as a finger lies on its icon.
#pragma once

#include "map/parts/image_icon.h"

namespace map {

class ItemTip : public Container {
 public:
  explicit ItemTip(ui::SLUIMaker& maker);
  // Above the icon, or below it where there is no room. `warning` may be empty.
  void ShowFor(const imageIcon& icon, const std::string& info, const std::string& warning);

 private:
  Ref<ui::SLScrollGridItem> back_;
  Ref<TextField> info_, warning_;
};

}  // namespace map
