#include "hub/scene/house_prop.h"

namespace hub {
namespace {

constexpr float kShadowWidth = 120, kShadowDepth = 100;

}  // namespace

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
  if (const auto clip = animator->clips->Get(name)) clip->looping = looping;
  animator->Play(name);
}

void HouseProp::SetVisible(bool on) {
  if (model_) model_->mesh->visible = on;
  if (shadow_) shadow_->visible = on;
}

void HouseProp::Remove() {
  loader_->disposeAll();
  model_.reset();
  if (shadow_) shadow_->RemoveFromParent();
  shadow_.reset();
}

}  // namespace hub
