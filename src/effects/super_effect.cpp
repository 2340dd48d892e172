/*
 * Keeps one scene object for each model name and replays it wherever it is needed. Load puts the
 * object into the scene unseen, and its event leads to OnLoaded, which marks the model ready or
 * drops it and then answers the waiting lists in order. Play sets the place at once, but a model
 * that is not ready only notes the wish in shows, and OnLoaded begins it.
 */
#include "effects/super_effect.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/events/guarded.h"
#include "base/text/safe_path.h"
#include "world/objects/things/effect_object.h"
#include "world/world.h"

namespace effects {

using base::Ref;
using world::DisplayObject;
using world::SceneManager;
using world::WorldEvent;

void SuperEffect::Load(const std::string& name) {
  world::World& world = around_.world;
  const auto object = base::MakeRef<world::EffectObject>(world);
  object->id = "effect_object_" + name;
  // The model may come inside a call of ours, so it is entered first.
  models_[name] = {.object = object};
  const auto listen = [&](const char* event, bool isThere) {
    object->Listen(
        event, {object.get(), [this, name, isThere](base::Event&) { OnLoaded(name, isThere); }});
  };
  // Set before AddObject, so that an answer from within that call is heard.
  listen(WorldEvent::COMPLETE, true);
  listen(WorldEvent::LOAD_ERROR, false);
  object->SetVisible(false);
  object->SetURL(SceneManager::GetResourcePath(SceneManager::OBJECTTYPE_EFFECT, name));
  world.scene.AddObject(object);
}

void SuperEffect::OnLoaded(const std::string& name, bool isThere) {
  const auto found = models_.find(name);
  // The model was cleared away in the meantime.
  if (found == models_.end()) return;
  if (isThere) {
    found->second.isReady = true;
    if (found->second.shows) Begin(found->second);
  } else {
    base::ReportError("effect model", name + " cannot be loaded");
    // Copied, because the entry is gone after the erase.
    const std::string id = found->second.object->id;
    models_.erase(found);
    around_.world.scene.RemoveObject(id, 0);
  }
  // A broken model is struck off too, so it holds nobody up.
  for (Waiting& list : waiting_) std::erase(list.names, name);
  // Only the front is answered. If the first list waits for a and b and the second for b alone,
  // the arrival of b empties the second, but it is answered after the first.
  while (!waiting_.empty() && waiting_.front().names.empty()) {
    // Copied and taken off the list before the call, since done may call Prepare and change
    // waiting_.
    const auto done = waiting_.front().done;
    waiting_.erase(waiting_.begin());
    base::Guarded("effect models are ready", [&] { done(); });
  }
}

void SuperEffect::Prepare(const std::vector<std::string>& names, base::Callback<> done) {
  Waiting list{.done = std::move(done)};
  for (const std::string& name : names) {
    const auto known = models_.find(name);
    if (!base::SafeName(name) || (known != models_.end() && known->second.isReady)) continue;
    list.names.push_back(name);
  }
  // With others still waiting, even an empty list queues up behind them to keep the order.
  if (list.names.empty() && waiting_.empty()) return list.done();
  // The list is moved into waiting_ before loading starts, because Load may answer at once and
  // strike names from it; the loop needs a copy of its own.
  const std::vector<std::string> missing = list.names;
  waiting_.push_back(std::move(list));
  for (const std::string& name : missing) {
    if (!models_.contains(name)) Load(name);
  }
}

void SuperEffect::Play(const base::Value& record, const world::Vector& at, double angle) {
  const std::string name = record["className"].textOr("");
  if (!base::SafeName(name)) return;
  if (!models_.contains(name)) Load(name);
  const auto found = models_.find(name);
  // Load may have failed at once and removed the entry again.
  if (found == models_.end()) return;
  Model& model = found->second;
  const Ref<DisplayObject> object = model.object;
  const double facing = object->GetActionAngle(angle);
  // Mirrors x alone: an offset of 40 at a facing of 180 degrees lands 40 to the left.
  const double side = std::cos(facing * std::numbers::pi / 180) > 0 ? 1 : -1;
  object->SetX(at.x + side * record["x"].numberOr(0));
  object->SetY(at.y + record["y"].numberOr(0));
  object->SetZ(at.z + record["z"].numberOr(0));
  object->SetAngle(facing);
  object->Snap();
  model.shows = true;
  if (model.isReady) Begin(model);
}

void SuperEffect::Begin(Model& model) {
  const auto hide = [world = &around_.world](DisplayObject& object) {
    // Held weakly, so a model removed before the delay is over is left alone.
    world->delay.DelayCall(1, [weak = base::Weak(&object)] {
      if (const auto shown = weak.Lock()) shown->SetVisible(false);
    });
  };
  model.object->SetVisible(true);
  model.object->PlayAction(DisplayObject::ACTION_READYSIDE,
                           {.beginFrame = 0, .force = true, .times = 0, .callback = hide});
}

void SuperEffect::Clear() {
  waiting_.clear();
  // The map is emptied first, so an event raised by the removal finds no model in OnLoaded. Those
  // still waiting get no answer.
  for (const auto& [name, model] : std::exchange(models_, {})) {
    around_.world.scene.RemoveObject(std::string(model.object->id), 0);
  }
}

}  // namespace effects
