/*
 * Finds model files in the application's folder and turns them into lit meshes, ready for a scene.
 * The list of files and the light are made once, in the constructor. A path from Find goes to
 * Make, which decodes the model, gets its picture through TextureOf and gives all parts one
 * material. Open is independent of this: it fits a view to the surface and puts its renderer into
 * the loop.
 */
#include "showroom/draw3d/figures.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/app/application.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/model.h"
#include "platform/draw3d/render/scene_renderer.h"

namespace showroom {
namespace {

using namespace platform::draw3d;
using base::MakeRef;

constexpr std::string_view kModelFiles[] = {".ad3", ".awd", ".3ds", ".md5mesh"};

// The path is empty or ends with a slash, as do the names of folders in the list, so joining them
// needs no separator. A folder is never taken for a model, since its name ends with the slash.
void FindModels(const platform::storage::Folder& folder, const std::string& path,
                std::vector<std::string>& files) {
  for (const std::string& name : folder.List(path)) {
    if (name.ends_with('/')) FindModels(folder, path + name, files);
    const bool isModel = std::any_of(std::begin(kModelFiles), std::end(kModelFiles),
                                     [&](std::string_view end) { return name.ends_with(end); });
    if (isModel) files.push_back(path + name);
  }
}

}  // namespace

void Open(const Ref<View>& view, platform::app::Application& app) {
  const auto size = app.surface.size();
  view->SetArea({0, 0, static_cast<float>(size.width), static_cast<float>(size.height)});
  app.loop.renderers.Insert(MakeRef<SceneRenderer>(view, app));
}

Figures::Figures(base::Time& time) : storage_(time), light_(MakeRef<Light>(Light::Kind::Direct)) {
  FindModels(storage_.application(), "", files_);
  light_->direction = {0.55f, -0.75f, 0.75f};
  light_->ambientColor = 0xFFEAF0;
  light_->ambient = 0.8f;
  light_->diffuse = 0.36f;
  light_->castsShadows = true;
  lights_ = MakeRef<LightPicker>(std::vector{light_});
}

// A part of the path is enough, and the first match in the order of listing wins. Finding nothing
// throws, so a returned path is always one from the list.
std::string Figures::Find(std::string_view text) const {
  for (const std::string& file : files_) {
    if (file.find(text) != file.npos) return file;
  }
  throw std::runtime_error(fmt::format("no model file in {} has \"{}\" in its path",
                                       storage_.application().place(), text));
}

// Models of the hub have a picture of their own name beside them; all others wear a skin.
Ref<platform::draw2d::Texture> Figures::TextureOf(const std::string& file) const {
  const std::string folder = file.substr(0, file.rfind('/') + 1);
  // For a/b/hero.ad3 this tries a/b/hero.atf and then a/b/skin.atf. With neither there, the result
  // is a null reference.
  for (const std::string& place : {file.substr(0, file.rfind('.')) + ".atf", folder + "skin.atf"}) {
    if (const auto bytes = storage_.Read(place)) return platform::draw2d::Texture::Decode(bytes);
  }
  return {};
}

Ref<Mesh> Figures::Make(const std::string& file) const {
  const auto bytes = storage_.Read(file);
  Check(bytes != nullptr, "{} is missing", file);
  const Model model = ReadAt(file, [&] { return DecodeModel(bytes->span()); });
  Check(!model.parts.empty(), "{} holds no mesh", file);

  // The first part becomes the mesh that is returned, and the others its children. Only the first
  // gives its name, clips and skeleton.
  const ModelPart& part = model.parts.front();
  auto material = MakeRef<Material>(TextureOf(file));
  material->lightPicker = lights_;
  material->specular = 0.18f;
  auto mesh = MakeRef<Mesh>(part.geometry, material);
  mesh->name = part.name;
  for (const ModelPart& more : std::span(model.parts).subspan(1)) {
    mesh->Add(MakeRef<Mesh>(more.geometry, material));
  }
  // Models without clips end here: they have no animator, no toon look and do not cast shadows.
  // Callers must check the animator before they use it.
  if (part.clips.empty()) return mesh;

  const auto clips = MakeRef<ClipSet>();
  for (const Ref<Clip>& clip : part.clips) clips->Add(clip);
  mesh->animator = MakeRef<Animator>(clips, part.skeleton);
  for (const Ref<Method>& method : ToonLook()) {
    if (const auto outline = method.as<Outline>()) outline->color = kInk;
    // The material is shared, so the look reaches the child meshes too.
    material->Add(method);
  }
  mesh->castsShadows = true;
  return mesh;
}

}  // namespace showroom
