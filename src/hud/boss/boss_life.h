// boss_life.h
// The boss's life: four bars, one beneath the other, of which the last blow's share fades slowly. Below
// them stand the signs of his great blows; the one that he announces lights up and blinks, ever faster.
#pragma once

#include <array>

#include "hud/parts/bar.h"
#include "world/objects/scene_object.h"

namespace hud {

class BossLife : public Container {
 public:
  BossLife(ui::SLUIMaker& maker, world::SceneObject& boss);

  void Tick();

 private:
  struct Segment {
    Ref<Fill> blood, trail;
  };
  struct Sign {
    Ref<Image> lit, flash, grey;
    int rate = 0, frame = 0;  // ticks of this flash; of its rise
    void SetOn(bool on);
    void Blink();
  };
  void AddSigns(ui::SLUIMaker& maker, double y);
  void OnHited(const world::SceneObject& boss);
  void OnAnnounced(const Value& blow);
  void OnWarningOver();
  void ShrinkTrail();

  std::array<Segment, 4> segments_;  // the last quarter first
  std::array<Sign, 4> signs_;
  Ref<DigitTxt> numDigit_;
  int value_ = 4;                                   // bars that are left
  double destScale_ = 1, preScale_ = 1, fol_ = 1;   // of the present bar: life, trail, life before
  base::Scope scope_;
};

}  // namespace hud
