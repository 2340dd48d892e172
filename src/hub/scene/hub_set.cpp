/*
 * Sets up what the figures of the hub share: camera, light, toon look and the mask over the view.
 * The 3D view belongs to the device and not to this set, so the constructor notes the camera it
 * finds and the destructor puts it back. Figures come to Dress for their look and to NewShadow for
 * a shadow, while LightMove shifts the light a step at each call.
 */
#include "hub/scene/hub_set.h"

#include <cmath>
#include <numbers>

#include "device/device.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/shape/primitives.h"

namespace hub {

using platform::draw3d::Camera, platform::draw3d::Geometry, platform::draw3d::Light,
    platform::draw3d::LightPicker, platform::draw3d::Material, platform::draw3d::Method;

namespace {

constexpr float kPan = 180, kDistance = 400;
constexpr Vec3 kLookAt{0, 0, 100};
// Where the light comes from, and the circle on which it wanders.
constexpr float kLightX = -0.75f, kLightZ = 0.878f, kRadius = 0.3f, kSpeed = 1;
constexpr float kFadeFrom = 60, kFadeTo = 125;

}  // namespace

HubSet::HubSet(const Site& place, const HouseSourceManager& pictures)
    : pictures_(pictures),
      view_(place.ground().device.layers.view),
      former_(view_->camera()),
      orbit_(MakeRef<Camera>(), kPan, 0, kDistance),
      light_(MakeRef<Light>(Light::Kind::Direct)),
      lights_(MakeRef<LightPicker>(std::vector{light_})),
      look_(platform::draw3d::ToonLook(false)),
      mask_(MakeRef<Container>()) {
  const auto& stage = place.stage;
  orbit_.SetLookAt(kLookAt);
  // The view takes half the width of the stage and all its height: a stage 1200 wide gives it 600.
  view_->SetArea({0, 0, float(stage.width / 2), float(stage.height)});
  view_->SetCamera(orbit_.camera());
  view_->surfaceColor = 0;
  light_->direction = {kLightX, 0, kLightZ};
  light_->specular = 0.4f;
  light_->ambient = 1;
  light_->diffuse = 0.4f;
  view_->scene->Add(light_);

  mask_->touchable = false;
  mask_->SetVisible(false);
  place.top().AddAt(mask_, 0);
  const auto lines = place.NewImage("house_mask");
  mask_->Add(lines);
  // Without its picture the mask stays empty, and there is nothing to scale.
  if (!lines->texture()) return;
  // The larger ratio covers the stage on both sides. For a stage of 1000 by 600 and a picture of
  // 500 by 400 the ratios are 2 and 1.5; 1.5 would leave 250 of the width bare.
  lines->SetScale(std::max(stage.width / lines->width(), stage.height / lines->height()));
  lines->SetPosition((stage.width - lines->width()) / 2, (stage.height - lines->height()) / 2);
}

HubSet::~HubSet() {
  light_->RemoveFromParent();
  mask_->Dispose();
  view_->SetCamera(former_);
}

void HubSet::Dress(const Mesh& mesh, bool lit) const {
  for (const Ref<Method>& method : look_) mesh.material->Add(method);
  // Unlit meshes still get the toon methods, but not this set's light.
  if (lit) mesh.material->lightPicker = lights_;
}

Ref<Mesh> HubSet::NewShadow(float width, float height) const {
  const auto picture = Texture::Decode(pictures_.getATFByteArray(CHouseDB::Load_SHADOW_ATF),
                                       {.mipmaps = true, .file = CHouseDB::Load_SHADOW_ATF});
  // Callers have to reckon with no shadow at all, as when the picture cannot be had.
  if (!picture) return {};
  const auto material = MakeRef<Material>(picture);
  material->SetAlpha(0.5f);
  material->alphaBlending = true;
  const auto shadow =
      MakeRef<Mesh>(MakeRef<Geometry>(platform::draw3d::Plane(width, height)), material);
  // Hidden until its owner has placed it; otherwise it would show at the origin first.
  shadow->visible = false;
  view_->scene->Add(shadow);
  return shadow;
}

void HubSet::LightMove() {
  const double angle = angle_ * std::numbers::pi / 180;
  // The direction circles in x and y while z stays: at 0 degrees x is -0.45 and y is 0, at 90
  // degrees x is -0.75 and y is 0.3. With one degree a call, a round takes 360 calls.
  light_->direction = {kLightX + kRadius * float(std::cos(angle)), kRadius * float(std::sin(angle)),
                       kLightZ};
  angle_ += kSpeed;
}

float HubSet::AlphaAt(float x) {
  // Fades towards the right: 1 up to x = 60, 0.5 at 92.5, 0 from 125 on. The clamp holds it there
  // beyond both ends.
  return std::clamp((kFadeTo - x) / (kFadeTo - kFadeFrom), 0.f, 1.f);
}

}  // namespace hub
