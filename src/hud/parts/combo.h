// combo.h
// How many blows have landed without a pause: counts up in leaps, and pops with each.
#pragma once

#include "hud/sheet.h"

namespace hud {

class Combo : public Container {
 public:
  explicit Combo(ui::SLUIMaker& maker);

  void SetComboHit(int count);
  void Tick();

 private:
  void CountOn();

  const Ref<Container> comBoHitContainer_;
  const Ref<DigitTxt> hit_;
  const Ref<Image> comBo_, ganTan_, ganTan1_;
  int comboHitNum_ = 0, comboHitCurrentNum_ = 0;  // of the hero, and on show
  int frameRate_ = 0;
  bool counting_ = false;
};

}  // namespace hud
