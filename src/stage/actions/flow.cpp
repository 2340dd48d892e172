// Actions that lead the level on: its lines and areas, its events, cut-scenes, other scenes, its end.
#include "camera/camera.h"
#include "core/game_manager.h"
#include "protocol/fight_names.h"
#include "stage/actions/actions.h"

namespace stage {

using base::Value;
using world::SceneLineSet;
using world::WorldEvent;

namespace {

SceneLineSet* LinesOf(GameCopyBase& stage, const Value& action, const EventContext& context) {
  if (action["target"].isNothing()) return &stage.world.map.sceneLineSet;
  auto* object =
      stage.world.scene.GetObject<world::SceneObject>(GetRealID(action["target"], context));
  return object ? &object->sceneLineSet : nullptr;
}

// From where the camera looks to the edge of the picture, along x.
double HalfWidth(const GameCopyBase& stage, const camera::Camera& camera) {
  const double depth = camera.lookAt().z - camera.position().z;
  const auto slopes = camera.camera3D().lens.slopes(stage.world.view->area().aspect());
  return std::abs(slopes.x * depth);
}

void AddSceneLine(GameCopyBase& stage, const Value& action, const EventContext& context) {
  const std::string id = action["id"].textOr("");
  const Value& known = stage.config()["sceneStop"][id];
  auto& on = stage.sceneLines;
  if (!known.isRecord() || std::find(on.begin(), on.end(), id) != on.end()) return;
  on.push_back(id);
  const auto camera = stage.world.scene.camera().as<camera::Camera>();
  const double half = camera ? HalfWidth(stage, *camera) : 0;
  Value line = known.Clone();
  const int automatic = line["auto"].toInt();
  if (automatic != 0 && line["type"].text() == "x") {
    const double middle = camera ? camera->lookAt().x - camera->lookAtOffsetX : 0;
    const double own = line["param"].numberOr(0) + (stage.hero() ? stage.hero()->x() : 0);
    line.Set("param", automatic == 1 ? middle - half : automatic == 2 ? middle + half : own);
  }
  if (SceneLineSet* lines = LinesOf(stage, action, context)) lines->Add(id, line);
  if (const int side = line["cameraLine"].toInt(); side != 0 && camera) {
    Value copy = line.Clone();
    if (line["type"].text() == "x") {
      const double inward = std::trunc(half + line["cameraLineOffset"].numberOr(0));
      copy.Set("param", std::trunc(line["param"].toNumber() + (side == 1 ? -inward : inward)));
    }
    camera->sceneLineSet.Add(id, copy);
  }
  if (!line["object"].isNothing()) stage.placements.ShowObject(line["object"].toText());
}

void RemoveSceneLine(GameCopyBase& stage, const Value& action, const EventContext& context) {
  const std::string id = action["id"].textOr("");
  if (std::erase(stage.sceneLines, id) == 0) return;
  if (SceneLineSet* lines = LinesOf(stage, action, context)) lines->Delete(id);
  const Value& line = stage.config()["sceneStop"][id];
  const auto camera = stage.world.scene.camera().as<camera::Camera>();
  if (camera && line["cameraLine"].toBool()) camera->sceneLineSet.Delete(id);
  if (!line["object"].isNothing()) stage.placements.RemoveObject(line["object"].toText());
}

void SetMap(GameCopyBase& stage, const Value& action, const EventContext&) {
  world::World& world = stage.world;
  const std::string name = action["className"].textOr("");
  const auto hold = std::make_shared<base::Handle<>>(world.scene.holds().Take("change of scene"));
  stage.desk.game.ShowPct({.percent = 90,
                           .seconds = 1,
                           .info = world.text ? world.text("LOAD_MAP") : "",
                           .picture = -1});
  world.watchdog.Start("[GameCopyBase] setMap " + name);
  const base::Weak<GameCopyBase> weak(&stage);
  world.map.Init(world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_SCENE, name),
                 [weak, hold, name] {
                   hold->Cancel();
                   const auto running = weak.Lock();
                   if (!running) return;
                   running->world.watchdog.Stop();
                   if (running->hero()) running->SetMasterForMap(*running->hero());
                   if (const auto camera = running->world.scene.camera().as<camera::Camera>()) {
                     camera->SetTarget(running->hero().get());
                     camera->JumpThere();
                   }
                   running->desk.game.HidePct();
                   running->Dispatch(WorldEvent::SET_MAP, name);
                   running->events.Fire(protocol::kEventSetMap, "",
                                        Value::Record({{"className", name}}));
                 },
                 action["strong"]);
}

constexpr std::pair<std::string_view, Actions::Function> kFlowActions[] = {
    {"script",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.PlayScript(stage.configInfo()->GetResourceURL(action["url"].toText()),
                        action["id"].textOr(""));
     }},
    {"addSceneLine", AddSceneLine},
    {"removeSceneLine", RemoveSceneLine},
    {"setMap", SetMap},
    {"addSceneArea",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const std::string id = action["id"].toText();
       const Value& area = stage.config()["sceneArea"][id];
       const double scale = stage.world.constants.frameRateScale;
       if (area.isRecord() && stage.hero()) {
         stage.hero()->AddSceneArea(id, area["time"].numberOr(0) * scale, area);
       }
     }},
    {"removeSceneArea",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (stage.hero()) stage.hero()->DelSceneArea(action["id"].toText());
     }},
    {"addStaticTime",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const std::string id = action["id"].toText();
       const Value& timer = stage.config()["staticTime"][id];
       if (timer.isRecord() && stage.hero()) stage.hero()->AddStaticTime(id, timer["time"].toNumber());
     }},
    {"removeStaticTime",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (stage.hero()) stage.hero()->DelStaticTime(action["id"].toText());
     }},
    {"addEvent",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       for (const Value& event : action["event"].items()) {
         stage.events.PutEventInType(event, context.self);
       }
     }},
    {"removeEvent",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       for (const Value& id : action["eventID"].items()) stage.events.Remove(id.toText());
     }},
    {"win",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.GameOver(true, action);
     }},
    {"failed",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.GameOver(false, action);
     }},
    {"quit", [](GameCopyBase& stage, const Value&, const EventContext&) { stage.Quit(); }},
    {"prize", [](GameCopyBase&, const Value&, const EventContext&) {}},
    {"releaseResource",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       for (const Value& key : action["resource"].items()) {
         const Value& attri = stage.config()["monsters"][key.toText()];
         if (attri.isRecord()) stage.world.resources.TryPut(stage.ResourceOf(attri));
       }
     }},
    {"attackBack",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.desk.mind.AttackBack(action["enable"].toBool());
     }},
};

}  // namespace

Actions::Table Actions::OfFlow() { return kFlowActions; }

}  // namespace stage
