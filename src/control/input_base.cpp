#include "control/input_base.h"

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace control {

base::Scope* InputBase::subscriptions() {
  return target_ ? target_->world.scene.subscriptions() : nullptr;
}

void InputBase::Start() {
  isActive_ = true;
  if (!target_ || actions_.active()) return;
  actions_ = target_->Listen(world::WorldEvent::CHANGE_ACTION, {this, [this](base::Event& event) {
    if (!event.data["oldAction"].same(event.data["newAction"])) ResetReadyActionTime();
  }});
}

void InputBase::Stop() {
  isActive_ = false;
  actions_.Cancel();
}

void InputBase::Release() {
  Stop();
  SetTarget(nullptr);
}

void InputBase::Update() {
  if (!isActive_ || !target_) return;
  ++frameCount_;
  if (--readyActionTime_ >= 0) return;
  const world::ActionRecord* playing = target_->currentActionData();
  if (playing && playing->isReady && target_->HasAction("ready1")) target_->PlayAction("ready1");
  ResetReadyActionTime();
}

bool InputBase::Check(std::span<const Condition> conditions) {
  for (const Condition& one : conditions) {
    // Keys know no "!=", which others read from the same tables: here it never holds.
    if (one.op == world::Operator::NotEqual) return false;
    // Who has no such value fails where it is to equal something, and counts as 0 elsewhere.
    const std::optional<double> value = GetValueByName(one.attri);
    if (!value && one.op == world::Operator::Equal) return false;
    if (!world::Compare(value.value_or(0), one.op, one.value)) return false;
  }
  return true;
}

void InputBase::ClearCheck(std::span<const Condition> conditions) {
  for (const Condition& one : conditions) ClearValueByName(one.attri);
}

bool InputBase::ProcessHitAction(bool hit, const world::FrameRecord& frame) {
  const auto& jump = hit ? frame.hit_goto : frame.miss_goto;
  return jump && target_ && target_->FrameJump(*jump);
}

}  // namespace control
