// net_light.h
// Lights the net that a throw would reach: it wears its skin "lit", and glows.
#pragma once

#include "world/world.h"

namespace control {

class NetLight {
 public:
  ~NetLight() { Show(nullptr); }
  void Show(world::DisplayObject* net);  // or none

 private:
  base::Weak<world::DisplayObject> net_;
  base::Ref<world::ParticleEffect> glow_;
};

}  // namespace control
