// do_action.h
// What a steered fighter is in the middle of: a combo that plays tick by tick, a wait, or a way to
// a point.
#pragma once

#include "ai/character/combos.h"
#include "ai/out_interface.h"

namespace ai {

class RDoAction {
 public:
  explicit RDoAction(FSMAcdRole& role) : role_(role) {}

  // A combo, or without one a wait, which lasts so many ticks longer than its steps.
  void setDelayCtrlList(const base::Ref<ActCmb>& list, int extra = 10);
  // A blow that was announced does not come any more.
  void TakeMarkBack();
  // The way to a point. The first one also begins to watch whether he gets anywhere.
  Point resetBackAreaV3d(const Point& target);
  Point wayLeft() const;  // from where he stands now
  void setMoveAround(const Point& target);

  void runFrameFun() { ++curCZoneIndex_; }
  // The keys of the step that is due, or null.
  const control::KeyBoardCtrl* getCurFrameCtrl();

  bool caseAtvCListExist() const { return lastDelay_ >= curCZoneIndex_; }
  bool caseStateComplete() const;
  bool caseCanNotMove() const;

 private:
  bool hasLeftTheWay() const;

  FSMAcdRole& role_;
  base::Ref<ActCmb> list_;
  bool isMarked_ = false;  // the ground, for a blow of the list
  std::size_t next_ = 0;  // the step that comes next
  int curCZoneIndex_ = 0, lastDelay_ = 0, extra_ = 0;
  Point start_, end_;
  int moveStart_ = 0;
};

}  // namespace ai
