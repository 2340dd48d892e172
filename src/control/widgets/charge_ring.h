// charge_ring.h
// A ring that swells out of the skill button, again and again, while the hero gathers.
#pragma once

#include "platform/draw2d/tree/image.h"

namespace control {

class ChargeRing : public platform::draw2d::Image {
 public:
  explicit ChargeRing(const base::Ref<platform::draw2d::Texture>& texture) : Image(texture) {
    SetPivot(width() / 2, height() / 2);
    touchable = false;
    SetVisible(false);
  }

  void Show() { SetVisible(true); }
  void Hide() {
    SetVisible(false);
    tick_ = 0;
  }
  // A tick of the world.
  void Step() {
    if (!visible()) return;
    constexpr int kSwells = 10, kFades = 15;
    tick_ = (tick_ + 1) % (kSwells + kFades + 1);
    const double faded = std::max(tick_ - kSwells, 0) / double(kFades);
    SetScale(0.5 + 0.05 * std::min(tick_, kSwells) + faded);
    SetAlpha(1 - faded);
    if (tick_ == 0) Snap();
  }

 private:
  int tick_ = 0;
};

}  // namespace control
