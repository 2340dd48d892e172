// particle_system.h
// Many copies of one picture that fly by themselves: leaves behind a lost fight, stars where something
// has grown. It moves on with the clock of its stage.
//
//   const auto leaves = MakeRef<ParticleSystem>(rules, atlas->Get("leaf"), random);
//   leaves->emitter = {180, 75};
//   layer->Add(leaves);
//   leaves->Start();
//
// Dispatches `event::kEnd` when no more are born and none lives.
#pragma once

#include <vector>

#include "base/numbers/random.h"
#include "platform/draw2d/motion/animation_clock.h"
#include "platform/draw2d/particles/particle_rules.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

class ParticleSystem : public Node, public Animated {
 public:
  // Its chance is a branch of `random`.
  ParticleSystem(const ParticleRules& rules, Ref<Texture> texture, const base::Random& random);

  Point emitter;  // in the own space; those that fly already stay on their way

  // New ones are born for so many seconds; none: for as long as the description says.
  void Start(std::optional<double> seconds = {});
  // No more are born. `clear`: those that live are gone too.
  void Stop(bool clear = false);
  int count() const { return static_cast<int>(particles_.size()); }

  void Advance(double seconds) override;

 protected:
  void OnAdded() override;
  void OnRemoved() override;
  Rect Measure() const override;
  void Paint(Painter& painter, const Look& look) const override;

 private:
  struct Span {
    double from, to;
    double At(double share) const { return from + (to - from) * share; }
  };
  struct Particle {
    double life, age = 0, before = 0;  // seconds; before: in the last frame
    Point origin, at, last;            // the emitter at its birth; from there, now and in the last frame
    Point speed;
    Span size, turn, radius;
    double angle;  // of a ring, in degrees
    std::uint32_t colour, colourEnd;
  };
  double Vary(double value, double by);
  Span Vary(const ParticleRules::Range& range);
  void Bear();
  void Move(Particle& particle, double seconds) const;

  const ParticleRules rules_;
  const Ref<Texture> texture_;
  base::Random random_;
  std::vector<Particle> particles_;
  bool runs_ = false;
  double left_ = 0;  // seconds in which new ones are born; below 0: without end
  double due_ = 0;   // how many are to be born, with the share of the next
  int moved_ = -1;   // frame
  AnimationClock* clock_ = nullptr;
};

}  // namespace platform::draw2d
