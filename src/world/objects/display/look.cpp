// How an object looks in the lit scene: its shadow, the lights on it, its colours. What is asked
// for before the model is there is kept and applied to its meshes.
#include <algorithm>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/model/animator.h"
#include "world/objects/display/display_object.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;
using platform::draw3d::Material;
using platform::draw3d::Method;

// Defined here and not in the header, so only this .cpp can use it. With no body it does nothing,
// which is why wishes that must outlast a body are kept in fields.
template <class Change>
void DisplayObject::EachMaterial(Change change) const {
  for (const Ref<Mesh>& mesh : bodyList_) {
    change(*mesh->material);
    for (const Ref<Material>& material : mesh->moreMaterials) {
      if (material) change(*material);
    }
  }
}

// All meshes, or the first of that name.
template <class Change>
void DisplayObject::EachMeshNamed(const std::string& name, Change change) const {
  for (const Ref<Mesh>& mesh : bodyList_) {
    if (!name.empty() && mesh->name != name) continue;
    // Only the mesh's main material; moreMaterials are left out, unlike in EachMaterial.
    change(*mesh->material);
    if (!name.empty()) return;
  }
}

// ---- Shadows

void DisplayObject::SetUseShadow(int mode) {
  // Settled before the comparison, so useShadow_ holds what was chosen and not kAutomatic.
  if (mode == kAutomatic) mode = world.tier.CouldPlay("UseShadow") ? kCast : kPlane;
  if (mode == useShadow_) return;
  useShadow_ = mode;
  shadowDirty_ = true;
  // Hidden for every change of mode; ShowPlane brings it back for kPlane.
  if (shadow_) shadow_->visible = false;
  if (mode == kPlane) ShowPlane();
  Cast(mode == kCast);
}

void DisplayObject::Cast(bool on) {
  // Kept because there may be no meshes yet; ApplyLook passes it to those that arrive.
  castShadows_ = on;
  for (const Ref<Mesh>& mesh : bodyList_) mesh->castsShadows = on;
}

void DisplayObject::ShowPlane() {
  // Made when first needed and from then on only shown or hidden, until Release drops it.
  if (!shadow_) {
    shadow_ = world.marks.Make(Marks::kShadow);
    shadowContain->Add(shadow_);
  }
  shadow_->visible = true;
}

void DisplayObject::PlaceShadow() {
  shadowDirty_ = false;
  Vector at = place_;
  if (const FrameRecord* frame = currentData()) {
    at.x += frame->shadowOffset.x;
    at.y += frame->shadowOffset.y;
  }
  if (animatorType() == ANIMATION_SKELETON) {
    // The shadow lies under the joint with index 1, not under the object's origin, so it goes
    // along when an action carries the body away. Its height plays no part.
    const Vector middle = GetSkeletonPose(1);
    at.x += middle.x;
    at.z += middle.z;
  }
  constexpr double kAboveGround = 3;
  // The height comes from the ground under the object's own x and z: ground at 20 puts the shadow
  // at 23. at.y goes only into the fade below.
  shadowContain->SetPosition(
      {float(at.x), float(world.map.GetHeight(x(), z()) + kAboveGround), float(at.z)});
  // Only after the position is set, because the ring hangs on shadowContain too and needs its
  // place also without a plane.
  if (!shadow_ || !shadow_->visible || !role()) return;
  // The higher the object, the fainter and smaller its shadow: 0.7 at a height of 100, and from
  // 300 on it stays at 0.1.
  const double fade = std::max(1 - 0.003 * at.y, 0.1);
  const Vector& scale = role()->shadowScale;
  shadow_->alpha = float(fade);
  shadow_->SetScale({float(scale.x * fade * scaleX()), float(scale.y * fade * scaleY()),
                     float(scale.z * fade * scaleZ())});
}

void DisplayObject::SetHighLightShadow(int on) {
  highLightShadow_ = on;
  // The ring is a display object of its own, made at the first wish and afterwards only shown or
  // hidden. Its id is set before SetURL because the load is filed under it.
  if (on != 0 && !ring_) {
    ring_ = MakeRef<DisplayObject>(world);
    ring_->id = id + "_circle_shadow";
    ring_->SetURL(SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_ROLE, "fighterg10000"));
    shadowContain->Add(ring_->pointer);
  }
  if (ring_) ring_->SetVisible(on != 0);
}

// ---- Lights

void DisplayObject::SetLightPicker(bool on, const std::string& mesh) {
  lightPicker_ = on;
  lightMesh_ = mesh;
  ApplyLightPicker();
}

void DisplayObject::ApplyLightPicker() {
  // Unset means that nobody has asked, and the materials stay as they are; that differs from
  // false, which takes the lights off.
  if (!lightPicker_) return;
  EachMeshNamed(lightMesh_, [&](Material& material) {
    *lightPicker_ ? world.map.AddMaterialLightPicker(material)
                  : world.map.RemObjectLightPicker(material);
  });
}

