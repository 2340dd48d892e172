// Actions that lead the level on: its lines and areas, its events, cut-scenes, other scenes, its end.
#include "base/events/guarded.h"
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
  const std::string whose =
      action["target"].isNothing() ? "" : GetRealID(action["target"], context);
  if (!known.isRecord() || !stage.sceneLines.emplace(id, whose).second) return;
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
  if (stage.sceneLines.erase(id) == 0) return;
  if (SceneLineSet* lines = LinesOf(stage, action, context)) lines->Delete(id);
  const Value& line = stage.config()["sceneStop"][id];
  const auto camera = stage.world.scene.camera().as<camera::Camera>();
  if (camera && line["cameraLine"].toBool()) camera->sceneLineSet.Delete(id);
  if (!line["object"].isNothing()) stage.placements.RemoveObject(line["object"].toText());
}

// False when it leads back to one that it came from without a moment between them.
bool MayFollow(GameCopyBase& stage, const std::string& scene) {
  auto& chain = stage.scenesAtOnce;
  if (!stage.entersScene) chain.clear();
  const bool isNew = std::find(chain.begin(), chain.end(), scene) == chain.end();
  if (isNew) chain.push_back(scene);
  return isNew;
}

void EnterMap(GameCopyBase& stage, const std::string& name) {
  stage.world.watchdog.Stop();
  if (stage.hero()) stage.SetMasterForMap(*stage.hero());
  if (const auto camera = stage.world.scene.camera().as<camera::Camera>()) {
    camera->SetTarget(stage.hero().get());
    camera->JumpThere();
  }
  stage.desk.game.HidePct();
  stage.Dispatch(WorldEvent::SET_MAP, name);
  stage.entersScene = true;
  stage.events.Fire(protocol::kEventSetMap, "", Value::Record({{"className", name}}));
  stage.entersScene = false;
}

void SetMap(GameCopyBase& stage, const Value& action, const EventContext& context) {
  world::World& world = stage.world;
  const std::string name = action["className"].textOr("");
  if (!MayFollow(stage, name)) {
    return base::ReportError("level", "the scene " + name + " leads back to itself at once");
  }
  for (const auto& [line, whose] : std::map(stage.sceneLines)) {
    if (whose.empty()) RemoveSceneLine(stage, Value::Record({{"id", line}}), context);
  }
  const auto hold = std::make_shared<base::Handle<>>(world.scene.holds().Take("change of scene"));
  stage.desk.game.ShowPct({.percent = 90,
                           .seconds = 1,
                           .info = world.text ? world.text("LOAD_MAP") : "",
                           .picture = -1});
  world.watchdog.Start("[GameCopyBase] setMap " + name);
  const auto then = [hold, weak = base::Weak<GameCopyBase>(&stage)](auto call) {
    return [hold, weak, call] {
      hold->Cancel();
      if (const auto running = weak.Lock()) call(*running);
    };
  };
  world.map.Init(world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_SCENE, name),
                 then([name](GameCopyBase& running) { EnterMap(running, name); }), action["strong"],
                 then([](GameCopyBase& running) {
                   running.desk.game.HidePct();
                   running.GiveUp();
                 }));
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
