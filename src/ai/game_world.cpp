#include "ai/game_world.h"

#include "camera/camera.h"
#include "stage/game_copy_base.h"

namespace ai {

using base::Value;
using world::SceneObject;

GameWorld::GameWorld(world::World& world)
    : world_(world), control_(*this, world.random, world.scripts) {}

GameWorld::~GameWorld() {
  if (desk_) desk_->mind = {};
}

void GameWorld::Attach(stage::StageDesk& desk) {
  desk_ = &desk;
  const auto go = [this] {
    ticks_.Cancel();
    ticks_ = world_.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                 {this, [this](base::Event&) { OnFrame(); }});
  };
  desk.mind = {.Start =
                   [this, go](stage::GameCopyBase& stage) {
                     Start(stage);
                     go();
                   },
               .Stop =
                   [this] {
                     ticks_.Cancel();
                     LetGo();
                   },
               .Continue = go,
               .AttackBack = [this](bool on) { control_.setCanAttackOnBack(on); }};
}

void GameWorld::Start(stage::GameCopyBase& stage) {
  stage_ = &stage;
  const Value& camera = world_.map.data()["camera"];
  control_.setCamaraSize(2 * camera["lineOffsetX"].numberOr(400),
                         2 * camera["lineOffsetZ"].numberOr(500));
  control_.reset();
}

// Whom nobody steers any more would else run on for ever.
void GameWorld::LetGo() {
  world_.scene.Each([](world::DisplayObject& object) {
    const SceneObject* fighter = object.AsSceneObject();
    const bool isSteered = fighter && fighter->charCfg.isRecord() && fighter->input() &&
                           fighter->input()->isActive();
    const auto driver = isSteered ? fighter->input().as<control::HandleInputBase>() : nullptr;
    if (driver) driver->LetGo();
    return true;
  });
}

SceneObject* GameWorld::Find(std::string_view tag) const {
  return world_.scene.GetObject<SceneObject>(std::string(tag));
}

// ---- A tick

void GameWorld::OnFrame() {
  Look();
  steered_.clear();
  for (const Sight& sight : sights_) {
    if (!sight.isFighter || !sight.charCfg) continue;
    const SceneObject* fighter = Find(sight.tag);
    if (fighter && fighter->input() && fighter->input()->isActive()) steered_.push_back(sight.tag);
  }
  for (const auto& [tag, keys] : control_.getArcadeFightAiCtrl(steered_)) {
    SceneObject* fighter = Find(tag);  // one may have gone meanwhile
    if (!fighter) continue;
    const auto driver = fighter->input().as<control::HandleInputBase>();
    if (driver) driver->ActiveOneAiCtrl(*keys);
  }
}

void GameWorld::Look() {
  sights_.clear();
  std::size_t count = 0;
  world_.scene.Each([&](world::DisplayObject& object) {
    Sight sight{.tag = object.id, .place = {object.x(), object.y(), object.z()}};
    sight.aiValid = object.aiValid;
    sight.boundScale = object.boundScale;
    sight.showMoveDir = object.showMoveDir;
    if (count == areas_.size()) areas_.emplace_back();
    std::vector<Area>& areas = areas_[count++];
    areas.clear();
    const SceneObject* fighter = object.AsSceneObject();
    if (fighter && (!fighter->groupID().empty() || fighter->charCfg.isRecord())) {
      sight.isFighter = true;
      sight.isMaster = world_.master.get() == fighter;
      const bool canDie = !std::isnan(fighter->life());
      sight.life = canDie ? fighter->life() : 1;
      sight.maxLife = canDie ? fighter->maxLife() : 1;
      sight.maxSpeed = fighter->maxSpeed;
      sight.hitTimes = fighter->hitTimes();
      sight.hitedTimes = fighter->hitedTimes;
      sight.angle = fighter->angle();
      sight.groupID = fighter->groupID();
      sight.action = fighter->action();
      sight.charCfg = fighter->charCfg.isRecord() ? &fighter->charCfg : nullptr;
      sight.acceptCtrl = fighter->role() && (fighter->playerControlMove() ||
                                             fighter->isSkillBreakOff() || fighter->isBreakOff());
      sight.isBeAttacked = fighter->isBeAttacked != 0;
      for (const auto& area : fighter->activeAreas) {
        areas.push_back({area.x, area.z, area.width, area.depth});
      }
    }
    sights_.push_back(sight);
    return true;
  });
  for (std::size_t i = 0; i < sights_.size(); ++i) sights_[i].activeAreas = areas_[i];
}

// ---- What the AI asks

double GameWorld::getGameDifficulty() const {
  const auto stage = stage_.Lock();
  return stage ? stage->order.brief.difficulty : 0;
}

std::vector<Point> GameWorld::getTargetVectorArr() const {
  std::vector<Point> points;
  if (const auto stage = stage_.Lock()) {
    for (const Value& point : stage->config()["targetPointArr"].items()) {
      points.push_back({point["x"].toNumber(), point["y"].numberOr(0), point["z"].toNumber()});
    }
  }
  if (points.empty()) points.push_back({50000, 0, 250});
  return points;
}

Point GameWorld::getCamaraCenter() const {
  const auto camera = world_.scene.camera().as<camera::Camera>();
  if (!camera) return {};
  const auto& at = camera->nowLookAtVec();
  return {at.x, at.y, at.z};
}

std::optional<Point> GameWorld::getWayOn() const {
  const auto stage = stage_.Lock();
  const auto way = stage ? stage->WayOn() : std::nullopt;
  return way ? std::optional<Point>({way->x, way->y, way->z}) : std::nullopt;
}

bool GameWorld::isTruce() const {
  const auto stage = stage_.Lock();
  return stage && stage->isTruce();
}

bool GameWorld::canArriveCoord(std::string_view tag, const Point& from, const Point& to) const {
  const SceneObject* fighter = Find(tag);
  return !fighter || world_.map
                         .IsArrived(to.x, to.z, from.x, from.z, fighter->heightAreaID(), fighter->id)
                         .can;
}

bool GameWorld::isInFrustum(std::string_view tag) const {
  const SceneObject* fighter = Find(tag);
  return fighter && fighter->isInFrustum();
}

Value GameWorld::getSceneObjectData(std::string_view tag, std::string_view path) const {
  const SceneObject* fighter = Find(tag);
  return fighter ? fighter->GetProperty(path) : Value();
}

void GameWorld::setDefenseShield(std::string_view tag, int ticks) {
  SceneObject* fighter = Find(tag);
  if (!fighter) return;
  constexpr const char* kShield = "ai.BreakOffEnemy";
  const auto buffer = base::MakeRef<world::Buffer>();
  buffer->id = kShield;
  buffer->cover = {kShield};
  buffer->mode = world::Buffer::kStats;
  buffer->action = {{"breakOffEnemy", '=', 0}};
  buffer->leftTime = buffer->leftTimeOrg = ticks * world_.constants.frameRateScale;
  fighter->AddBuffer(buffer);
}

void GameWorld::SetFutureShowState(std::string_view tag, const Value& mark) {
  if (SceneObject* fighter = Find(tag)) fighter->SetFutureShowState(mark);
}

void GameWorld::ShowMoveAngle(std::string_view tag, int angle) {
  if (auto* hero = dynamic_cast<world::Master*>(Find(tag))) hero->ShowMoveAngle(angle);
}

}  // namespace ai