void DisplayObject::SetLightShadows(bool on, const std::string& mesh) {
  lightShadows_ = on;
  shadowMesh_ = mesh;
  ApplyLightShadows();
}

void DisplayObject::ApplyLightShadows() {
  // Unset leaves the materials untouched, as with the light picker.
  if (!lightShadows_) return;
  EachMeshNamed(shadowMesh_, [&](Material& material) {
    *lightShadows_ ? world.map.AddShadows(material) : world.map.RemShadows(material);
  });
}

// ---- Colours

void DisplayObject::SetCartoon(bool on) {
  cartoon_ = on;
  ApplyCartoon();
}

void DisplayObject::ApplyCartoon() {
  // Waits for the role, which says how the look is made. There is also nothing to do when it is
  // off and was never made for this body.
  if (!role() || (!cartoon_ && toonLook_.empty())) return;
  // Made once per body and shared by all its materials. It is kept when switched off, so that the
  // same methods can be removed and added again.
  if (cartoon_ && toonLook_.empty()) {
    const auto look = platform::draw3d::ToonLook(role()->cartoonShowInner);
    toonLook_.assign(look.begin(), look.end());
  }
  for (const Ref<Method>& method : toonLook_) {
    // The outline stays: it is part of the figure.
    const bool isOutline = method->kind == Method::Kind::Outline;
    EachMaterial([&](Material& material) {
      if (cartoon_) {
        material.Add(method);
      } else if (!isOutline) {
        material.Remove(method);
      }
    });
  }
}

void DisplayObject::Wear(const std::string& skin) {
  // Not kept for later: without a model, or with a name that it does not have, nothing changes,
  // and the next model comes with its own pictures.
  if (!model_) return;
  const auto found = model_->allTexture.find(skin);
  if (found == model_->allTexture.end()) return;
  EachMaterial([&](Material& material) { material.texture = found->second; });
}

double DisplayObject::alpha() const {
  if (particle_) return particle_->alpha();
  // The first mesh speaks for all, since SetAlpha writes the same value to every material.
  return bodyList_.empty() ? 1 : bodyList_[0]->material->alpha();
}

void DisplayObject::SetAlpha(double alpha) {
  if (particle_) particle_->SetAlpha(alpha);
  EachMaterial([&](Material& material) { material.SetAlpha(float(alpha)); });
}

std::string DisplayObject::blendMode() const {
  return bodyList_.empty() ? "" : std::string(bodyList_[0]->material->blendModeName());
}

void DisplayObject::SetBlendMode(const std::string& mode) {
  for (const Ref<Mesh>& mesh : bodyList_) mesh->material->SetBlendModeName(mode);
}

void DisplayObject::AddMethod(const Ref<Method>& method) {
  // This kind also needs the meshes in another layer. RemoveMethod puts them back to Plain,
  // whatever layer they had before.
  if (method->kind == Method::Kind::XRay) {
    for (const Ref<Mesh>& mesh : bodyList_) mesh->layer = Mesh::Layer::Avatar;
  }
  EachMaterial([&](Material& material) { material.Add(method); });
}

void DisplayObject::RemoveMethod(const Ref<Method>& method) {
  if (method->kind == Method::Kind::XRay) {
    for (const Ref<Mesh>& mesh : bodyList_) mesh->layer = Mesh::Layer::Plain;
  }
  EachMaterial([&](Material& material) { material.Remove(method); });
}

bool DisplayObject::HasMethod(const Ref<Method>& method) const {
  return !bodyList_.empty() && bodyList_[0]->material->Has(method);
}

void DisplayObject::AddSelfMethods() {
  // This one method is shared by reference, also with objects that took it over in LookLike. The
  // fogs are made anew from their records for each body.
  if (selfColorMatrixMethod) AddMethod(selfColorMatrixMethod);
  for (const Ref<Method>& method : world.map.MakeMethods(selfMethodDataArr)) AddMethod(method);
}

void DisplayObject::LookLike(const DisplayObject& other) {
  // A set mode, so ApplyLook does not take the role's. The other wishes are only copied here and
  // reach the meshes when the model arrives.
  SetUseShadow(kNone);
  lightPicker_ = other.lightPicker_;
  lightMesh_ = other.lightMesh_;
  lightShadows_ = other.lightShadows_;
  shadowMesh_ = other.shadowMesh_;
  cartoon_ = other.cartoon_;
  selfColorMatrixMethod = other.selfColorMatrixMethod;
  selfMethodDataArr = other.selfMethodDataArr;
}

// The model has arrived.
void DisplayObject::ApplyLook() {
  if (useShadow_ == kByRole) SetUseShadow(role()->useShadow);
  ApplyCartoon();
  ApplyLightPicker();
  ApplyLightShadows();
  // A wish to cast from before the load found no meshes; this passes it to the new ones.
  Cast(castShadows_);
  AddSelfMethods();
}

}  // namespace world
