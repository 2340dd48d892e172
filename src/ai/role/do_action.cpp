#include "ai/role/do_action.h"

#include "ai/role/acd_role.h"

namespace ai {

void RDoAction::setDelayCtrlList(const base::Ref<ActCmb>& list, int extra) {
  if (caseAtvCListExist()) TakeMarkBack();  // he was struck out of it
  isMarked_ = false;
  list_ = list;
  next_ = 0;
  lastDelay_ = list ? list->lastDelay() : 0;
  extra_ = extra;
  curCZoneIndex_ = -1;
}

void RDoAction::TakeMarkBack() {
  if (!std::exchange(isMarked_, false)) return;
  role_.now.out.SetFutureShowState(role_.roleTag,
                                   base::Value::Record({{"type", "over"}, {"hide", 1}}));
}

Point RDoAction::resetBackAreaV3d(const Point& target) {
  setMoveAround(target);
  moveStart_ = role_.now.gameRTime;
  return end_ - start_;
}

Point RDoAction::wayLeft() const { return end_ - role_.place; }

void RDoAction::setMoveAround(const Point& target) {
  start_ = role_.place;
  end_ = target;
}

const control::KeyBoardCtrl* RDoAction::getCurFrameCtrl() {
  if (!caseAtvCListExist() || !list_ || next_ >= list_->steps.size()) return nullptr;
  const SingleCtrl& step = list_->steps[next_];
  if (curCZoneIndex_ < step.delay) return nullptr;
  role_.RunScript(step.custScript);
  if (!step.mark.isNone()) {
    isMarked_ = !step.mark["hide"].toBool();
    role_.now.out.SetFutureShowState(role_.roleTag, step.mark);
  }
  control::KeyBoardCtrl* keys = step.exists ? &role_.FreshKeys() : nullptr;
  if (keys) step.Press(role_, *keys);
  const int jump = step.jumpNext.getJumpIndex(role_);
  if (jump >= 0 && jump < static_cast<int>(list_->steps.size())) {
    next_ = jump;
    // It plays in the next tick, whose count is one higher.
    curCZoneIndex_ += list_->steps[jump].delay - step.delay - 1;
    return keys;
  }
  ++next_;
  if (jump != -1) {  // leads nowhere: the combo ends here
    lastDelay_ = step.end;
    return nullptr;
  }
  if (step.end != 0) lastDelay_ = step.end;
  return keys;
}

bool RDoAction::hasLeftTheWay() const {
  const Point& here = role_.place;
  return (here.x - start_.x) * (here.x - end_.x) > 0 ||
         (here.z - start_.z) * (here.z - end_.z) > 0 || (end_.x == start_.x && end_.z == start_.z);
}

bool RDoAction::caseStateComplete() const {
  if (role_.curState == AcdStateName::MOVE_AROUND_ENEMY) return hasLeftTheWay();
  return curCZoneIndex_ > lastDelay_ + extra_;
}

bool RDoAction::caseCanNotMove() const {
  constexpr int CAN_NOT_MOVE_DELAY = 20;  // ticks
  const int still = role_.curVector3d_lastTime;
  return still > CAN_NOT_MOVE_DELAY &&
         still - (moveStart_ - role_.curVector3d_start) > CAN_NOT_MOVE_DELAY;
}

}  // namespace ai
