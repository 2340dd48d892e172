#include "world/resources/resource_manager.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/fields/field_check.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/model.h"
#include "world/resources/config.h"
#include "world/world.h"
#include "writing/role/role.h"

namespace world {
namespace {

using base::MakeRef;
using base::Ref;
using base::Value;
namespace draw2d = platform::draw2d;
namespace draw3d = platform::draw3d;

constexpr double kPurgeMs = 5000;
constexpr std::size_t kMostSlips = 100;
constexpr const char* kMaterialAttri[] = {"alpha",     "alphaThreshold", "alphaBlending",
                                          "blendMode", "bothSides",      "repeat",
                                          "mipmap",    "specular",       "gloss"};

std::string ExtensionOf(std::string_view file) {
  std::string extension(file.substr(std::min(file.rfind('.') + 1, file.size())));
  for (char& letter : extension) letter = static_cast<char>(std::tolower(letter));
  return extension;
}

std::string PathIn(const std::string& folder, std::string_view file) {
  return file.find('/') == file.npos ? folder + "/" + std::string(file) : std::string(file);
}

Ref<draw3d::Material> Dress(const ResourceData& model, const Value& name, bool highEffect,
                            const Shine& shine) {
  const Value& entry = model.role->data["texture"][name.toText()];
  const auto texture = model.allTexture.find(name.toText());
  auto material = MakeRef<draw3d::Material>(
      texture == model.allTexture.end() ? Ref<draw2d::Texture>() : texture->second);
  const bool setsShine = !entry["specular"].isNothing() || !entry["gloss"].isNothing();
  if (!setsShine && highEffect) {
    material->specular = static_cast<float>(shine.specular);
    material->gloss = static_cast<float>(shine.gloss);
  }
  for (const char* attribute : kMaterialAttri) {
    if (!entry[attribute].isNothing()) material->SetProperty(attribute, entry[attribute]);
  }
  const auto bump = model.allTexture.find(entry["bump"].textOr(""));
  if (highEffect && bump != model.allTexture.end()) material->normalMap = bump->second;
  return material;
}

}  // namespace

std::vector<Ref<draw3d::Mesh>> ResourceData::Clone(bool highEffect, const Shine& shine) const {
  std::vector<Ref<draw3d::Mesh>> meshes;
  for (const MeshData& data : mesh) {
    const Value& names = role->data["mesh_texture"][data.name];
    auto copy = MakeRef<draw3d::Mesh>(data.geometry, Dress(*this, names[0], highEffect, shine));
    copy->name = data.name;
    const std::size_t parts = data.geometry->shape().subMeshes.size();
    for (std::size_t i = 1; i < parts; ++i) {
      const Value& name = names[i].toBool() ? names[i] : names[0];
      copy->moreMaterials.push_back(Dress(*this, name, highEffect, shine));
    }
    if (data.clips && data.skeleton) {
      // Meshes on one skeleton are one body, and whoever moves the first moves it all.
      const bool isWithFirst = !meshes.empty() && data.skeleton == mesh[0].skeleton;
      copy->animator =
          isWithFirst ? meshes[0]->animator : MakeRef<draw3d::Animator>(data.clips, data.skeleton);
      copy->animator->automatic = false;
    }
    meshes.push_back(std::move(copy));
  }
  return meshes;
}

// What a worker brings back. It is handed over whole.
struct ResourceManager::Reading {
  explicit Reading(const platform::storage::Files& files) : config(files) {}

  Config config;
  std::string key, error;
  std::string clips;  // their file; none: the model is read
  Ref<RoleDescriptor> role;
  std::vector<std::string> slips;  // of the pen, in its description
  draw3d::Model model;
  struct Picture {
    std::string name, key;
    Ref<draw2d::Bitmap> bitmap;  // none: the texture is there already
  };
  std::vector<Picture> pictures;
  std::map<std::string, Ref<draw2d::Texture>> known;  // held until the answer
  bool isParticle = false;

  void Run();
  // Its description is a script, whose object is made between two frames.
  bool isScript() const { return clips.empty() && config.format == Config::FORMAT_SCRIPT; }

