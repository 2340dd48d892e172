/*
 * Loads a scene step by step, keeps what belongs to it, and takes it down or sets it aside for
 * another. Each step starts the next, from Init to Finish, some only when files, models or effects
 * have answered. A step that fails under Try leads to Fail, which releases everything and tells
 * the asker a frame later. Release counts up loads_, and answers that carry an older number are
 * ignored. Scenes set aside form a stack, from which BringBack takes the latest.
 */
#include "world/scene/map.h"

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/value/value_path.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/shape/terrain.h"
#include "world/objects/scene_object.h"
#include "world/objects/things/cross_object.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw3d::Light;
using platform::draw3d::LightPicker;

// A scene that waits behind another one.
struct Map::Aside {
  // SetAside fills these by position: a new field has to go to the same place in both, and
  // BringBack has to return it.
  std::string url;
  Value data;
  bool ready;
  Ref<LightPicker> lights;
  Ref<platform::draw3d::Mesh> terrain;
  std::vector<Block> blocks;
  std::string music, noise;
  std::vector<HeightArea> areas;
  ForbiddenArea forbidden;
  SceneLineSet lines;
  double weightFactor, weightDefault;
  std::vector<Ref<DisplayObject>> objects;
  std::vector<base::Callback<>> awaited;
};

Map::Map(World& world) : world_(world) {}

// Defined here, where Aside is complete and its owners can delete it.
Map::~Map() = default;

// ---- Loading, a step in each frame: description, terrain, lights and scenery, particles, ready

void Map::Init(const std::string& url, base::Callback<> ready, const Value& strongData,
               base::Callback<> failed) {
  // Ends the former scene first, including a step or a failure message that is still waiting for
  // its frame.
  Release();
  url_ = url;
  callback_ = std::move(ready);
  failed_ = std::move(failed);
  config_ = MakeRef<Config>(world_.files);
  config_->Init(url);
  config_->TakeFields(world_.scripts);
  data_ = config_->data;
  if (!data_.isRecord()) {
    base::ReportError("scene", url + " has no description");
    return Fail();
  }
  if (strongData.isRecord()) base::path::Overlay(data_, strongData);
  // Held in waiting_, so that Release can cancel it. A stop map that cannot be parsed ends the
  // loading through Try.
  waiting_ = world_.time.frames.AfterFrames(
      1, {this, [this] {
            Try([this] {
              const std::string stopmap = data_["terrian"]["stopmap"].textOr("");
              if (!stopmap.empty()) forbidden_.Set(base::ParseJson(config_->LoadText(stopmap)));
              LoadTerrain();
            });
          }});
}

// What cannot be done ends the loading.
template <class Call>
void Map::Try(Call call) {
  if (!base::Guarded("scene " + url_, call)) Fail();
}

void Map::Fail() {
  // Copied first, because Release empties failed_. The wait is also set up after Release, which
  // would cancel it.
  const base::Callback<> failed = failed_;
  Release();
  waiting_ = world_.time.frames.AfterFrames(1, failed);
}

// A landscape to look at: who walks here walks on the plane.
void Map::LoadTerrain() {
  const Value& terrain = data_["terrian"];
  const std::string heights = terrain["heightmap"].textOr("");
  // Without heights, or with a hidden terrain, there is no picture to wait for and the chain goes
  // on at once.
  if (heights.empty() || !terrain["visible"].boolOr(true)) {
    MakeLights();
    MakeObjects();
    return;
  }
  waiting_ = config_->LoadPhoto(world_.time.workers, heights, [this, heights](const auto& picture) {
    // Only reported: a picture that cannot be read costs the terrain, not the scene.
    if (!picture.bitmap) base::ReportError("scene", heights + ": " + picture.error);
    Try([&] {
      MakeLights();
      if (picture.bitmap) MakeTerrain(picture.bitmap);
      MakeObjects();
    });
  });
}

