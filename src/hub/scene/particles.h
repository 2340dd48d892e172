// particles.h
// What the hub wants of the room that plays effects. Without it nothing sparkles, and nobody waits.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/slots.h"
#include "platform/draw3d/scene/node.h"

namespace hub {

struct Particles {
  using Names = std::vector<std::string>;
  struct Play {
    std::string className;
    platform::draw3d::Placement place = {};
    base::Ref<platform::draw3d::Node> container = {};  // in which it stands; none: the scene
  };

  core::Slot<void(const Names& effects, base::Callback<> ready)> preloadParticle;
  // Once, or on and on, as the effect says. Gives what ends it.
  core::Slot<std::function<void()>(const Play& play)> play;

  void Preload(const Names& effects, const base::Callback<>& ready = {}) const {
    if (preloadParticle.filled() && !effects.empty()) return preloadParticle(effects, ready);
    ready();
  }
};

}  // namespace hub
