#include "world/objects/master.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/view/camera.h"
#include "world/world.h"
#include "writing/level/controls.h"

namespace world {

using base::MakeRef;
using base::Ref;
using base::Value;

void Player::SetLevel(int level) {
  const int former = this->level();
  SceneObject::SetLevel(level);
  if (visible() && former != 0 && level > former) PlayerLevelUp();
}

Master::~Master() = default;

// The server counts in seconds.
void Master::Take(const Fighter& fighter) {
  constexpr double kFrames = DefResObj::frameStateTime;
  constexpr int kRecovers = 20;  // frames after a blow
  id = "uid_" + fighter.id;
  name = fighter.name;
  headPic = fighter.headPic;
  vipLevel = fighter.vip;
  SetGroupID("master");
  attack = attackOrg = fighter.attack;
  defence = defenceOrg = fighter.defence;
  crit = critOrg = fighter.crit;
  critFactor = critFactorOrg = fighter.critFactor;
  maxLifeOrg = fighter.life;
  SetMaxLife(fighter.life);
  SetLife(fighter.life);
  attackedTimeBase = hideTimeBase = kRecovers;
  speed = maxSpeed = maxSpeedOrg = fighter.speed;
  skillBufferTime = fighter.chargeTime * kFrames;
  skillBufferSpeed = fighter.chargeSpeed * kFrames;
  tmpChar = fighter.character;
  const Fighter::Special& special = fighter.special;
  wushuangTime = static_cast<int>(special.time * kFrames);
  wushuangMax = special.gauge;
  wushuangFrameRateFactor = special.frameRate;
  wushuangGlobalFrameRateFactor = special.globalFrameRate;
  wushuangSpeedFactor = special.speed;
  wushuangValueAttackFactor = special.attack;
  wushuangValueDefenceFactor = special.defence;
}

// ---- Where he may go

void Master::SetX(double x) {
  const Ref<StageCamera>& camera = world.scene.camera();
  if (xNoRetreat && role() && camera && x < this->x()) {
    const auto& eye = camera->camera3D();
    const auto edge = eye.Unproject({-1, 0, float(z() - eye.z)});
    if (x < edge.x) return StopX();
  }
  Player::SetX(x);
}

void Master::SetZ(double z) {
  if (zNoRetreat && z < this->z()) return StopZ();
  Player::SetZ(z);
}

void Master::SetPosition(const Vector& to, bool) {
  Player::SetPosition(to);
  if (world.heroMoved) world.heroMoved(place(), destpos());
}

void Master::SetLife(double life) {
  SetHongxue(life > maxLife() * 0.25 ? 0 : life > maxLife() * 0.1 ? 1 : 2);
  Player::SetLife(life);
}

Ref<platform::draw3d::Method> Master::GetHitMethod() {
  auto red = MakeRef<platform::draw3d::ColorTransform>();
  red->factors = {1, 0.2f, 0.2f, 1};
  return red;
}

// ---- Who steers him

void Master::SetAutoFight(bool on) {
  if (on == autoFight_) return;
  autoFight_ = on;
  if (!on) {
    charCfg = {};
    if (input()) {
      input()->EnableJoystick(true);
      input()->ClearButtonDown();
    }
    return;
  }
  const Value& character = world.monsterCharCfg[tmpChar];
  if (!character.isRecord()) return;
  charCfg = character;
  if (input()) input()->EnableJoystick(false);
  if (!activeAreas.empty()) return;
  const Value& ground = world.map.data()["terrian"];
  const double width = ground["width"].toNumber(), depth = ground["depth"].toNumber();
  ActiveArea area;
  area.x = width - 2 * ground["x"].toNumber();
  area.z = depth - 2 * ground["z"].toNumber();
  area.width = width;
  area.depth = depth;
  activeAreas.push_back(area);
}

// ---- What he does in a tick

bool Master::ProcessFrame(int frame) {
  if (!Player::ProcessFrame(frame)) return false;
  world.fight.CheckProp(*this);
  return true;
}

bool Master::Update() {
  if (!Player::Update()) return false;
  if (!valid()) return true;
  if (world.heroMoved) world.heroMoved(place(), destpos());
  WatchAreas();
  WatchStanding();
  ReleaseComments();
  return true;
}

bool Master::SceneArea::Holds(const Vector& p) const {
  return p.x > min.x && p.x < max.x && p.y > min.y && p.y < max.y && p.z > min.z && p.z < max.z;
}

void Master::AddSceneArea(const std::string& id, double time, const Vector& min,
                          const Vector& max) {
  const auto isIt = [&](const SceneArea& area) { return area.id == id; };
  if (std::ranges::any_of(areas_, isIt)) return;
  areas_.push_back({.id = id, .time = time, .min = min, .max = max});
}

void Master::DelSceneArea(const std::string& id) {
  std::erase_if(areas_, [&](const SceneArea& area) { return area.id == id; });
}

std::optional<Vector> Master::NextArea() const {
  constexpr double kInside = 1;  // its border doesn't count
  std::optional<Vector> nearest;
  const auto far = [&](const Vector& at) { return (at - place()).Dot(at - place()); };
  for (const SceneArea& area : areas_) {
    if (area.isReached) continue;
    Vector at = place();
    for (double Vector::*axis : {&Vector::x, &Vector::y, &Vector::z}) {
      at.*axis = std::min(std::max(at.*axis, area.min.*axis + kInside), area.max.*axis - kInside);
    }
    if (!nearest || far(at) < far(*nearest)) nearest = at;
  }
  return nearest;
}

void Master::WatchAreas() {
  const auto tell = [&](const std::string& id, int in) {
    Dispatch(WorldEvent::SCENE_AREA, Value::Record({{"id", id}, {"in", in}}));
  };
  for (std::size_t i = 0; i < areas_.size(); ++i) {  // who hears of one may take it away
    SceneArea& area = areas_[i];
    const std::string id = area.id;
    if (!area.Holds(place())) {
      if (std::exchange(area.stayTime, 0) != 0) tell(id, 0);
    } else if (area.stayTime < area.time && ++area.stayTime >= area.time) {
      area.isReached = true;
      tell(id, 1);
    }
  }
}

void Master::AddStaticTime(const std::string& id, double time) {
  for (const StaticTime& one : statics_) {
    if (one.id == id) return;
  }
  statics_.push_back({.id = id, .time = time, .last = place()});
}

void Master::DelStaticTime(const std::string& id) {
  std::erase_if(statics_, [&](const StaticTime& one) { return one.id == id; });
}

void Master::WatchStanding() {
  const auto tell = [&](const std::string& id, int still) {
    Dispatch(WorldEvent::STATIC, Value::Record({{"id", id}, {"static", still}}));
  };
  for (std::size_t i = 0; i < statics_.size(); ++i) {
    StaticTime& one = statics_[i];
    const std::string id = one.id;
    if (place() == one.last) {
      if (one.stayTime < one.time && ++one.stayTime >= one.time) tell(id, 1);
      continue;
    }
    one.last = place();
    const bool wasStill = std::exchange(one.stayTime, 0) >= one.time;
    if (wasStill) tell(id, 0);
  }
}

void Master::AddDanMuPlay(const writing::AddTitles& comments) {
  comments_ = {comments.startPositionX, comments.endPositionX, comments.curNum, comments.dir};
}

void Master::ReleaseComments() {
  if (!comments_ || !world.addTitles) return;
  const auto& [start, end, count, axis] = *comments_;
  const double at = axis == 0 ? x() : axis == 1 ? y() : axis == 2 ? z() : start;
  if (at > start && end > start) world.addTitles(count * (at - start) / (end - start));
}

// ---- The arrow on the ground

void Master::ParseResourcePlayOK() {
  Player::ParseResourcePlayOK();
  if (!valid() || !showMoveDir || marker_) return;
  constexpr float kSize = 0.6f, kAhead = 70;  // so that it begins where the ring round him ends
  const auto arrow = world.marks.Make(Marks::kMoveDir);
  arrow->SetScale({kSize, 1, kSize});
  arrow->x = kAhead;
  marker_ = MakeRef<Node>();
  marker_->name = "arrow";
  marker_->Add(arrow);
  shadowContain->Add(marker_);
  ticks_ = world.scene.Listen(WorldEvent::ENTER_FRAME, {this, [this](base::Event&) { TurnMarker(); }});
}

void Master::TurnMarker() {
  constexpr double kStep = 10;
  const double way = markerAngle_ - markerAim_;
  if (way == 0) return;
  if ((way > kStep && way < 180) || (way > -350 && way <= -180)) {
    markerAngle_ -= kStep;
  } else if ((way >= 180 && way < 350) || (way > -180 && way < -kStep)) {
    markerAngle_ += kStep;
  } else {
    markerAngle_ = markerAim_;
  }
  markerAngle_ = std::fmod(markerAngle_ + 360, 360);
  marker_->rotationY = float(markerAngle_);
}

// ---- The end

void Master::RemoveBody(double keepSeconds) {
  const bool hadBody = role() != nullptr;
  Player::RemoveBody(keepSeconds);
  if (hadBody) SetInput({});
}

void Master::Release(double keepSeconds) {
  if (!valid()) return;
  const Ref<Master> keep(this);
  ticks_.Cancel();
  if (marker_) marker_->RemoveFromParent();
  marker_ = {};
  areas_.clear();
  statics_.clear();
  Player::Release(keepSeconds);
}

}  // namespace world
