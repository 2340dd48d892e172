/*
 * Loads a figure in stages and keeps it by id. Model file, parsed model, picture file and texture
 * follow one another, each answer starting the next stage, and Finish ends the chain at the first
 * failure or after the texture. loadWaData_, callBack_, model_ and texture_ belong to the load in
 * hand, while pemowaArr_ outlives it. The clips of actionPath come in a second chain after the
 * answer, with isLoad_ already false, so the next load3D breaks it off.
 */
#include "hub/scene/safe_load_3d.h"

#include "base/events/guarded.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/material/material.h"
#include "platform/storage/files.h"

namespace hub {

using base::MakeRef;
using base::Value;
using platform::draw2d::Texture;
using platform::draw3d::Animator, platform::draw3d::Clip, platform::draw3d::ClipSet,
    platform::draw3d::Material, platform::draw3d::ModelAnswer, platform::draw3d::ModelPart;

Ref<Material> NewHubMaterial(Ref<Texture> texture) {
  const auto material = MakeRef<Material>(std::move(texture));
  material->bothSides = true;
  material->alphaThreshold = 0.5f;
  material->specular = 0.18f;
  material->ambient = 0.8f;
  return material;
}

// Takes the mesh out of its parent before letting go of it, because others may still hold a
// reference. A second call finds no mesh and returns. Whoever keeps the item sees a null mesh from
// then on.
void ModelItem::disposeItem() {
  id.clear();
  if (!mesh) return;
  mesh->RemoveFromParent();
  if (mesh->animator) mesh->animator->Stop();
  mesh.reset();
}

// ---- Loading

void SafeLoad3D::load3D(const Value& row, CallBack callBack) {
  if (isLoad_) return;
  stopLoader();  // the extra clips of the last one
  isLoad_ = true;
  loadWaData_ = row;
  callBack_ = std::move(callBack);
  const std::string path = row["modelPath"].textOr("");
  if (!path.empty()) return LoadFile(path, &SafeLoad3D::OnModelFile);
  // A row without a model path fails too, but through a timer, so that the answer does not arrive
  // while load3D is still running.
  scope_.Own(ground_.app.time.timers.After(0, {this, [this] { Finish(LOAD_ERR); }}));
}

// Reads, parsing and the timer are owned by the scope and end with it, without an answer. The
// texture is not, so raising loads_ is what makes its late answer void.
void SafeLoad3D::stopLoader() {
  scope_.Clear();
  ++loads_;
  isLoad_ = false;
  callBack_ = {};
  model_ = {};
  texture_.reset();
}

void SafeLoad3D::LoadFile(const std::string& path,
                          void (SafeLoad3D::*next)(const Ref<base::Bytes>& bytes)) {
  scope_.Own(ground_.files.ReadAsync(
      path, {this, [this, next](Ref<base::Bytes> bytes) { (this->*next)(bytes); }}));
}

void SafeLoad3D::OnModelFile(const Ref<base::Bytes>& bytes) {
  if (!bytes) return Finish(LOAD_ERR);
  scope_.Own(platform::draw3d::ReadModel(ground_.app.time, bytes, {this, &SafeLoad3D::OnModel}));
}

void SafeLoad3D::OnModel(const ModelAnswer& answer) {
  const auto& parts = answer.model.parts;
  if (parts.empty() || !parts[0].geometry || !parts[0].skeleton) {
    const std::string why = answer.error.empty() ? "no figure with joints" : answer.error;
    base::ReportError("model of the hub", loadWaData_["modelPath"].toText() + ": " + why);
    return Finish(LOAD_ERR);
  }
  model_ = answer.model;
  LoadFile(loadWaData_["picPath"].textOr(""), &SafeLoad3D::OnPicture);
}

void SafeLoad3D::OnPicture(const Ref<base::Bytes>& bytes) {
  if (!bytes) return Finish(LOAD_ERR);
  texture_ = Texture::Load(ground_.app.time.workers, bytes,
                           [self = base::Weak<SafeLoad3D>(this), load = loads_](const auto& error) {
                             if (self && self->loads_ == load) self->OnTexture(error);
                           },
                           {.mipmaps = true, .file = loadWaData_["picPath"].toText()});
}

void SafeLoad3D::OnTexture(const std::string& error) {
  if (!error.empty()) return Finish(LOAD_ERR);
  const ModelPart& part = model_.parts[0];
  const auto clips = MakeRef<ClipSet>(loadWaData_["jpv"].toInt());
  // Clips may sit at the part or at the model as a whole; both kinds go into one set.
  for (const Ref<Clip>& clip : part.clips) clips->Add(clip);
  for (const Ref<Clip>& clip : model_.clips) clips->Add(clip);
  const auto item = MakeRef<ModelItem>();
  item->id = loadWaData_["id"].toText();
  item->mesh = MakeRef<Mesh>(part.geometry, NewHubMaterial(texture_));
  item->mesh->animator = MakeRef<Animator>(clips, part.skeleton);
  item->mesh->animator->automatic = false;
  pemowaArr_[item->id] = item;
  Finish(LOAD_OK);
}

void SafeLoad3D::Finish(const std::string& result) {
  // Everything of this load is put away, and the clip chain started, before the callback runs: it
  // may call load3D at once, which stops that chain and replaces loadWaData_. Started afterwards,
  // the old clips would be added under the row of the new model.
  const CallBack callBack = std::exchange(callBack_, {});
  const std::string actions = loadWaData_["actionPath"].textOr("");
  model_ = {};
  texture_.reset();
  isLoad_ = false;
  if (result == LOAD_OK && !actions.empty()) LoadFile(actions, &SafeLoad3D::OnClipFile);
  callBack(result);
}

// ---- Extra clips: whoever plays one that is missing stands still

void SafeLoad3D::OnClipFile(const Ref<base::Bytes>& bytes) {
  if (!bytes) return OnClips({.error = "missing"});
  scope_.Own(platform::draw3d::ReadModel(ground_.app.time, bytes, {this, &SafeLoad3D::OnClips}));
}

void SafeLoad3D::OnClips(const ModelAnswer& answer) {
  if (!answer.error.empty()) {
    base::ReportError("clips of the hub", loadWaData_["actionPath"].toText() + ": " + answer.error);
  }
  // The model may have been deleted while its clips were read; then they are dropped. Otherwise
  // they join the set that its animator already uses.
  const auto item = getModel(loadWaData_["id"].toText());
  if (!item) return;
  const auto& clips = item->mesh->animator->clips;
  for (const Ref<Clip>& clip : answer.model.AllClips()) clips->Add(clip);
}

// ---- What is there

Ref<ModelItem> SafeLoad3D::getModel(const std::string& id) const {
  const auto found = pemowaArr_.find(id);
  return found == pemowaArr_.end() ? nullptr : found->second;
}

void SafeLoad3D::delModel(const std::string& id) {
  const auto found = pemowaArr_.extract(id);
  if (found) found.mapped()->disposeItem();
}

void SafeLoad3D::disposeAll() {
  stopLoader();
  for (const auto& [id, item] : pemowaArr_) item->disposeItem();
  pemowaArr_.clear();
}

}  // namespace hub
