/*
 * Fills a queue of small nodes in the constructor and hands them out one to a scene, until done is
 * true. Together the meshes go through each finish, rigid and skinned, and the particles through
 * still and scrolling pictures. The meshes cast shadows as well, so that the shadow programs have
 * something to draw.
 */
#include "platform/draw3d/render/programs/rehearsal.h"

#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/material/look.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/shape/primitives.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

// The steps add up: a material for Changed also has the gloss, light and shadow of those before
// it. The finish itself is not handed on, only what asks for it.
Ref<Material> MaterialOf(Finish finish) {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->castsShadows = true;
  light->shadowCoverage = 1;
  const auto material = MakeRef<Material>(0xFFFFFF);
  material->gloss = finish >= Finish::Shiny ? 50 : 0;
  if (finish >= Finish::Lit) material->lightPicker = MakeRef<LightPicker>(std::vector{light});
  if (finish >= Finish::Shadowed) material->shadow.light = light;
  if (finish >= Finish::Changed) material->Add(MakeRef<ColorMatrix>());
  if (finish >= Finish::Full) {
    material->Add(MakeRef<EnvironmentMap>(draw2d::Texture::OfColour(0xFFFFFFFF)));
  }
  return material;
}

Ref<Geometry> Body(bool skinned) {
  Shape shape = Box(10, 10, 10);
  if (skinned) shape.jointsPerVertex = 1;
  // 255 gives the first joint the full weight; the shader divides by the sum of the weights, which
  // must not be 0.
  for (Vertex& vertex : shape.vertices) vertex.weights[0] = 255;
  return MakeRef<Geometry>(std::move(shape));
}

Ref<Animator> OneJoint() {
  const auto clips = MakeRef<ClipSet>();
  const auto skeleton = MakeRef<Skeleton>("", std::vector<Joint>{{.name = "root"}});
  return MakeRef<Animator>(clips, skeleton);
}

}  // namespace

Rehearsal::Rehearsal() {
  view_.camera()->z = -100;
  for (const bool scrolling : {false, true}) AddParticles(scrolling);
  // What blends in every fight: ground shadows, fighters that fade.
  Add(Finish::Plain, false, 0.5f);
  Add(Finish::Shiny, true, 0.5f);
  for (const bool skinned : {false, true}) {
    for (int finish = 0; finish < kFinishes; ++finish) {
      Add(static_cast<Finish>(finish), skinned, 1);
    }
  }
}

void Rehearsal::Add(Finish finish, bool skinned, float alpha) {
  const auto mesh = MakeRef<Mesh>(Body(skinned), MaterialOf(finish));
  mesh->alpha = alpha;
  mesh->castsShadows = true;
  if (skinned) mesh->animator = OneJoint();
  // One finish is enough: the outline and x-ray programs come just rigid and skinned, and Shiny is
  // queued both ways.
  if (finish == Finish::Shiny) {
    mesh->material->Add(MakeRef<Outline>());
    mesh->material->Add(MakeRef<XRay>());
  }
  waiting_.push_back(mesh);
}

void Rehearsal::AddParticles(bool scrolling) {
  ParticleLayer::Parts parts{.shape = Plane(10, 10, PlaneStands::Yes)};
  if (scrolling) parts.nodes.emplace_back(particles::Scroll());
  const auto material = MakeRef<Material>(0xFFFFFF);
  material->alphaBlending = true;
  waiting_.push_back(MakeRef<ParticleMesh>(MakeRef<ParticleLayer>(std::move(parts)), material,
                                           MakeRef<ParticleClock>()));
}

// Takes from the end of the queue, so what was added last is drawn first. It must not be called
// once done is true. The children are copied, as Remove changes the list during the loop.
const View& Rehearsal::Next() {
  for (const Ref<Node>& last : std::vector(view_.scene->children())) view_.scene->Remove(last);
  view_.scene->Add(waiting_.back());
  waiting_.pop_back();
  return view_;
}

}  // namespace platform::draw3d