void Map::MakeTerrain(const Ref<platform::draw2d::Bitmap>& heights) {
  constexpr std::uint32_t kEarth = 0x5F5A4E;
  constexpr float kBelowGround = 5;  // of the scenery, so that the two never flicker
  const Value& data = data_["terrian"];
  const auto vector = [](const Value& from, const char* x, const char* y, const char* z) {
    return platform::draw3d::Vec3(from[x].numberOr(0), from[y].numberOr(0), from[z].numberOr(0));
  };
  const auto size = vector(data, "width", "height", "depth");
  const auto terrain = MakeRef<platform::draw3d::Terrain>(
      heights, size.x, size.y, size.z, data["segmentsW"].toInt(), data["segmentsH"].toInt());
  terrain->ScaleUV(float(data["repeatU"].numberOr(1)), float(data["repeatV"].numberOr(1)));
  terrain_ = terrain;
  auto place = vector(data, "x", "y", "z");
  place.y -= kBelowGround;
  for (const Value& entry : data_["object"].items()) {
    const bool isMain =
        !data["mainId"].isNothing() && base::LooseEqual(entry["id"], data["mainId"]);
    // The terrain's own place counts from the ground piece: y 0 with a piece at y 20 ends at 15,
    // after the 5 taken off above.
    if (isMain) place += vector(entry, "x", "y", "z");
  }
  terrain_->SetPosition(place);
  terrain_->material = MakeRef<platform::draw3d::Material>(kEarth);
  terrain_->material->gloss = 0;
  AddMaterialLightPicker(*terrain_->material);
  for (const auto& method : MakeMethods(data_["methodArr"])) terrain_->material->Add(method);
  world_.view->scene->Add(terrain_);
}

void Map::MakeLights() {
  // Where the tier plays no lights, lights_ stays empty; later code has to check it.
  if (!world_.tier.CouldPlay("CreateLight")) return;
  std::vector<Ref<Light>> lights;
  for (const Value& entry : data_["light"].items()) {
    const std::string type = entry["type"].textOr("");
    const auto kind = Light::KindOf(type);
    // Caught by the Try around the current step, so an unknown type ends the whole loading.
    if (!kind) throw std::runtime_error("没有对应的光源类型:" + type);
    const auto light = MakeRef<Light>(*kind);
    const auto vector = [](const Value& data) {
      return platform::draw3d::Vec3(data["x"].toNumber(), data["y"].toNumber(),
                                    data["z"].toNumber());
    };
    if (*kind == Light::Kind::Direct) {
      light->direction = vector(entry["direct"]);
    } else {
      light->SetPosition(vector(entry["pos"]));
    }
    for (const char* name : {"radius", "fallOff", "specular", "diffuse", "ambient", "ambientColor",
                             "castsShadows", "color"}) {
      // What the entry leaves out keeps the light's own default.
      if (!entry[name].isNothing()) light->SetProperty(name, entry[name]);
    }
    world_.view->scene->Add(light);
    lights.push_back(light);
    if (entry["effect"].size() > 0) world_.effects().Play(entry["effect"], {}, light.get());
  }
  if (!lights.empty()) lights_ = MakeRef<LightPicker>(std::move(lights));
}

