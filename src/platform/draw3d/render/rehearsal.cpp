/*
 * Builds a view of boxes, one for each finish with and without a skeleton, and two more that are
 * half transparent. One light that casts shadows serves the lit materials, while `add` gives each
 * box its own geometry, material and, if skinned, animator.
 */
#include "platform/draw3d/render/rehearsal.h"

#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/render/look.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/scene/primitives.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

// Finishes are compared by their order, so each takes along what the lower ones have: Shiny gets
// gloss 50, the lights and the shadow, but no colour matrix. From Shadowed upwards `lights` must
// hold at least one light.
Ref<Material> MaterialOf(Finish finish, const Ref<LightPicker>& lights) {
  const auto material = MakeRef<Material>(0xFFFFFF);
  material->gloss = finish >= Finish::Shiny ? 50 : 0;
  if (finish >= Finish::Lit) material->lightPicker = lights;
  if (finish >= Finish::Shadowed) material->shadow.light = lights->lights[0];
  if (finish >= Finish::Changed) material->Add(MakeRef<ColorMatrix>());
  if (finish >= Finish::Full) {
    material->Add(MakeRef<EnvironmentMap>(draw2d::Texture::OfColour(0xFFFFFFFF)));
  }
  return material;
}

Ref<Geometry> Body(bool skinned) {
  Shape shape = Box(10, 10, 10);
  if (skinned) shape.jointsPerVertex = 1;
  // Weights are bytes, so 255 gives the first joint the whole vertex.
  for (Vertex& vertex : shape.vertices) vertex.weights[0] = 255;
  return MakeRef<Geometry>(std::move(shape));
}

Ref<Animator> OneJoint() {
  const auto clips = MakeRef<ClipSet>();
  const auto skeleton = MakeRef<Skeleton>("", std::vector<Joint>{{.name = "root"}});
  return MakeRef<Animator>(clips, skeleton);
}

}  // namespace

Ref<View> Rehearsal() {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->castsShadows = true;
  light->shadowCoverage = 1;
  const auto lights = MakeRef<LightPicker>(std::vector{light});

  auto view = MakeRef<View>();
  view->camera()->z = -100;
  const auto add = [&](Finish finish, bool skinned, float alpha) {
    const auto mesh = MakeRef<Mesh>(Body(skinned), MaterialOf(finish, lights));
    mesh->alpha = alpha;
    mesh->castsShadows = true;
    if (skinned) mesh->animator = OneJoint();
    // The loops below bring Shiny once rigid and once skinned, so outline and X-ray meet both
    // forms.
    if (finish == Finish::Shiny) {
      mesh->material->Add(MakeRef<Outline>());
      mesh->material->Add(MakeRef<XRay>());
    }
    view->scene->Add(mesh);
  };
  for (const bool skinned : {false, true}) {
    for (int finish = 0; finish < kFinishes; ++finish) {
      add(static_cast<Finish>(finish), skinned, 1);
    }
  }
  // What blends in every fight: ground shadows, fighters that fade.
  add(Finish::Plain, false, 0.5f);
  add(Finish::Shiny, true, 0.5f);
  return view;
}

}  // namespace platform::draw3d
