// particle_group.h
// A particle effect, read once and shown any number of times: each showing has its own place and
// clock, and shares everything else.
#pragma once

#include <string>
#include <vector>

#include "effects/particles/particle_package.h"
#include "effects/particles/values.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/view/view.h"

namespace effects {

using platform::draw3d::Node;
using platform::draw3d::ParticleClock;
using platform::draw3d::ParticleMesh;

class ParticleGroup : public base::Counted {
 public:
  static constexpr std::size_t kMostLayers = 32, kMostCopies = 64;

  // Throws for a broken description, with the fault in words.
  ParticleGroup(const ParticlePackage& package, base::Random& random);

  // Seconds until it is over by itself; below 0: never.
  double duration() const { return duration_; }
  double speed() const { return speed_; }
  // Its pictures go to the graphics card with the next picture of the view, not with the first blow.
  void SendTo(platform::draw3d::View& view) const;

  // A showing: its clock stands at 0 and does not run yet.
  struct Showing {
    base::Ref<Node> node;  // the caller's, to place
    base::Ref<ParticleClock> clock;
    std::vector<base::Ref<ParticleMesh>> layers;
  };
  // `isShowAll`: -1 as it was written, 0 models may hide it, 1 never.
  Showing Show(int isShowAll) const;

 private:
  struct Layer {
    base::Ref<platform::draw3d::ParticleLayer> layer;
    base::Ref<platform::draw3d::Material> material;
    platform::draw3d::Placement place;
    float speed = 1, offset = 0;
    std::string name;
  };
  struct Copy {
    platform::draw3d::Placement place;
    float delay = 0;  // seconds
  };
  using Textures = std::map<std::string, base::Ref<platform::draw2d::Texture>, std::less<>>;

  void ReadLayer(const ParticlePackage& package, const base::Value& entry, int index,
                 Textures& textures, base::Random& random);
  void ReadSettings(const base::Value& settings);
  void ReadArrangement(const base::Value& arrangement, const platform::draw3d::Placement& own);
  void AddLayers(Showing& showing, const Copy& copy, int isShowAll) const;

  std::vector<Layer> layers_;
  std::vector<Copy> copies_;  // the first is the effect itself
  std::vector<ParticleClock::Moment> moments_;
  double speed_ = 1, duration_ = 0;
};

}  // namespace effects
