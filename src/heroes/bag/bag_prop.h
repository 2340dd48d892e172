// bag_prop.h
// One cell of the bag: an item and how many there are, nothing, or a lock.
#pragma once

#include "heroes/shared/parts.h"

namespace heroes {

class BagProp : public Container {
 public:
  explicit BagProp(ui::SLUIMaker& maker);

  void Show(int picture, int count, bool locked);  // so many of an item; 0: nothing

 private:
  const Ref<UrlImage> picture_;
  const Ref<Node> lock_;
  const Ref<TextField> num_;
};

}  // namespace heroes
