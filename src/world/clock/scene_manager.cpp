/*
 * Drives the world tick by tick and owns the objects, the running stage and the camera. Objects
 * live twice: in `objects_`, which gives the order of the tick, and in `byId_`, which finds them
 * by name, so both must change together. EnterCopy loads a level, makes its stage and starts the
 * clock; LeaveScene takes this back and clears pauses and holds.
 */
#include "world/clock/scene_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "common/base_fun.h"
#include "protocol/constants.h"
#include "script/script.h"
#include "world/objects/display/display_object.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::Ref;
using base::Value;

std::string SceneManager::GetResourcePath(std::string_view kind, std::string_view name) {
  return fmt::format("res/world/{}/{}", kind, name);
}

SceneManager::SceneManager(World& world) : EventSource(Removed::CalledOnceMore), world_(world) {}

SceneManager::~SceneManager() = default;

const base::PropertyTable& SceneManager::Properties() {
  using S = SceneManager;
  static const base::PropertyTable table =
      base::PropertyTable::Of<S>("SceneManager", &EventSource::Properties())
          .Value<&S::currentGame>("currentGame")
          .Value<&S::camera>("camera")
          .Whole<[](const S& scene) { return scene.currentFrame; }>("currentFrame")
          .Method<&S::GetTimer>("GetTimer")
          .Method<&S::ObjectOf>("GetObject");
  return table;
}

Value SceneManager::ObjectOf(const std::string& id) const { return Ref<base::Host>(GetObject(id)); }

// ---- Objects

void SceneManager::AddObject(const Ref<DisplayObject>& object) {
  const auto known = byId_.find(object->id);
  if (known != byId_.end()) {
    // Adding the same object again keeps its place in the order; another one with this id is
    // released, and the new one goes to the end.
    if (known->second == object.get()) return;
    RemoveObject(object->id);
  }
  byId_[object->id] = object.get();
  objects_.push_back(object);
}

void SceneManager::RemoveObject(const std::string& id, double keepSeconds) {
  const auto known = byId_.find(id);
  if (known == byId_.end()) return;
  // Keeps the object alive to the end of this method, also for `id`, which may be a reference to
  // the object's own.
  const Ref<DisplayObject> object(known->second);
  byId_.erase(known);
  for (Ref<DisplayObject>& place : objects_) {
    // The place is only emptied, as a round may be under way; Compact closes the gap when it can.
    if (place == object) place = {};
  }
  Compact();
  base::Guarded("release of " + object->id, [&] { object->Release(keepSeconds); });
}

// Rounds walk by index. If A removed itself from A, B, C and the gap closed at once, B would move
// to index 0 and the round would go on with C, missing B.
void SceneManager::Compact() {
  if (rounds_ == 0) std::erase_if(objects_, [](const Ref<DisplayObject>& object) { return !object; });
}

void SceneManager::Clear() {
  // Goes through a copy, since each removal changes `objects_`.
  for (const Ref<DisplayObject>& object : std::vector(objects_)) {
    if (object) RemoveObject(object->id);
  }
}

DisplayObject* SceneManager::GetObject(const std::string& id) const {
  const auto known = byId_.find(id);
  return known == byId_.end() ? nullptr : known->second;
}

// Unlike RemoveObject this does not release: the caller now holds the objects, and their ids are
// free for others.
std::vector<Ref<DisplayObject>> SceneManager::SetAside(
    const std::vector<Ref<DisplayObject>>& company) {
  std::vector<Ref<DisplayObject>> objects;
  for (Ref<DisplayObject>& place : objects_) {
    if (!place || std::find(company.begin(), company.end(), place) != company.end()) continue;
    byId_.erase(place->id);
    objects.push_back(std::exchange(place, {}));
  }
  Compact();
  return objects;
}

void SceneManager::BringBack(const std::vector<Ref<DisplayObject>>& objects) {
  for (const Ref<DisplayObject>& object : objects) {
    // Objects that became invalid while away are dropped. The others are registered anew, so they
    // tick after the company that stayed.
    if (object->valid()) AddObject(object);
  }
}

// ---- The clock

void SceneManager::Start() {
  started_ = true;
  JoinFrames();
}

void SceneManager::Stop() {
  started_ = false;
  JoinFrames();
}

// A paused world has no share in the frames: so the program knows that nobody plays, and draws less
// often.
void SceneManager::JoinFrames() {
  world_.time.frames.world = {};
  if (started_ && !pause_) world_.time.frames.world = [this] { Tick(); };
}

