// count_down.h
// The seconds until the skill is charged: over its button, or over the hero while he gathers. The
// controls place it and tell it in every frame; a HUD may bring one that sparkles and pulses.
#pragma once

#include "control/widgets/digit_txt.h"

namespace control {

class CountDown : public platform::draw2d::Container {
 public:
  CountDown();

  virtual void Show(int seconds, bool gathers);
  virtual void Hide();

 protected:
  const base::Ref<DigitTxt> digits_;  // its middle stands on the origin
};

}  // namespace control
