// shop_prop.h
// One good on its card: picture, name and price.
#pragma once

#include "heroes/shared/parts.h"

namespace heroes {

class ShopProp : public Container {
 public:
  explicit ShopProp(ui::SLUIMaker& maker);

  void Show(const Value& good);  // its row in the table "propsCon"

 private:
  const Ref<UrlImage> picture_;
  const Ref<TextField> name_, price_;
  const Ref<Node> gold_, diamonds_;
};

}  // namespace heroes
