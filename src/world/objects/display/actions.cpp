// How a model plays its actions: written at 30 frames a second, passed at the pace of the tick.
#include <algorithm>

#include "platform/draw3d/model/animator.h"
#include "world/objects/display/display_object.h"
#include "world/world.h"

namespace world {

const FrameRecord* DisplayObject::GetFrameData(int frame) const {
  const bool isThere = record_ && frame >= 0 && frame < static_cast<int>(record_->frames.size());
  return isThere ? &record_->frames[frame] : nullptr;
}

double DisplayObject::currentDisplayFrame() const {
  const FrameRecord* frame = currentData();
  if (!frame || !frame->displayFrame) return currentFrame_;
  return *frame->displayFrame + currentFrame_ - std::floor(currentFrame_);
}

int DisplayObject::moveAngleMax() const {
  if (angleMode == ANGLE_MODE_1D) return 1;
  return angleMode == ANGLE_MODE_2D || animatorType() == ANIMATION_SKELETON ? 0 : 8;
}

double DisplayObject::GetActionAngle(double angle) const {
  if (angleOnce_) angle += *angleOnce_;
  if (angle >= 360) angle -= 360;
  if (angleMode == ANGLE_MODE_1D) return forceAngle;
  if (angleMode != ANGLE_MODE_2D) return angle;
  // A side view: folded into one band to the right and one to the left.
  constexpr struct {
    double from, to, shown;
    bool withFrom;
  } kBands[] = {{22.5, 90, 22.5, false},
                {270, 348.75, 348.75, true},
                {90, 157.5, 157.5, true},
                {192.25, 270, 192.25, false}};
  for (const auto& [from, to, shown, withFrom] : kBands) {
    if ((angle > from || (withFrom && angle == from)) && angle < to) return shown;
  }
  return angle;
}

void DisplayObject::SetAngle(double angle) {
  angle_ = std::trunc(angle);
  actionAngle_ = GetActionAngle(angle_);
}

bool DisplayObject::PlayAction(std::string_view action, const Play& how) {
  if (!hasAnimation_) {
    if (role()) return false;
    // Played when the model is there.
    action_ = action;
    angle_ = std::trunc(how.angle.value_or(0));
    range_ = {how.beginFrame, how.endFrame, how.times, -1};
    animationCallback_ = how.callback;
    return false;
  }
  const ActionRecord* record = role()->Find(action);
  if (!record) return false;
  const bool freezes = how.beginFrame >= 0 && how.beginFrame == how.endFrame;
  const bool lets = how.beginFrame == -1;
  if (freezes || lets) stopPlay_ = freezes;
  double angle = how.angle.value_or(angle_);
  if (how.angle && angleOnce_ && angle == actionAngle_) angle -= *angleOnce_;
  const bool isForced = how.force || freezes || lets;
  if (!isForced && stopPlay_) return false;
  if (!isForced && record == record_) {
    angleOnce_ = how.angleOnce;
    SetAngle(angle);
    return false;
  }

  const std::string oldAction = action_;
  const bool isSame = record == record_;
  action_ = record->name;
  record_ = record;
  angleOnce_ = how.angleOnce;
  SetAngle(angle);
  const int frames = std::max(static_cast<int>(record->frames.size()), 1);
  const int begin = std::clamp(how.beginFrame, 0, frames - 1);
  range_ = {.begin = begin,
            .end = how.endFrame < 0 ? frames : std::clamp(how.endFrame + 1, begin + 1, frames),
            .times = how.times,
            .passes = -1};
  if (!isSame || how.callback) animationCallback_ = how.callback;
  currentFrame_ = range_.begin;
  isCurrentFrameProcessed_ = false;
  ++plays_;
  if (!bodyList_.empty() && !bodyList_[0]->animator->Play(action_)) LoadAnimation(*record);
  DisplayFrame(range_.begin);
  Dispatch(WorldEvent::CHANGE_ACTION,
           base::Value::Record({{"oldAction", oldAction}, {"newAction", action_}}));
  return true;
}

bool DisplayObject::FrameJump(const Jump& jump, std::optional<double>) {
  if (jump.chance < 1 && world.random.next() > jump.chance) return false;
  const std::string action = jump.action.empty() ? action_ : jump.action;
  return PlayAction(action, {.angle = jump.isOppo ? std::fmod(angle_ + 180, 360) : angle_,
                             .beginFrame = jump.frame,
                             .force = true,
                             .times = 0,
                             .endFrame = jump.endFrame});
}

// Lets each written frame up to `target` take effect. False when the tick is over.
bool DisplayObject::Passes(int first, double target) {
  const int length = range_.end - range_.begin;
  const int last = static_cast<int>(target);
  for (int i = first; i <= last; ++i) {
    const int frame = i < range_.end ? i : (i - range_.begin) % length + range_.begin;
    const int plays = plays_;
    if (!ProcessFrame(frame) || plays != plays_ || !valid() || !record_) return false;
    if (i == last) isCurrentFrameProcessed_ = true;
    if (range_.times == -1 || frame != range_.end - 1 || ++range_.passes != range_.times) continue;
    currentFrame_ = frame;
    shadowDirty_ = true;
    DisplayFrame(frame);
    const auto callback = animationCallback_;
    callback(*this);
    return false;
  }
  return true;
}

bool DisplayObject::Update() {
  if (!hasAnimation_ || isUpdate || pause || !record_) {
    if (shadowDirty_ && role()) PlaceShadow();
    return false;
  }
  isUpdate = true;
  const bool hasEnded = range_.times != -1 && range_.passes == range_.times &&
                        currentFrame_ == range_.end - 1;
  const int length = range_.end - range_.begin;
  if (hasEnded || length <= 0) {
    if (shadowDirty_) PlaceShadow();
    return false;
  }
  const int whole = static_cast<int>(currentFrame_);
  const int first = isCurrentFrameProcessed_ ? whole + 1 : whole;
  constexpr double kMost = 300;  // frames in a tick, whatever a level or its script says
  double target = currentFrame_ + std::clamp(frameRate * world.globalFrameRate, -kMost, kMost);
  if (first <= target) {
    isCurrentFrameProcessed_ = false;
    const int plays = plays_;
    if (!Passes(first, target)) return valid() && plays == plays_ && isCurrentFrameProcessed_;
  }
  if (target >= range_.end) target = std::fmod(target - range_.begin, length) + range_.begin;
  if (static_cast<int>(target) != whole) shadowDirty_ = true;
  currentFrame_ = target;
  DisplayFrame(static_cast<int>(target));
  if (shadowDirty_) PlaceShadow();
  return true;
}

void DisplayObject::DisplayFrame(int) {
  if (animatorType() == ANIMATION_PARTICLE) {
    bodyContainer->rotationY = float(actionAngle_);
    return;
  }
  const auto animator = bodyList_.empty() ? nullptr : bodyList_[0]->animator;
  if (!animator) return;
  animator->SetTime(currentDisplayFrame() * DefResObj::standPeriod);
  for (const auto& mesh : bodyList_) {
    if (mesh->animator == animator) mesh->rotationY = float(actionAngle_);
  }
  for (const Joint& joint : joints_) {
    const Vector place = GetSkeletonPose(joint.index);
    joint.sprite->SetPosition({float(place.x), float(place.y), float(place.z)});
  }
}

}  // namespace world
