// gauge.h
// The gauge of the special mode: fills with every blow, burns while it is full, and runs empty while
// the mode lasts.
#pragma once

#include "hud/parts/bar.h"
#include "world/objects/scene_object.h"

namespace hud {

class Gauge : public Container {
 public:
  // `share`: the length of the gauge, of the longest one.
  Gauge(ui::SLUIMaker& maker, double share);

  void OnPower(const world::SceneObject& hero, double gained);
  void OnSpecialMode(const world::SceneObject& hero);
  void Tick();

 private:
  void PlayEffect(bool on);

  ui::SLUIMaker& maker_;
  const Ref<Bar> wuShuang_;
  bool isFull_ = false;  // and has said so
  double wuShuangMinus_ = 1, MINUS_ = 0;  // what is left while it drains, and the loss in a tick
  const Ref<Image> flames_;
  std::vector<Ref<Texture>> wuShuangEffectVector_;
  int wuShuangEffectPlayZone_ = 0;
};

}  // namespace hud
