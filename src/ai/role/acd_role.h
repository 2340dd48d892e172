// acd_role.h
// One fighter in the eyes of the AI. It is brought up to date in each tick; when somebody has to
// steer him, it answers with the keys that he presses.
#pragma once

#include <vector>

#include "ai/angles.h"
#include "ai/role/do_action.h"
#include "ai/role/role_logic.h"
#include "ai/role_group.h"

namespace ai {

// Pushes the stick along a way on the ground.
void PressMove(control::KeyBoardCtrl& keys, const Point& way, double power = 1);

class FSMAcdRole : public RoleLDClass {
 public:
  FSMAcdRole(AcdRoleGroup& group, Situation& now, int lifeNumber = 0)
      : RoleLDClass(group, now), lifeNumber(lifeNumber), nowDoAction(*this) {}

  const int lifeNumber;  // fighters for whom another role has stood in this place

  // First all fighters are looked at, then those who are steered answer. Null: they keep pressing
  // what they press.
  void resetRole(const Sight& sight);
  const control::KeyBoardCtrl* doCurStateOrGoNextState();
  void BeginScript() { hooks_.Begin(curChar->custScript); }
  void RunScript(const CustScript& script) { hooks_.runCustScript(script, roleTag); }

  RDoAction nowDoAction;

  // The keys of this tick, all released.
  control::KeyBoardCtrl& FreshKeys();

  // The combo that the character would start in this tick. It stays the same within the tick.
  base::Ref<ActCmb> getCustomCtrlList();
  void doCustomCtrlList(const base::Ref<ActCmb>& combo);
  struct Use {
    int times = 0, coolsDown = 0;  // starts so far; ticks until the next one
  };
  Use UseOf(int combo) const;

  Point PlaceOf(const Coordinate& coordinate);
  // Somebody who stands in his way; worked out once a tick.
  FSMAcdRole* getRoleInFloorArea();
  // He stands behind his enemy.
  bool caseSneakAttState() const;

 private:
  void RenewShields();

  struct KnownUse {
    int combo;
    Use use;
  };
  std::vector<KnownUse> uses_;
  control::KeyBoardCtrl keys_;
  int shieldTimeDelay_ = 0;

  base::Ref<ActCmb> combo_;
  int comboTick_ = -1;
  FSMAcdRole* neighbour_ = nullptr;
  int neighbourTick_ = -1;
};

}  // namespace ai
