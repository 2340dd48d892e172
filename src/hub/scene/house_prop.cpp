/*
 * Loads a small model with its shadow, places both from a fixed look and keeps one clip going.
 * Load only asks for the files; OnModel does the rest when they arrive and ends with OnLoaded,
 * where a derived class can join in. Until then there is no model, so Play and OnSurface must wait
 * for isLoaded, while SetVisible and Remove check for themselves.
 */
#include "hub/scene/house_prop.h"

namespace hub {
namespace {

constexpr float kShadowWidth = 120, kShadowDepth = 100;

}  // namespace

// The look is kept by reference and read again when the model arrives, so it must live as long as
// the prop.
HouseProp::HouseProp(const Site& place, HubSet& set, const Look& look)
    : place_(place), set_(set), look_(look), loader_(MakeRef<SafeLoad3D>(place.ground())) {}

void HouseProp::Load() {
  loader_->load3D(Value::Record({{"id", look_.id},
                                 {"modelPath", look_.model},
                                 {"picPath", look_.picture},
                                 {"jpv", 3}}),
                  {this, &HouseProp::OnModel});
}

void HouseProp::OnModel(const std::string& result) {
  // A failed reading ends here: no model, no shadow and no OnLoaded.
  if (result != SafeLoad3D::LOAD_OK) return;
  model_ = loader_->getModel(look_.id);
  set_.Dress(*model_->mesh, false);
  model_->mesh->SetScale(look_.scale);
  model_->mesh->SetPosition(look_.place);
  model_->mesh->rotationY = look_.turn;
  model_->mesh->animator->automatic = true;
  Play(look_.stands, true);
  set_.view().scene->Add(model_->mesh);
  shadow_ = set_.NewShadow(kShadowWidth, kShadowDepth);
  if (shadow_) {
    shadow_->SetPosition(look_.shadow);
    shadow_->SetScale(look_.shadowScale);
    shadow_->visible = true;
  }
  OnLoaded();
}

void HouseProp::Play(std::string_view name, bool looping) {
  const auto& animator = model_->mesh->animator;
  // Looping is set on the clip itself, before it starts. A name that is not found skips this, but
  // still goes to the animator.
  if (const auto clip = animator->clips->Get(name)) clip->looping = looping;
  animator->Play(name);
}

void HouseProp::SetVisible(bool on) {
  // A wish made before the model arrives is not remembered.
  if (model_) model_->mesh->visible = on;
  if (shadow_) shadow_->visible = on;
}

Rect HouseProp::OnSurface() const {
  using platform::draw3d::Bounds, platform::draw3d::Vec4;
  const Bounds box = model_->mesh->bounds();
  const auto transform = model_->mesh->SceneTransform();
  Bounds seen;
  // The three bits of the number choose the corner: 5 is 4 + 1, so it takes max x, min y and max
  // z. All eight are projected, since a turned box can have any of them outermost on the surface.
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 at{corner & 1 ? box.max.x : box.min.x, corner & 2 ? box.max.y : box.min.y,
                  corner & 4 ? box.max.z : box.min.z};
    const auto place = set_.view().Project(Vec3(transform * Vec4(at, 1)));
    seen.Add(Vec3(place.x, place.y, 0));
  }
  return {seen.min.x, seen.min.y, seen.size().x, seen.size().y};
}

void HouseProp::Remove() {
  loader_->disposeAll();
  model_.reset();
  if (shadow_) shadow_->RemoveFromParent();
  shadow_.reset();
}

}  // namespace hub
