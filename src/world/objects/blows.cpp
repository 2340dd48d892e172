// Being hit: he loses life, flashes, lets go of whom he carries, and dies when nothing is left.
#include <fmt/format.h>

#include "platform/draw3d/material/method.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;

void SceneObject::Hited(const Blow& blow) {
  const Ref<SceneObject> keep(this);
  SetLife(life_ - blow.life);
  ++hitedTimes;
  if (!blow.buffer) Drop();
  if (life_ <= 0) {
    world.Trace("Hited() 死亡" + id);
    SetDie(blow.attacker, blow.killScore);
  }
  if (flashes_) SetIsHited(true);
  HitReport report(WorldEvent::HITED, *this, blow);
  Dispatch(report);
}

Ref<platform::draw3d::Method> SceneObject::GetHitMethod() {
  auto white = MakeRef<platform::draw3d::ColorMatrix>();
  white->numbers.fill(1);
  return white;
}

void SceneObject::SetIsHited(bool on) {
  constexpr int kTicks = 4;
  world.delay.DeleteDelayAction(std::exchange(hitCallNum_, 0));
  if (!on) {
    if (hitMethod_) RemoveMethod(hitMethod_);
    return;
  }
  if (!hitMethod_) hitMethod_ = GetHitMethod();
  AddMethod(hitMethod_);
  const base::Weak<SceneObject> self(this);
  hitCallNum_ = world.delay.DelayCall(kTicks, [self] {
    if (const auto object = self.Lock()) object->SetIsHited(false);
  });
}

// ---- Death

SceneObject* SceneObject::owner() {
  return masterID.empty() ? this : world.scene.GetObject<SceneObject>(masterID);
}

void SceneObject::SetDie(SceneObject* killer, double killScore) {
  const Ref<SceneObject> keep(this);
  SetLife(0);
  if (rangeMarks_.mode() != 0) HideAttackRange();  // his blow doesn't come
  const bool isPushed = accelerationX_ != 0 || accelerationZ_ != 0;
  if (!isPushed) HaltHere();  // he walks no further
  // Who was frozen in a pose is let go; who falls already does it only once. It is settled before
  // anybody hears that his action changes: else a skill that waits for the next one would play it.
  const bool begins = !std::exchange(isFalling_, true);
  if (begins) {
    DisplayObject::PlayAction(
        ACTION_DIE,
        {.beginFrame = -1, .times = 0, .callback = {this, [this](DisplayObject&) { Die(); }}});
  }
  SceneObject* const winner = killer ? killer->owner() : nullptr;
  if (winner) winner->SetScore(winner->score() + killScore);
  if (input_) input_->Stop();
  if (begins && !CanFall()) Die();
}

bool SceneObject::CanFall() const { return !role() || (hasAnimation() && HasAction(ACTION_DIE)); }

void SceneObject::Die() {
  if (!valid()) return;
  world.Trace("Die() 死亡动作播放完毕" + id);
  Dispatch(WorldEvent::DIE);
}

// ---- Catching and throwing

void SceneObject::BeCatch(SceneObject& carrier, const Vector& offset) {
  catchMaster = &carrier;
  catchOffset = offset;
  if (role()) {
    catchOffset =
        catchOffset + Vector{role()->beCatchOffsetX.value_or(0), role()->beCatchOffsetY.value_or(0),
                             role()->beCatchOffsetZ.value_or(0)};
  }
  if (input_) input_->Stop();
  speedY_ = 0;  // a leap ends here, and adds nothing to a throw
  Dispatch(WorldEvent::BE_CATCH);
}

void SceneObject::CutCatch() {
  if (!catchSlave) return;
  // Over a wall he was held easily, and would never come back from there.
  Vector ground =
      world.map.CoordAvaible(place(), catchSlave->place(), Map::ALL_AREAS, catchSlave->id);
  ground.y = catchSlave->y();
  catchSlave->SetPosition(ground);
  catchSlave->catchMaster = nullptr;
  catchSlave = nullptr;
}

void SceneObject::Drop() {
  if (!catchSlave) return;
  constexpr double kFall = -5;
  const Ref<SceneObject> slave = catchSlave.Lock();
  slave->PlayAction(ACTION_PICKUP_THROW);
  slave->JumpVec({.gravity = kFall});
  slave->SetInputEnabled(true);
  CutCatch();
  const ActionRecord* playing = currentActionData();
  if (playing && playing->isReady) PlayAction(ACTION_READYSIDE);
  if (playing && playing->isRun) PlayAction(ACTION_RUN);
}

// ---- What can be broken off

bool SceneObject::currentBreakOffEnemy() {
  const FrameRecord* frame = currentData();
  const ActionRecord* playing = currentActionData();
  if (!breakOffEnemy) return false;
  if (frame && frame->breakoff_enmy == 0) return false;
  if (playing && playing->breakoff_action_enmy == 0) return false;
  return breakOffEnemyWeight >= 1 || world.random.next() <= breakOffEnemyWeight;
}

bool SceneObject::isBreakOff() const {
  const FrameRecord* frame = currentData();
  if (frame && frame->breakoff_self) return frame->breakoff_self != 0;
  const ActionRecord* playing = currentActionData();
  return !playing || playing->breakoff_action_self != 0;
}

bool SceneObject::isSkillBreakOff() const {
  const FrameRecord* frame = currentData();
  const ActionRecord* playing = currentActionData();
  if (frame && frame->breakoff_self_skill) return frame->breakoff_self_skill != 0;
  if (playing && playing->breakoff_action_self_skill) {
    return playing->breakoff_action_self_skill != 0;
  }
  return isBreakOff();
}

}  // namespace world
