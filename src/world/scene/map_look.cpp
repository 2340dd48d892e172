// What a loaded scene does for those who stand in it: lights, colours and music, and blocks of
// ground that follow the hero for ever.
#include <cmath>
#include <numbers>

#include "platform/draw3d/material/material.h"
#include "world/objects/scene_object.h"
#include "world/scene/map.h"
#include "world/world.h"

namespace world {

using base::Ref;
using platform::draw3d::Light;
using platform::draw3d::Material;
using platform::draw3d::Method;

// The list is built anew on each call, every block's main object before its others, and an empty
// main is left out. Callers walk this copy, not `blocks_`.
std::vector<Ref<DisplayObject>> Map::Scenery() const {
  std::vector<Ref<DisplayObject>> scenery;
  for (const Block& block : blocks_) {
    if (block.main) scenery.push_back(block.main);
    scenery.insert(scenery.end(), block.other.begin(), block.other.end());
  }
  return scenery;
}

void Map::SetVisible(bool visible) {
  if (terrain_) terrain_->visible = visible;
  for (const auto& object : Scenery()) object->SetVisible(visible);
}

// ---- Lights and colours

void Map::AddMaterialLightPicker(Material& material) const { material.lightPicker = lights_; }

void Map::RemObjectLightPicker(Material& material) const { material.lightPicker = {}; }

// The first direct light that casts shadows wins and later ones are ignored. With no such light,
// `material.shadow` keeps what it had.
void Map::AddShadows(Material& material) const {
  if (!lights_) return;
  for (const Ref<Light>& light : lights_->lights) {
    if (light->kind != Light::Kind::Direct || !light->castsShadows) continue;
    material.shadow = {.light = light, .epsilon = 0.1f};
    return;
  }
}

void Map::RemShadows(Material& material) const { material.shadow = {}; }

void Map::AddMethod(const Ref<Method>& method) {
  if (terrain_) terrain_->material->Add(method);
  for (const auto& object : Scenery()) object->AddMethod(method);
}

void Map::RemoveMethod(const Ref<Method>& method) {
  if (terrain_) terrain_->material->Remove(method);
  for (const auto& object : Scenery()) object->RemoveMethod(method);
}

// Records of another type are skipped, so the result may be empty. Nothing is attached here; that
// takes `AddMethod`.
std::vector<Ref<Method>> Map::MakeMethods(const base::Value& records) const {
  std::vector<Ref<Method>> methods;
  for (const base::Value& record : records.items()) {
    if (record["type"].text() != "FogMethod") continue;
    const auto fog = base::MakeRef<platform::draw3d::Fog>();
    fog->minDistance = float(record["minDistance"].toNumber());
    fog->maxDistance = float(record["maxDistance"].toNumber());
    fog->fogColor = base::ColourOf(record["fogColor"]);
    if (!record["destColor"].isNothing()) world_.effects().ChangeColour(fog, "fogColor", record);
    methods.push_back(fog);
  }
  return methods;
}

const base::Value& Map::GetConfig(const DisplayObject& object) const {
  // Copies in repeated blocks share one entry: "tree_repeat_2" is looked up as "tree". Without the
  // suffix `rfind` gives npos and `substr` keeps the whole id.
  const std::string id = object.id.substr(0, object.id.rfind("_repeat_"));
  for (const base::Value& entry : data_["object"].items()) {
    if (entry["id"].textOr("") == id) return entry;
  }
  return base::Value::None();
}

// ---- Music

void Map::StartMusic() {
  const Ref<RunningStage>& stage = world_.scene.currentGame();
  if (world_.SetNoise) world_.SetNoise(stage ? noise_ : "");  // films bring sounds of their own
  if (!music_.empty() && world_.PlayMusic) world_.PlayMusic(music_);
  // During a script the track is silenced again at once, but `music_` keeps its name.
  if (stage && stage->isInScript() && world_.StopMusic) world_.StopMusic();
}

void Map::StopMusic() {
  musicWaits_.Cancel();
  if (!music_.empty() && world_.StopMusic) world_.StopMusic();
  // Forgetting the name lets `PlayMusic` start the same file again later, which it would otherwise
  // take for the one already playing.
  music_.clear();
}

void Map::PlayMusic(const std::string& file) {
  if (file == music_) return;
  // Must come before the assignment, since `StopMusic` clears `music_`.
  StopMusic();
  music_ = file;
  StartMusic();
}

// ---- Blocks

void Map::Expose() {
  const Ref<SceneObject> hero = world_.master.Lock();
  // A filled `exposed_` means the block is already gathered; a second round would record the
  // hero's position as the place to return to.
  if (!hero || blocks_.empty() || !exposed_.empty()) return;
  const auto gather = [&](const Ref<DisplayObject>& object) {
    // Saved before the move, main object first and then the others in order; `RestoreFromExpose`
    // reads the places back by that order alone.
    exposed_.push_back(object->place());
    object->SetX(hero->x());
    object->SetY(hero->y());
    object->SetZ(hero->z());
    object->Snap();
  };
  gather(blocks_[0].main);
  for (const auto& object : blocks_[0].other) gather(object);
}

void Map::RestoreFromExpose() {
  // Relies on `blocks_[0]` still being the gathered block with the same objects in it, because the
  // places carry no ids.
  if (exposed_.empty() || blocks_.empty()) return;
  std::size_t next = 0;
  const auto restore = [&](const Ref<DisplayObject>& object) {
    const Vector at = exposed_[next++];
    object->SetX(at.x);
    object->SetY(at.y);
    object->SetZ(at.z);
    object->Snap();
  };
  restore(blocks_[0].main);
  for (const auto& object : blocks_[0].other) restore(object);
  exposed_.clear();
}

// The block behind the hero goes on in front of him.
bool Map::MoveBlock(bool forward) {
  Block& rear = forward ? blocks_.front() : blocks_.back();
  Block& lead = forward ? blocks_.back() : blocks_.front();
  // A block moves only when the leading one is in sight, so ground is needed beyond it, and the
  // rear one is not, so nobody sees it jump.
  if (!lead.main->isInFrustum() || rear.main->isInFrustum()) return false;
  // Signed by direction. With `offsetX` 1000 and blocks at 0, 1000 and 2000, going forward puts
  // the first at 3000; going back puts the last at -1000.
  const double offset = data_["terrian"]["repeat"]["offsetX"].toNumber() * (forward ? 1 : -1);
  const auto move = [&](const Ref<DisplayObject>& object, const Ref<DisplayObject>& example) {
    object->SetX(example->x() + offset);
    object->Snap();
  };
  move(rear.main, lead.main);
  // Objects are paired by index, so the leading block needs at least as many others as the rear
  // one.
  for (std::size_t i = 0; i < rear.other.size(); ++i) move(rear.other[i], lead.other[i]);
  if (forward) {
    // Keeps the order along the axis, so the ends stay front and back. `rear` and `lead` name
    // slots, not blocks, hence the fresh `back()` below: 3000 / 1000 reports block 3.
    std::rotate(blocks_.begin(), blocks_.begin() + 1, blocks_.end());
    const double block = std::ceil(blocks_.back().main->x() / offset);
    if (world_.scene.currentGame())
      world_.scene.currentGame()->AddOneScene(static_cast<int>(block));
  } else {
    std::rotate(blocks_.begin(), blocks_.end() - 1, blocks_.end());
  }
  return true;
}

void Map::Recycle() {
  constexpr int kTicks = 30;
  const Ref<SceneObject> hero = world_.master.Lock();
  // The counter comes last in the test, so it stands still until scene, blocks and hero are there;
  // then the first tick and every 30th after it pass.
  if (!ready_ || blocks_.empty() || !hero || tick_++ % kTicks != 0) return;
  if (blocks_.size() < 2 || data_["terrian"]["repeat"]["offsetX"].numberOr(0) == 0) return;
  // The angle is in degrees: 0 and 90 count as forward, 180 as back.
  const bool forward = std::cos(hero->angle() * std::numbers::pi / 180) >= 0;
  // The work is done in the condition. It ends at the first block that may not move, and after one
  // round at the latest.
  for (std::size_t i = 0; i < blocks_.size() && MoveBlock(forward); ++i) {
  }
}

}  // namespace world
