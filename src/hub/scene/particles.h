// particles.h
// What the hub wants of the room that plays effects. Without it nothing sparkles, and nobody waits.
#pragma once

#include <string>
#include <vector>

#include "core/slots.h"
#include "platform/draw3d/scene/space.h"

namespace hub {

struct Particles {
  using Names = std::vector<std::string>;
  // An effect at a place of the scene, known by its id while it plays.
  struct Play {
    std::string className, id;
    platform::draw3d::Vec3 place{0};
    float scale = 1, yaw = 0;  // degrees
  };

  core::Slot<void(const Names& effects, base::Callback<> ready)> preloadParticle;
  core::Slot<void(const Play& play)> play;
  core::Slot<void(const std::string& id, const platform::draw3d::Vec3& place)> setParticlePosition;
  core::Slot<void(const Names& effects)> ReleaseParticle;

  void Preload(const Names& effects, const base::Callback<>& ready = {}) const {
    if (preloadParticle.filled() && !effects.empty()) return preloadParticle(effects, ready);
    ready();
  }
};

}  // namespace hub
