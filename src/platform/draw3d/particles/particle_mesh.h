// particle_mesh.h
// A layer of particles at its place in the scene.
#pragma once

#include "platform/draw3d/particles/particle_clock.h"
#include "platform/draw3d/particles/particle_layer.h"
#include "platform/draw3d/scene/node.h"

namespace platform::draw3d {

class Material;

class ParticleMesh : public Node {
 public:
  ParticleMesh(Ref<ParticleLayer> layer, Ref<Material> material, Ref<ParticleClock> clock);
  ~ParticleMesh() override;

  const Ref<ParticleLayer> layer;
  const Ref<Material> material;  // shared by all that show the layer
  const Ref<ParticleClock> clock;
  float speed = 1, offset = 0;  // its time is that of the clock * speed - offset, in seconds
  float alpha = 1;              // times that of its particles
  bool isShowAll = false;       // drawn last, and models never hide it

  float ShownTime(float blend) const {
    return static_cast<float>(clock->Shown(blend) / 1000) * speed - offset;
  }
  // Where a particle that follows stands: as its layer did when it was born.
  const Mat4& BirthOf(int particle) const { return births_[std::size_t(particle)].place; }

 protected:
  Ref<Node> CloneSelf() const override;
  void Remember() override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;

 private:
  struct Birth {
    int life = -1;
    Mat4 place{1};
  };
  std::vector<Birth> births_;  // of layers that follow
};

}  // namespace platform::draw3d
