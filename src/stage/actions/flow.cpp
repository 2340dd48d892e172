// Actions that lead the level on: its lines and areas, its events, cut-scenes, other scenes, its
// end.
#include "base/events/guarded.h"
#include "camera/camera.h"
#include "core/game_manager.h"
#include "protocol/fight_names.h"
#include "stage/actions/actions.h"
#include "writing/level/level.h"

namespace stage {

using base::Value;
using world::SceneLineSet;
using world::WorldEvent;

namespace {

// Of the scene, or of somebody; null: he is not there.
SceneLineSet* LinesOf(GameCopyBase& stage, const std::string& whose) {
  if (whose.empty()) return &stage.world.map.sceneLineSet;
  auto* object = stage.world.scene.GetObject<world::SceneObject>(whose);
  return object ? &object->sceneLineSet : nullptr;
}

// From where the camera looks to the edge of the picture, along x.
double HalfWidth(const GameCopyBase& stage, const camera::Camera& camera) {
  const double depth = camera.lookAt().z - camera.position().z;
  const auto slopes = camera.camera3D().lens.slopes(stage.world.view->area().aspect());
  return std::abs(slopes.x * depth);
}

void Do(GameCopyBase& stage, const writing::PlayFilm& action, const EventContext&) {
  stage.PlayScript(stage.configInfo()->GetResourceURL(action.url), action.id);
}

void Do(GameCopyBase& stage, const writing::AddSceneLine& action, const EventContext& context) {
  const std::string& id = action.id;
  const Value& known = stage.config()["sceneStop"][id];
  const std::string whose = action.target ? GetRealID(*action.target, context) : "";
  if (!known.isRecord() || !stage.sceneLines.emplace(id, whose).second) return;
  auto line = base::Read<writing::SceneLine>(known);
  const auto camera = stage.world.scene.camera().as<camera::Camera>();
  const double half = camera ? HalfWidth(stage, *camera) : 0;
  const bool isAcross = line.type == "x";
  if (line.automatic != 0 && isAcross) {
    const double middle = camera ? camera->lookAt().x - camera->lookAtOffsetX : 0;
    const double own = line.param + (stage.hero() ? stage.hero()->x() : 0);
    line.param = line.automatic == 1 ? middle - half : line.automatic == 2 ? middle + half : own;
  }
  if (SceneLineSet* lines = LinesOf(stage, whose))
    lines->Add(line.type, {id, line.param, line.stop});
  if (line.cameraLine != 0 && camera) {
    const double inward = std::trunc(half + line.cameraLineOffset);
    const double moved = std::trunc(line.param + (line.cameraLine == 1 ? -inward : inward));
    const double param = isAcross ? moved : line.param;
    camera->sceneLineSet.Add(line.type, {id, param, line.stop});
  }
  if (!line.object.empty()) stage.placements.ShowObject(line.object);
}

void RemoveLine(GameCopyBase& stage, const std::string& id, const std::string& whose) {
  if (stage.sceneLines.erase(id) == 0) return;
  if (SceneLineSet* lines = LinesOf(stage, whose)) lines->Delete(id);
  const auto line = base::Read<writing::SceneLine>(stage.config()["sceneStop"][id]);
  const auto camera = stage.world.scene.camera().as<camera::Camera>();
  if (camera && line.cameraLine != 0) camera->sceneLineSet.Delete(id);
  if (!line.object.empty()) stage.placements.RemoveObject(line.object);
}

void Do(GameCopyBase& stage, const writing::RemoveSceneLine& action, const EventContext& context) {
  RemoveLine(stage, action.id, action.target ? GetRealID(*action.target, context) : "");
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
  stage.ForbidRetreat(false);  // he may go where the scene begins
  if (stage.hero()) stage.SetMasterForMap(*stage.hero());
  if (const auto camera = stage.world.scene.camera().as<camera::Camera>()) {
    camera->SetTarget(stage.hero().get());
    camera->JumpThere();
  }
  stage.ForbidRetreat(true);
  stage.desk.game.HidePct();
  stage.Dispatch(WorldEvent::SET_MAP, name);
  stage.entersScene = true;
  stage.events.Fire(protocol::kEventSetMap, "", Value::Record({{"className", name}}));
  stage.entersScene = false;
}

void Do(GameCopyBase& stage, const writing::SetMap& action, const EventContext&) {
  world::World& world = stage.world;
  const std::string& name = action.className;
  if (!MayFollow(stage, name)) {
    return base::ReportError("level", "the scene " + name + " leads back to itself at once");
  }
  for (const auto& [line, whose] : std::map(stage.sceneLines)) {
    if (whose.empty()) RemoveLine(stage, line, "");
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
                 then([name](GameCopyBase& running) { EnterMap(running, name); }), action.strong,
                 then([](GameCopyBase& running) {
                   running.desk.game.HidePct();
                   running.GiveUp();
                 }));
}

void Do(GameCopyBase& stage, const writing::AddSceneArea& action, const EventContext&) {
  const Value& known = stage.config()["sceneArea"][action.id];
  if (!known.isRecord() || !stage.hero()) return;
  constexpr double kFar = std::numeric_limits<double>::infinity();
  const auto area = base::Read<writing::SceneArea>(known);
  stage.hero()->AddSceneArea(
      action.id, area.time * stage.world.constants.frameRateScale,
      {area.minX.value_or(-kFar), area.minY.value_or(-kFar), area.minZ.value_or(-kFar)},
      {area.maxX.value_or(kFar), area.maxY.value_or(kFar), area.maxZ.value_or(kFar)});
}

void Do(GameCopyBase& stage, const writing::RemoveSceneArea& action, const EventContext&) {
  if (stage.hero()) stage.hero()->DelSceneArea(action.id);
}

void Do(GameCopyBase& stage, const writing::AddStaticTime& action, const EventContext&) {
  const Value& timer = stage.config()["staticTime"][action.id];
  if (timer.isRecord() && stage.hero()) {
    stage.hero()->AddStaticTime(action.id, base::Read<writing::StaticTime>(timer).time);
  }
}

void Do(GameCopyBase& stage, const writing::RemoveStaticTime& action, const EventContext&) {
  if (stage.hero()) stage.hero()->DelStaticTime(action.id);
}

void Do(GameCopyBase& stage, const writing::AddEvent& action, const EventContext& context) {
  for (const Value& event : action.event.items()) {
    stage.events.PutEventInType(event, context.self);
  }
}

void Do(GameCopyBase& stage, const writing::RemoveEvent& action, const EventContext&) {
  for (const std::string& id : action.eventID) stage.events.Remove(id);
}

void Do(GameCopyBase& stage, const writing::Win& action, const EventContext&) {
  stage.GameOver(true, Value::Record({{"overType", action.overType}}));
}
void Do(GameCopyBase& stage, const writing::Failed& action, const EventContext&) {
  stage.GameOver(false, Value::Record({{"overType", action.overType}}));
}
void Do(GameCopyBase& stage, const writing::Quit&, const EventContext&) { stage.Quit(); }
void Do(GameCopyBase&, const writing::Prize&, const EventContext&) {}

void Do(GameCopyBase& stage, const writing::ReleaseResource& action, const EventContext&) {
  for (const std::string& key : action.resource) {
    const Value& attri = stage.config()["monsters"][key];
    if (attri.isRecord()) stage.world.resources.TryPut(stage.ResourceOf(attri));
  }
}

void Do(GameCopyBase& stage, const writing::AttackBack& action, const EventContext&) {
  stage.desk.mind.AttackBack(action.enable);
}

void Do(GameCopyBase& stage, const writing::BossTips&, const EventContext&) { stage.Announce(); }

}  // namespace

Actions::Table Actions::OfFlow() {
  static constexpr auto kRows = RowsOf(writing::FlowActions(), [](auto&&... with) { Do(with...); });
  return kRows;
}

}  // namespace stage
