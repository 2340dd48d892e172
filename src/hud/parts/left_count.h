// left_count.h
// How many are still to be caught.
#pragma once

#include "hud/sheet.h"

namespace hud {

class LeftCount : public Container {
 public:
  // `right`: where it ends.
  LeftCount(ui::SLUIMaker& maker, double right, double top);
  void Set(int left);

 private:
  const Ref<DigitTxt> number_;
};

}  // namespace hud
