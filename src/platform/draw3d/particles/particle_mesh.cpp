/*
 * Places a particle layer in the scene and, for layers that follow, remembers where the mesh stood
 * when each particle was born. Remember compares each particle's life with the one noted last and
 * takes down the place anew when it differs; BirthOf hands that place out. Other layers keep no
 * births, so BirthOf must not be called for them.
 */
#include "platform/draw3d/particles/particle_mesh.h"

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/view/sight.h"

namespace platform::draw3d {

ParticleMesh::ParticleMesh(Ref<ParticleLayer> ofLayer, Ref<Material> ofMaterial,
                           Ref<ParticleClock> ofClock)
    : layer(std::move(ofLayer)), material(std::move(ofMaterial)), clock(std::move(ofClock)) {
  if (layer->follow()) births_.resize(static_cast<std::size_t>(layer->parts().count));
}

ParticleMesh::~ParticleMesh() = default;

// It keeps the same time; an effect that starts anew makes its own meshes.
Ref<Node> ParticleMesh::CloneSelf() const {
  // Births are not copied: the copy notes its own as its frames open.
  auto copy = base::MakeRef<ParticleMesh>(layer, material, clock);
  Node::CopyTo(*copy);
  copy->speed = speed;
  copy->offset = offset;
  copy->alpha = alpha;
  copy->isShowAll = isShowAll;
  return copy;
}

void ParticleMesh::Remember() {
  // Meshes may share a clock; remembering twice in a row changes nothing.
  clock->Remember();
  if (births_.empty()) return;
  const float time = ShownTime(1);
  for (int i = 0; i < layer->parts().count; ++i) {
    Birth& birth = births_[static_cast<std::size_t>(i)];
    const int life = layer->LifeOf(i, time);
    if (life == birth.life) continue;
    Placement here;
    here.SetTransform(SceneTransform());
    // What the layer doesn't follow is set to zero, so the stored place holds only the followed
    // share.
    if (!layer->follow()->usesPosition) here.SetPosition(Vec3(0));
    if (!layer->follow()->usesRotation) here.SetRotation(Vec3(0));
    birth = {life, here.transform()};
  }
}

void ParticleMesh::ShowSelf(Sight& sight, const Mat4& transform, float blend) {
  sight.Enter(*this, transform, blend);
}

}  // namespace platform::draw3d