void Map::MakeObjects() {
  Value entries = data_["object"];
  if (entries.size() == 0) {
    LoadParticles();
    return;
  }
  // The ground piece heads each block.
  for (std::size_t i = 1; i < entries.size(); ++i) {
    if (!base::LooseEqual(entries[i]["id"], data_["terrian"]["mainId"])) continue;
    const Value first = entries[0], main = entries[i];
    entries.Set(0, main);
    entries.Set(i, first);
  }
  const Value& repeat = data_["terrian"]["repeat"];
  constexpr int kMostBlocks = 100;  // far beyond the longest street
  // A missing or negative number still gives one block.
  const int count = std::clamp(repeat["objNum"].toInt(), 1, kMostBlocks);
  const Vector offset{repeat["offsetX"].numberOr(0), repeat["offsetY"].numberOr(0),
                      repeat["offsetZ"].numberOr(0)};
  const int load = loads_;
  // Counts answers over all blocks: 2 blocks of 3 entries wait for 6. It has to be complete before
  // the first object asks for its model, or the loading could end too early.
  objectsLeft_ = count * static_cast<int>(entries.size());
  for (int i = 0; i < count && load == loads_; ++i) {
    blocks_.emplace_back();
    // Integer division puts the row around the middle: 3 blocks stand at -1, 0 and 1 offsets, 4 at
    // -2 to 1.
    const Vector at = offset * (i - count / 2);
    for (const Value& entry : entries.items()) {
      // Ids must differ between blocks. The plain id belongs to the first block of the row, not to
      // the middle one.
      const std::string suffix = i == 0 ? "" : "_repeat_" + std::to_string(i);
      const auto object = MakeObject(entry, entry["id"].toText() + suffix, at);
      if (blocks_[i].main) {
        blocks_[i].other.push_back(object);
      } else {
        blocks_[i].main = object;
      }
    }
  }
}

Ref<DisplayObject> Map::MakeObject(const Value& entry, const std::string& id,
                                   const Vector& block) {
  // An entry marked as both becomes a CrossObject.
  const Ref<DisplayObject> object = entry["cross"].toBool() ? MakeRef<CrossObject>(world_)
                                    : entry["sceneobj"].toBool()
                                        ? Ref<DisplayObject>(MakeRef<SceneObject>(world_))
                                        : MakeRef<DisplayObject>(world_);
  object->id = id;
  object->SetX(block.x + entry["x"].numberOr(0));
  object->SetY(block.y + entry["y"].numberOr(0));
  object->SetZ(block.z + entry["z"].numberOr(0));
  for (const char* name : {"rotationX", "rotationY", "rotationZ"}) {
    if (!entry[name].isNothing()) object->SetProperty(name, entry[name]);
  }
  const double scale = entry["scale"].numberOr(1);
  object->SetScale(entry["scaleX"].numberOr(scale), entry["scaleY"].numberOr(scale),
                   entry["scaleZ"].numberOr(scale));
  if (!entry["useShadow"].isNothing()) object->SetUseShadow(entry["useShadow"].toInt());
  const std::string mesh = entry["lightShadowsSubmesh"].textOr("");
  if (!entry["lightPicker"].isNothing()) object->SetLightPicker(entry["lightPicker"].toBool(), mesh);
  if (!entry["lightShadows"].isNothing()) {
    object->SetLightShadows(entry["lightShadows"].toBool(), mesh);
  }
  object->TakeHeightArea(entry);
  // A list of its own replaces the scene's; the two are not joined.
  object->selfMethodDataArr =
      entry["methodArr"].isNothing() ? data_["methodArr"] : entry["methodArr"];
  const int load = loads_;
  // Success and error count alike, so that one missing model cannot hold up the scene. The load
  // number keeps an answer for a released scene from counting in the next one.
  const auto done = [this, load, id](base::Event&) {
    if (load == loads_) Try([&] { OnObjectDone(id); });
  };
  object->Listen(WorldEvent::COMPLETE, {this, done});
  object->Listen(WorldEvent::LOAD_ERROR, {this, done});
  // Only after the listeners are in place, so that no answer is missed.
  object->SetURL(config_->GetResourceURL(entry["url"].toText()), config_->zip, url_);
  world_.scene.AddObject(object);
  return object;
}

void Map::OnObjectDone(const std::string& id) {
  if (objectsLeft_ == 0) return;  // it has got another model since
  // An object that has been removed in the meantime gets no blend mode but is still counted, or
  // the loading would never end.
  if (DisplayObject* object = world_.scene.GetObject(id)) {
    const std::string blend = GetConfig(*object)["blendMode"].textOr("");
    if (!blend.empty()) object->SetBlendMode(blend);
  }
  if (--objectsLeft_ > 0) return;
  world_.Trace("[Map]: OnCreateObjectComplete 所有物体初始化完毕");
  LoadParticles();
}