void SceneManager::Tick() {
  // A hold leaves the frame handler in place, so the ticks still arrive and end here. The test is
  // made once: a pause or hold that begins during a tick lets that tick finish.
  if (!running()) return;
  const auto each = [&](auto step) {
    Each([&](DisplayObject& object) {
      base::Guarded("tick of an object", [&] { step(object); });
      return true;
    });
  };
  // A round of its own, so that no object still carries the flag of the last tick when the first
  // Update runs.
  Each([](DisplayObject& object) {
    object.isUpdate = false;
    return true;
  });
  each([](DisplayObject& object) { object.Update(); });
  Compact();
  world_.delay.Tick();
  Dispatch(WorldEvent::ENTER_FRAME);
  each([](DisplayObject& object) { object.PlaceHead(); });
  Compact();
  // Counted at the end: listeners of the first ENTER_FRAME still read 1. At 30 ticks a second
  // `timer_` grows by 33.3 ms each time, and both stand still with the world.
  ++currentFrame;
  timer_ += world_.constants.framePeriod;
}

void SceneManager::Pause() {
  // Pauses do not add up: one Restore ends them, and the time it reports counts from the first.
  if (pause_) return;
  pauseTimeStamp_ = world_.time.clock.now();
  pause_ = true;
  JoinFrames();
  Dispatch(WorldEvent::PAUSE);
}

void SceneManager::Restore() {
  if (!pause_) return;
  pause_ = false;
  JoinFrames();
  Dispatch(WorldEvent::RESTORE, world_.time.clock.now() - pauseTimeStamp_);
}

// ---- The stage

// True when the level is not for this version of the program.
bool SceneManager::Refuses(const Value& level) {
  const std::string version(protocol::ver);
  const Value& least = level["versionLimitMin"];
  const Value& most = level["versionLimitMax"];
  // A missing limit does not limit. The event carries 0 when the program is too old for the level
  // and 1 when it is too new; EnterCopy sends 2 when there is no description.
  const bool isOld = !least.isNothing() && common::JudgeVer(version, least.toText()) < 0;
  const bool isNew = !most.isNothing() && common::JudgeVer(version, most.toText()) > 0;
  if (isOld || isNew) Dispatch(WorldEvent::GAME_INIT_ERROR, isOld ? 0 : 1);
  return isOld || isNew;
}

void SceneManager::EnterCopy(const std::string& levelPath, const FightOrder& order) {
  const auto level = base::MakeRef<Config>(world_.files);
  level->Init(levelPath);
  world_.scripts.Forgive();
  level->StartScript(world_.scripts);
  const bool isScript = level->format == Config::FORMAT_SCRIPT;
  const auto script = level->data.host();
  Value info = level->data;
  std::string stageClass = info["gameClass"].textOr("");
  // A script level answers through methods of its object; others carry the same facts in their
  // data.
  if (isScript && script) {
    info = script->CallMethod("GetGameInfo", {}, base::kScript);
    stageClass = script->CallMethod("gameClass", {}, base::kScript).textOr("");
  }
  if (!info.isRecord()) {
    if (!isScript) base::ReportError("level", levelPath + " has no description");
    Dispatch(WorldEvent::GAME_INIT_ERROR, 2);
    return;
  }
  if (Refuses(info)) return;
  auto make = stages.find(stageClass);
  if (make == stages.end()) make = stages.find("");
  if (make == stages.end()) return;
  // Set directly, so no RESTORE is sent. The stage is made before Start, so that no tick meets it
  // half built.
  pause_ = false;
  game_ = make->second(level, order);
  Start();
}

void SceneManager::LeaveScene() {
  if (game_) {
    Stop();
    // Emptied before the release, so that code running in it finds no current stage, and a second
    // LeaveScene from there does not release it twice.
    const Ref<RunningStage> game = std::exchange(game_, {});
    base::Guarded("end of a stage", [&] { game->Release(); });
  }
  subscriptions_.Clear();
  // Whoever stopped the world did it for this stage: what comes next must not stand still.
  Restore();
  // held() asks the new object from here on, so a hold taken for the ended stage cannot stop the
  // next one.
  holds_ = base::MakeRef<base::Holds>();
}

// ---- The camera

void SceneManager::SetCamera(const std::string& className, const Value& config) {
  // An empty name keeps the present camera, while "none" removes it.
  if (className.empty()) return;
  ClearCamera();
  if (className == "none") return;
  const auto make = cameras.find(className);
  if (make == cameras.end()) {
    if (!cameras.empty()) throw std::runtime_error("unknown camera type" + className);
    return;
  }
  // `camera_` is set before Init, so that Init can already find the camera; the local reference
  // keeps it alive should Init clear or replace it.
  const Ref<StageCamera> camera = camera_ = make->second();
  camera->Init(config);
}

void SceneManager::ClearCamera() {
  if (const Ref<StageCamera> camera = std::exchange(camera_, {})) camera->Release();
}

}  // namespace world
