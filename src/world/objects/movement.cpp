// Walking, roads and pushes: everybody moves towards one point on the ground, step by step, and
// slides along what stands in his way.
#include <cmath>

#include "common/maths/math_ex.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::Ref;

// ---- Where he is

void SceneObject::SetX(double x) {
  const bool isFree = ignoreMapHeight || ignoreLine || catchMaster;
  if (!isFree && (sceneLineSet.Process(*this, SceneLineSet::X, x) ||
                  world.map.sceneLineSet.Process(*this, SceneLineSet::X, x))) {
    return;
  }
  DisplayObject::SetX(x);
}

void SceneObject::SetY(double y) {
  if (sceneLineSet.Process(*this, SceneLineSet::Y, y) ||
      world.map.sceneLineSet.Process(*this, SceneLineSet::Y, y)) {
    return;
  }
  DisplayObject::SetY(y);
}

void SceneObject::SetZ(double z) {
  const bool isFree = ignoreMapHeight || ignoreLine || catchMaster;
  if (!isFree && (sceneLineSet.Process(*this, SceneLineSet::Z, z) ||
                  world.map.sceneLineSet.Process(*this, SceneLineSet::Z, z))) {
    return;
  }
  DisplayObject::SetZ(z);
}

void SceneObject::SetPosition(const Vector& to, bool ignoreHeight) {
  const bool former = ignoreMapHeight;
  if (ignoreHeight) ignoreMapHeight = true;
  SetX(to.x);
  SetY(to.y);
  SetZ(to.z);
  destpos_ = place();
  ignoreMapHeight = former;
}

void SceneObject::StopX() {
  destpos_.x = x();
  speedX_ = 0;
}

void SceneObject::StopY() {
  destpos_.y = y();
  speedY_ = 0;
}

void SceneObject::StopZ() {
  destpos_.z = z();
  speedZ_ = 0;
}

bool SceneObject::IsMoving() const { return !road_ && place() != destpos_; }

bool SceneObject::IsHorMoving() const {
  return !road_ && (x() != destpos_.x || z() != destpos_.z);
}

// ---- Walking

double SceneObject::ShareOfSpeed() const {
  const ActionRecord* playing = currentActionData();
  if (!playing) return 0;
  return std::isnan(playerMove) ? playing->playerMove : playerMove;
}

void SceneObject::MoveTo(const Vector& to, const Walk& how) {
  const ActionRecord* playing = currentActionData();
  if (ShareOfSpeed() == 0 || isFalling_) return;
  if ((accelerationX_ != 0 || accelerationZ_ != 0) && IsMoving()) return;
  destpos_ = to;
  realSpeed_ = speed * ShareOfSpeed();
  playReady_ = how.playReady;
  BuildMove();
  const bool stands = speedX_ == 0 && speedZ_ == 0;
  const double way = stands ? angle() : common::WayAngle(speedX_, speedZ_);
  const bool turns = angle() != std::trunc(way) || action() != how.action;
  if (how.forceAction || playing->isReady || (playing->isRun && turns)) {
    PlayAction(how.action, {.angle = how.angle.value_or(way)});
  }
  moveAction = how.action;
}

void SceneObject::BuildMove() {
  const double x = destpos_.x - place().x, z = destpos_.z - place().z;
  const double distance = std::hypot(x, z);
  speedX_ = distance > 0 ? realSpeed_ * x / distance : 0;
  speedZ_ = distance > 0 ? realSpeed_ * z / distance : 0;
  accelerationX_ = accelerationZ_ = 0;
}

// The point would be reached or passed by this step.
bool SceneObject::Reaches(double stepX, double stepZ) const {
  if (stepX == 0 && stepZ == 0) return false;  // he was placed aside of his aim, or cannot walk
  const auto passes = [](double now, double step, double aim) {
    return (now - aim) * (now + step - aim) <= 0;
  };
  return stepX != 0 ? passes(x(), stepX, destpos_.x) : passes(z(), stepZ, destpos_.z);
}

void SceneObject::HaltHere() {
  destpos_.x = x();
  destpos_.z = z();
}

// The next point on his way, aside along a wall if he must; false when there is none.
bool SceneObject::FindStep(Vector& next) {
  const bool arrives = Reaches(speedX_, speedZ_);
  next = arrives ? destpos_ : place() + Vector{speedX_, 0, speedZ_};
  if (ignoreMapHeight) return true;
  constexpr int kMostSlides = 2;
  const int passed = ignoreLine ? Map::ALL_AREAS : heightAreaID();
  for (int slides = 0;; ++slides) {
    const Map::Step step = world.map.IsArrived(next.x, next.z, x(), z(), passed, id);
    if (step.can) return true;
    if ((arrives && slides == 0) || !step.wall || slides == kMostSlides) return false;
    const double alongX = step.wall->from.x - step.wall->to.x;
    const double alongZ = step.wall->from.z - step.wall->to.z;
    const double length = std::hypot(alongX, alongZ);
    if (length == 0) return false;
    const double side = alongX * speedX_ + alongZ * speedZ_ > 0 ? 1 : -1;
    const double slideX = side * realSpeed_ * alongX / length;
    const double slideZ = side * realSpeed_ * alongZ / length;
    if (Reaches(slideX, slideZ)) return false;
    next = place() + Vector{slideX, 0, slideZ};
  }
}

void SceneObject::ProcessMove() {
  if (x() == destpos_.x && z() == destpos_.z) {
    if (!ProcessRoad()) Arrive();
    return;
  }
  Vector next;
  if (ShareOfSpeed() == 0 || !FindStep(next)) {
    HaltHere();
    return;
  }
  SetX(next.x);
  SetZ(next.z);
  SlowDown();
  if (speedX_ == 0 && speedZ_ == 0) Stop(false);
}

