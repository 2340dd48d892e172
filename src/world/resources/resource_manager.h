// resource_manager.h
// Models by their directories. One is read beside the frames and kept; each object gets meshes and
// materials of its own over the shared shapes, textures and clips. A model that nobody shows any
// longer stays for a while: it often comes back.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/codec/zip.h"
#include "base/events/callback.h"
#include "base/life/scope.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/model/clip.h"
#include "platform/draw3d/scene/mesh.h"
#include "world/resources/role_descriptor.h"

namespace world {

class World;

enum AnimationType { ANIMATION_NONE, ANIMATION_SPRITE_SHEET, ANIMATION_SKELETON, ANIMATION_PARTICLE };

struct MeshData {
  std::string name;
  base::Ref<platform::draw3d::Geometry> geometry;
  base::Ref<platform::draw3d::ClipSet> clips;  // none: it never moves
  base::Ref<platform::draw3d::Skeleton> skeleton;
};

struct Shine {
  double specular = 1, gloss = 0;
};

class ResourceData : public base::Counted {
 public:
  std::string url;
  base::Ref<RoleDescriptor> role;
  AnimationType type = ANIMATION_NONE;
  std::vector<MeshData> mesh;
  std::map<std::string, base::Ref<platform::draw2d::Texture>> allTexture;
  std::set<std::string> extendAnimations;  // files of clips that came later

  // Meshes for one object. `shine`: of materials that set none.
  std::vector<base::Ref<platform::draw3d::Mesh>> Clone(bool highEffect, const Shine& shine) const;
};

class ResourceManager {
 public:
  explicit ResourceManager(World& world);
  ~ResourceManager();

  using Ok = std::function<void(const base::Ref<ResourceData>&)>;
  using Error = std::function<void(const std::string& text)>;
  struct Request {
    std::string id;   // whose it is; a new one with the same id takes its place
    std::string url;  // the directory
    base::Ref<base::Zip> zip = {};
    std::string baseURL = {};
    std::string clips = {};  // a file of further clips that lies in it
    base::Ref<ResourceData> resource = {};  // the model that gets them
    Ok ok = {};
    Error error = {};
  };
  // Answers once, in a later frame, also while the world is paused. The model is held for the asker
  // from then on, until `Put`.
  void Load(Request request);
  void DelLoad(const std::string& id);
  void Clear();

  // Enters a model that was made by hand. It is held by nobody.
  void Set(const std::string& url, const base::Ref<ResourceData>& data);
  bool Has(const std::string& url) const { return cache_.contains(url); }
  base::Ref<ResourceData> Get(const std::string& url) const;
  // One holder less. After the last one it stays for so many seconds of the game clock; 0: not at
  // all.
  void Put(const std::string& url, double keepSeconds = 300);
  // Frees it if nobody holds it.
  void TryPut(const std::string& url);
  // Cancels all loads and frees what nobody holds.
  void ReleaseAll();
  std::size_t count() const { return cache_.size(); }

  Shine shine;  // of the level's models

 private:
  struct Node {
    base::Ref<ResourceData> data;
    int refCount = 0;
    double until = 0;  // of the game clock, while nobody holds it
  };
  struct Waiting {
    Request request;
    std::int64_t frame;  // in which it was asked for
  };
  struct Reading;

  void Serve();
  bool isThere(const Request& request) const;
  void ServeCached();
  void StartReading();
  void Finish(const std::shared_ptr<Reading>& reading);
  void Complete(const base::Ref<ResourceData>& data, const std::string& error);
  base::Ref<ResourceData> Build(Reading& reading);
  void Purge();
  static std::string KeyOf(const Request& request);

  World& world_;
  std::deque<Waiting> queue_;
  std::map<std::string, Node> cache_;
  // Shared by models that name the same file, for as long as one of them is there.
  std::map<std::string, base::Weak<platform::draw2d::Texture>> textures_;
  base::Handle<> reading_, serving_, purging_;
};

}  // namespace world
