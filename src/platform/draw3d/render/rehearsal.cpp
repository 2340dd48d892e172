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

Ref<Material> MaterialOf(Finish finish, const Ref<LightPicker>& lights) {
  const auto material = MakeRef<Material>(0xFFFFFF);
  if (finish >= Finish::Lit) material->lightPicker = lights;
  if (finish >= Finish::Shadowed) material->shadow.light = lights->lights[0];
  if (finish >= Finish::Changed) material->Add(MakeRef<ColorMatrix>());
  if (finish >= Finish::Mirrored) {
    material->Add(MakeRef<EnvironmentMap>(draw2d::Texture::OfColour(0xFFFFFFFF)));
  }
  return material;
}

Ref<Geometry> Body(bool skinned) {
  Shape shape = Box(10, 10, 10);
  if (skinned) shape.jointsPerVertex = 1;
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
  for (const bool skinned : {false, true}) {
    const Ref<Geometry> body = Body(skinned);
    for (int finish = 0; finish < kFinishes; ++finish) {
      for (const float alpha : {1.0f, 0.5f}) {
        const auto mesh = MakeRef<Mesh>(body, MaterialOf(static_cast<Finish>(finish), lights));
        mesh->alpha = alpha;
        mesh->castsShadows = true;
        if (skinned) mesh->animator = OneJoint();
        mesh->material->Add(MakeRef<Outline>());
        if (finish == 0) mesh->material->Add(MakeRef<XRay>());
        view->scene->Add(mesh);
      }
    }
  }
  return view;
}

}  // namespace platform::draw3d