void Map::LoadParticles() {
  std::vector<std::string> names;
  for (const Value& entry : data_["particle"].items()) names.push_back(entry["url"].toText());
  if (names.empty()) {
    Finish();
    return;
  }
  const int load = loads_;
  world_.effects().Preload(names, {this, [this, load] {
    if (load != loads_) return;
    // The entries are changed in place: Play below reads the same list from data_ and finds the id
    // and className there.
    for (Value entry : data_["particle"].items()) {
      entry.Set("id", "particle");
      entry.Set("className", entry["url"]);
    }
    Try([this] {
      world_.effects().Play(data_["particle"], {.effectPos = Vector()}, nullptr);
      Finish();
    });
  }});
}

// Music is played from a file: what lies in the scene's archive becomes one, beside it.
std::string Map::FindMusic(const std::string& name) const {
  if (name.empty()) return "";
  const Ref<base::Bytes> packed = config_->zip ? config_->zip->Read(name) : nullptr;
  if (!packed) return config_->GetResourceURL(name);
  const std::string path = url_ + "/" + name;
  const Ref<base::Bytes> known = world_.files.Read(path);
  // Written only when the file is missing or its bytes differ, so an unchanged piece is not
  // written again with each visit.
  if (!known || known->view() != packed->view()) world_.files.storage().Write(path, packed->span());
  return path;
}

void Map::Finish() {
  world_.Trace("[Map]: OnEnterMapOk 地图初始化完毕，回调");
  weightFactor = data_["weight"].numberOr(1);
  weightDefault = data_["weightDefault"].numberOr(-5);
  music_ = FindMusic(data_["music"].textOr(""));
  noise_ = FindMusic(data_["noise"].textOr(""));
  const Ref<RunningStage>& stage = world_.scene.currentGame();
  // While a stage is still being set up, the music waits for its GAME_COMPLETE. The listener
  // cancels itself, so it starts the music once.
  if (!music_.empty() && stage && !stage->initOk()) {
    musicWaits_ = stage->Listen(WorldEvent::GAME_COMPLETE, {this, [this](base::Event&) {
                                  musicWaits_.Cancel();
                                  StartMusic();
                                }}, 10);
  } else {
    StartMusic();
  }
  const std::string camera = data_["camera"]["class"].textOr("");
  // "none" leaves the camera alone, and an empty name means "Camera". Release makes the same
  // distinction when it clears the camera.
  if (camera != "none") {
    world_.scene.SetCamera(camera.empty() ? "Camera" : camera, data_["camera"]);
  }
  ready_ = true;
  ticks_ = world_.scene.Listen(WorldEvent::ENTER_FRAME, {this, [this](base::Event&) { Recycle(); }});
  // The music had to be found before this, as FindMusic reads from the archive that config_ holds.
  config_ = {};
  for (const Ref<DisplayObject>& object : Scenery()) {
    const Value effects = GetConfig(*object)["effect"];
    if (effects.size() > 0) world_.effects().Play(effects, {}, object.get());
  }
  // Last, when the scene is complete, and emptied before the call, so it runs once and may itself
  // start another scene. An error in it is caught here and does not undo the loading.
  base::Guarded("scene is ready", std::exchange(callback_, {}));
}

// ---- Release