// A push loses its speed.
void SceneObject::SlowDown() {
  if (accelerationX_ == 0 && accelerationZ_ == 0) return;
  const auto turns = [](double speed, double change) {
    return change != 0 && speed * (speed + change) <= 0;
  };
  const bool isSpent = turns(speedX_, accelerationX_) || turns(speedZ_, accelerationZ_);
  speedX_ = isSpent ? 0 : speedX_ + accelerationX_;
  speedZ_ = isSpent ? 0 : speedZ_ + accelerationZ_;
}

void SceneObject::Arrive() {
  const ActionRecord* playing = currentActionData();
  if (playing && playing->isRun) {
    if (playReady_) PlayAction(ACTION_READYSIDE, {.angle = angle()});
  } else if (playing && playing->isPickUp && playing->next && speedY_ == 0 &&
             y() == world.map.GetHeight(x(), z())) {
    PlayAction(playing->next->name);
  }
  if (arrived_) std::exchange(arrived_, {})();
}

void SceneObject::JumpHor(double speedX, double speedZ, double deceleration) {
  constexpr double kNothing = 0.0001;
  speedX_ = std::abs(speedX) < kNothing ? 0 : speedX;
  speedZ_ = std::abs(speedZ) < kNothing ? 0 : speedZ;
  const double speed = std::hypot(speedX_, speedZ_);
  accelerationX_ = speed > 0 ? -speedX_ * deceleration / speed : 0;
  accelerationZ_ = speed > 0 ? -speedZ_ * deceleration / speed : 0;
  // One step behind him: so he never arrives before the push is spent.
  destpos_.x = x() - speedX_;
  destpos_.z = z() - speedZ_;
}

void SceneObject::Stop(bool playReady) {
  StopAutoMove();
  if (input_) input_->Clear();
  SetPosition(place());
  const ActionRecord* playing = currentActionData();
  if (playReady && playing && playing->isRun) PlayAction(ACTION_READYSIDE, {.angle = angle()});
}

// ---- Roads

void SceneObject::SetRoad(Road road) {
  if (!road.keepInput && input_) {  // first of all: whoever loses his controls stands still
    input_->Stop();
    restoresInput_ = true;
  }
  const auto& camera = world.scene.camera();
  if (!road.keepCamera && camera && camera->target() == this) {
    camera->SetTarget(nullptr);
    restoresCamera_ = true;
  }
  roadStay_ = road.stay;
  roadPoint_ = 0;
  if (road.points.empty()) {
    road_.reset();
  } else {
    road_ = std::move(road);
  }
  ProcessRoad();
}

// True while he is on a road.
bool SceneObject::ProcessRoad() {
  if (road_) {
    if (roadStay_++ < road_->stay) return true;
    roadStay_ = 0;
    const Road::Point point = road_->points[roadPoint_++];
    const Walk how{.action = road_->action,
                   .playReady = road_->playReady,
                   .forceAction = point.forceAction};
    if (roadPoint_ == road_->points.size()) {
      road_.reset();
      roadEnds_ = true;
    }
    MoveTo(point.place, how);
    return true;
  }
  if (!std::exchange(roadEnds_, false)) return false;
  if (std::exchange(restoresCamera_, false) && world.scene.camera()) {
    world.scene.camera()->SetTarget(this);
  }
  const bool isDead = life_ <= 0;
  if (std::exchange(restoresInput_, false) && input_ && !isDead) input_->Start();
  Dispatch(WorldEvent::ROAD_MOVE_STOP, id);
  return false;
}

void SceneObject::MoveToAI(const Vector& to, const Walk& how, base::Callback<> arrived) {
  arrived_ = std::move(arrived);
  SetRoad({.points = {{to, how.forceAction}}, .action = how.action, .playReady = how.playReady});
}

bool SceneObject::MoveToObject(const SceneObject* target, const Vector& beside,
                               base::Callback<> arrived) {
  if (!target) return false;
  MoveToAI(target->place() + beside, {.action = moveAction, .playReady = playReady_},
           std::move(arrived));
  return true;
}

bool SceneObject::MoveToObjectDelay(SceneObject* target, const Vector& beside, double seconds,
                                    bool conditional) {
  constexpr int kRefusals = 5;
  const auto agrees = [this] {
    if (delayConditionCount_++ < kRefusals) return DelayExec::Wait;
    delayMoveID_ = 0;
    return DelayExec::CallOnce;
  };
  if (seconds == 0) {
    if (conditional && agrees() == DelayExec::Wait) return false;
    StopAutoMove();
    return MoveToObject(target, beside);
  }
  StopAutoMove();
  delayConditionCount_ = 0;
  const base::Weak<SceneObject> self(this), aim(target);
  const auto go = [self, aim, beside] {
    const auto object = self.Lock();
    if (object && object->valid()) object->MoveToObject(aim.Lock().get(), beside);
  };
  const double ticks = seconds * world.constants.frameTime;
  delayMoveID_ = conditional ? world.delay.DelayConditionCall(
                                   ticks,
                                   [self, agrees] { return self ? agrees() : DelayExec::CallOnce; },
                                   go)
                             : world.delay.DelayCall(ticks, go);
  return true;
}

// A road that is broken off ends like one that was walked, as soon as he stands.
void SceneObject::StopAutoMove() {
  if (road_) roadEnds_ = true;
  road_.reset();
  world.delay.DeleteDelayAction(std::exchange(delayMoveID_, 0));
}

}  // namespace world
