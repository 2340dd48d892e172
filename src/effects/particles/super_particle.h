// super_particle.h
// One playing of a particle effect. It counts the time that it has played, and ends by that, also
// where there is no world. A hit stop or a pause adds nothing to a given length.
#pragma once

#include "effects/particles/particle_group.h"
#include "world/neighbours.h"

namespace effects {

class ParticlePlayer;

class SuperParticle final : public world::ParticleEffect {
 public:
  struct Settings {
    std::string name;  // of the effect
    platform::draw3d::Placement place = {};
    base::Ref<Node> container = {};  // none: the scene
    // Seconds of ticks; the effect begins anew until they are over. None: once through, or without
    // end.
    std::optional<double> total = {};
    int isShowAll = -1;
  };
  // `record`: {className, x, y, z, scale, rotationX, rotationZ, isShowAll}. Its offset counts from
  // `at`, ahead and aside of where `angle` points, times `offsetScale`.
  static Settings Of(const base::Value& record, const world::Vector& at, double angle,
                     double offsetScale = 1);

  SuperParticle(ParticlePlayer& player, Settings settings);

  bool valid() const override { return player_ != nullptr; }
  void Release() override;
  double alpha() const override { return alpha_; }
  void SetAlpha(double alpha) override;

  // A frame has passed: so many seconds of the effect, so many of its length.
  void Advance(double seconds, double lived);
  void SetSpeed(double speed);

 private:
  bool Begin();  // false while the effect is not there

  ParticlePlayer* player_;  // null: it is over
  Settings settings_;
  base::Ref<ParticleGroup> effect_;
  ParticleGroup::Showing showing_;
  double lived_ = 0, inCycle_ = 0;  // seconds
  double alpha_ = 1;
};

}  // namespace effects