void Map::Release() {
  // Before the check of url_: after Fail the url is already empty, but its message may still be
  // waiting.
  waiting_.Cancel();
  if (url_.empty()) return;
  ++loads_;
  ticks_.Cancel();
  // Only a scene that got through Finish has set a camera.
  if (ready_ && data_["camera"]["class"].text() != "none") world_.scene.ClearCamera();
  sceneLineSet.Release();
  areas_.clear();
  StopMusic();
  noise_.clear();
  if (world_.SetNoise) world_.SetNoise("");
  if (lights_) {
    for (const Ref<Light>& light : lights_->lights) light->RemoveFromParent();
  }
  lights_ = {};
  if (terrain_) terrain_->RemoveFromParent();
  terrain_ = {};
  for (const Ref<DisplayObject>& object : Scenery()) {
    // Another object may have taken the id since; only the scene's own is removed.
    if (world_.scene.GetObject(object->id) == object.get()) world_.scene.RemoveObject(object->id);
  }
  blocks_.clear();
  exposed_.clear();
  forbidden_.Clear();
  url_.clear();
  // Whoever waited for a load that is dropped hears nothing of it.
  callback_ = failed_ = {};
  ready_ = false;
  data_ = {};
  config_ = {};
}

// ---- Setting aside

void Map::SetAside(const std::vector<Ref<DisplayObject>>& company) {
  // Exchanging leaves the members empty, above all url_: the Release in the next Init then finds
  // nothing to take down, and the lights, terrain and blocks live on in the Aside.
  auto aside = std::make_unique<Aside>(
      Aside{std::exchange(url_, ""), std::exchange(data_, {}), std::exchange(ready_, false),
            std::exchange(lights_, {}), std::exchange(terrain_, {}), std::exchange(blocks_, {}),
            std::exchange(music_, ""), std::exchange(noise_, ""), std::exchange(areas_, {}),
            std::exchange(forbidden_, {}), std::exchange(sceneLineSet, {}), weightFactor, weightDefault,
            world_.scene.SetAside(company)});
  ticks_.Cancel();
  for (const Ref<DisplayObject>& object : aside->objects) object->SetAside(true);
  if (aside->lights) {
    // Taken out of the view only; the references in the Aside keep them for BringBack.
    for (const Ref<Light>& light : aside->lights->lights) light->RemoveFromParent();
  }
  if (aside->terrain) aside->terrain->RemoveFromParent();
  aside_.push_back(std::move(aside));
}

bool Map::AwaitScene(base::Callback<> back) {
  if (aside_.empty()) return false;
  // The front is the scene that was set aside first, so with several on the stack the call comes
  // only when the outermost one returns. False means that nothing waits and `back` is dropped.
  aside_.front()->awaited.push_back(std::move(back));
  return true;
}

void Map::BringBack() {
  if (aside_.empty()) return;
  // Must precede the assignments below, since it takes down whatever the members hold now.
  Release();
  const auto aside = std::move(aside_.back());
  aside_.pop_back();
  url_ = aside->url;
  data_ = aside->data;
  ready_ = aside->ready;
  lights_ = aside->lights;
  terrain_ = aside->terrain;
  blocks_ = aside->blocks;
  music_ = aside->music;
  noise_ = aside->noise;
  areas_ = aside->areas;
  forbidden_ = aside->forbidden;
  sceneLineSet = aside->lines;
  weightFactor = aside->weightFactor;
  weightDefault = aside->weightDefault;
  if (lights_) {
    for (const Ref<Light>& light : lights_->lights) world_.view->scene->Add(light);
  }
  if (terrain_) world_.view->scene->Add(terrain_);
  world_.scene.BringBack(aside->objects);
  for (const Ref<DisplayObject>& object : aside->objects) object->SetAside(false);
  // Each callback is copied into its delayed call, because the Aside is gone when this method
  // ends.
  for (const auto& back : aside->awaited) world_.delay.DelayCall(1, [back] { back(); });
  // A scene set aside before it was ready has neither ticks nor music to take up again.
  if (!ready_) return;
  ticks_ = world_.scene.Listen(WorldEvent::ENTER_FRAME, {this, [this](base::Event&) { Recycle(); }});
  StartMusic();
}

}  // namespace world