 private:
  void ReadMesh(const std::string& file);
  void CheckDress() const;
  void ReadPictures();
};

void ResourceManager::Reading::Run() {
  if (isScript()) return;
  try {
    if (!clips.empty()) return ReadMesh(clips);
    if (!config.data.isRecord()) throw std::runtime_error("no description");
    const std::string file = config.data["mesh"].textOr("");
    const std::string ver = config.data["ver"].textOr("");
    if (ver != "2.00") throw std::runtime_error("unknown ver:" + ver);
    const std::string extension = ExtensionOf(file);
    isParticle = extension == "awp";
    slips = base::SlipsOf(base::TableOf<writing::Role>(), config.data);
    slips.resize(std::min(slips.size(), kMostSlips));
    role = MakeRef<RoleDescriptor>(config.data);
    if (isParticle) return;
    ReadMesh(file);
    CheckDress();
    ReadPictures();
  } catch (const std::exception& fault) {
    error = key + ": " + fault.what();
  }
}

void ResourceManager::Reading::ReadMesh(const std::string& file) {
  const Ref<base::Bytes> bytes = config.LoadBinary(file);
  if (!bytes) throw std::runtime_error(file + " is missing");
  model = draw3d::ReadAt(file, [&] { return draw3d::DecodeModel(bytes->span()); });
  if (clips.empty() && model.parts.empty()) throw std::runtime_error(file + " holds no mesh");
}

// Nobody would see a mesh without a texture.
void ResourceManager::Reading::CheckDress() const {
  for (const draw3d::ModelPart& part : model.parts) {
    const Value& names = role->data["mesh_texture"][part.name];
    if (!names[0].toBool()) throw std::runtime_error("no texture for mesh '" + part.name + "'");
    for (const Value& name : names.items()) {
      if (!name.toBool() || role->data["texture"][name.toText()].isRecord()) continue;
      throw std::runtime_error("no texture '" + name.toText() + "'");
    }
  }
}

void ResourceManager::Reading::ReadPictures() {
  for (const auto& [name, entry] : config.data["texture"].entries()) {
    const std::string file = entry["url"].textOr("");
    Picture picture{std::string(name), PathIn(config.url, file), {}};
    if (!known.contains(picture.key)) {
      const Ref<base::Bytes> bytes = config.LoadBinary(file);
      if (!bytes) throw std::runtime_error(file + " is missing");
      const draw2d::Picture decoded = draw2d::DecodePicture(bytes->span());
      if (!decoded.bitmap) throw std::runtime_error(file + ": " + decoded.error);
      picture.bitmap = decoded.bitmap;
    }
    pictures.push_back(std::move(picture));
  }
}

ResourceManager::ResourceManager(World& world)
    : world_(world), purging_(world.time.timers.Every(kPurgeMs, [this] { Purge(); })) {}

ResourceManager::~ResourceManager() {
  purging_.Cancel();
  Clear();
}

std::string ResourceManager::KeyOf(const Request& request) {
  if (request.resource) return PathIn(request.resource->url, request.clips);
  const bool isPath = request.url.find('/') != request.url.npos || request.baseURL.empty();
  return isPath ? request.url : request.baseURL + "/" + request.url;
}

void ResourceManager::Load(Request request) {
  DelLoad(request.id);
  queue_.push_back({std::move(request), world_.time.clock.frame()});
  Serve();
}

void ResourceManager::DelLoad(const std::string& id) {
  const auto found = std::find_if(queue_.begin(), queue_.end(),
                                  [&](const Waiting& waiting) { return waiting.request.id == id; });
  if (found == queue_.end()) return;
  const bool isCurrent = found == queue_.begin();
  queue_.erase(found);
  if (!isCurrent) return;
  reading_.Cancel();
  serving_.Cancel();
  Serve();
}

void ResourceManager::Clear() {
  queue_.clear();
  reading_.Cancel();
  serving_.Cancel();
}

bool ResourceManager::isThere(const Request& request) const {
  const std::string key = KeyOf(request);
  return request.resource ? request.resource->extendAnimations.contains(key) : cache_.contains(key);
}

void ResourceManager::Serve() {
  if (queue_.empty() || reading_.active() || serving_.active()) return;
  if (isThere(queue_.front().request)) {
    serving_ = world_.time.frames.AfterFrames(1, [this] { ServeCached(); });
  } else {
    StartReading();
  }
}

// All that are at hand and were asked for in an earlier frame.
void ResourceManager::ServeCached() {
  serving_ = {};
  const std::int64_t frame = world_.time.clock.frame();
  while (!queue_.empty() && queue_.front().frame < frame && !reading_.active()) {
    const Request& request = queue_.front().request;
    if (!isThere(request)) break;
    Complete(request.resource ? request.resource : Get(KeyOf(request)), "");
  }
  Serve();
}

void ResourceManager::StartReading() {
  const Request& request = queue_.front().request;
  const auto reading = std::make_shared<Reading>(world_.files);
  reading->key = KeyOf(request);
  reading->clips = request.clips;
  for (const auto& [key, texture] : textures_) {
    if (const auto shared = texture.Lock()) reading->known.emplace(key, shared);
  }
  reading_ = world_.time.workers.Run(
      [reading, zip = request.zip, name = request.url, base = request.baseURL] {
        reading->config.Init(name, base, zip);
        reading->Run();
      },
      [this, reading] { Finish(reading); });
}

Ref<ResourceData> ResourceManager::Build(Reading& reading) {
  auto data = MakeRef<ResourceData>();
  data->url = reading.key;
  data->role = reading.role;
  const int joints = reading.role->data["skeletonJoints"].toInt();
  for (draw3d::ModelPart& part : reading.model.parts) {
    MeshData mesh{part.name, part.geometry, {}, part.skeleton};
    if (part.skeleton) {
      data->type = ANIMATION_SKELETON;
      mesh.clips = MakeRef<draw3d::ClipSet>(joints);
      for (const auto& clip : part.clips) mesh.clips->Add(clip);
    }
    data->mesh.push_back(std::move(mesh));
  }
  if (reading.isParticle) data->type = ANIMATION_PARTICLE;
  for (const Reading::Picture& picture : reading.pictures) {
    base::Weak<draw2d::Texture>& shared = textures_[picture.key];
    Ref<draw2d::Texture> texture = shared.Lock();
    if (!texture && picture.bitmap)
      texture = draw2d::Texture::Make(picture.bitmap, {.mipmaps = true});
    shared = texture;
    data->allTexture[picture.name] = texture;
  }
  return data;
}

void ResourceManager::Finish(const std::shared_ptr<Reading>& reading) {
  if (reading->isScript()) {
    reading->config.TakeFields(world_.scripts);
    reading_ = world_.time.workers.Run([reading] { reading->Run(); },
                                       [this, reading] { Finish(reading); });
    return;
  }
  reading_ = {};
  for (const std::string& slip : reading->slips) world_.Trace(reading->key + ": " + slip);
  if (queue_.empty()) return;
  Ref<ResourceData> data = queue_.front().request.resource;
  if (reading->error.empty() && data) {
    data->extendAnimations.insert(reading->key);
    const Ref<draw3d::ClipSet>& played = data->mesh[0].clips;  // the other meshes stand still
    for (const auto& clip : reading->model.AllClips()) played->Add(clip);
  } else if (reading->error.empty()) {
    data = Build(*reading);
    cache_[reading->key].data = data;
  }
  if (!reading->error.empty()) base::ReportError("model", reading->error);
  Complete(data, reading->error);
  Serve();
}

void ResourceManager::Complete(const Ref<ResourceData>& data, const std::string& error) {
  const Request request = std::move(queue_.front().request);
  queue_.pop_front();
  if (error.empty() && !request.resource) ++cache_[KeyOf(request)].refCount;
  base::Guarded("model", [&] {
    if (error.empty() && request.ok) request.ok(data);
    if (!error.empty() && request.error) request.error(error);
  });
}

void ResourceManager::Set(const std::string& url, const Ref<ResourceData>& data) {
  data->url = url;
  cache_[url].data = data;
}

Ref<ResourceData> ResourceManager::Get(const std::string& url) const {
  const auto found = cache_.find(url);
  return found == cache_.end() ? Ref<ResourceData>() : found->second.data;
}

void ResourceManager::Put(const std::string& url, double keepSeconds) {
  const auto found = cache_.find(url);
  if (found == cache_.end() || --found->second.refCount > 0) return;
  found->second.refCount = 0;
  found->second.until = world_.time.clock.now() + keepSeconds * 1000;
  if (keepSeconds <= 0) TryPut(url);
}

void ResourceManager::TryPut(const std::string& url) {
  const auto found = cache_.find(url);
  if (found == cache_.end() || found->second.refCount > 0) return;
  cache_.erase(found);
}

void ResourceManager::ReleaseAll() {
  Clear();
  std::vector<std::string> free;
  for (const auto& [url, node] : cache_) {
    if (node.refCount <= 0) free.push_back(url);
  }
  for (const std::string& url : free) TryPut(url);
  std::erase_if(textures_, [](const auto& entry) { return !entry.second; });
}

void ResourceManager::Purge() {
  const double now = world_.time.clock.now();
  std::vector<std::string> old;
  for (const auto& [url, node] : cache_) {
    if (node.refCount <= 0 && node.until > 0 && node.until <= now) old.push_back(url);
  }
  for (const std::string& url : old) TryPut(url);
}

}  // namespace world
