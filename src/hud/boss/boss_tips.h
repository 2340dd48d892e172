// boss_tips.h
// The boss is coming: his sign leaps up before turning light, over a darkened fight that goes on.
#pragma once

#include "hud/sheet.h"

namespace hud {

class BossTips : public Container {
 public:
  // Takes its pictures in; without them it never shows.
  explicit BossTips(ui::SLUIMaker& maker);

  void Play();  // one that plays goes on
  void Tick();

 private:
  BossTips(ui::SLUIMaker& maker, const platform::draw2d::Atlas& atlas);
  void Rise(int tick);
  void Pulse(int tick);
  void Fade(int tick);

  const bool isComplete_;
  const Ref<Container> light_, boss_;
  Ref<Node> bgBlack_;
  int recordPlayZone_ = 0;  // ticks since it began
};

}  // namespace hud
