// bag_prop.h
// One cell of the bag: an item and how many there are, nothing, or a lock.
#pragma once

#include "heroes/shared/parts.h"
#include "heroes/shared/prop_data.h"

namespace heroes {

class BagProp : public Container {
 public:
  explicit BagProp(ui::SLUIMaker& maker);

  void Show(const PropData* prop, bool locked);

 private:
  const Ref<UrlImage> picture_;
  const Ref<Node> lock_;
  const Ref<TextField> num_;
};

}  // namespace heroes
