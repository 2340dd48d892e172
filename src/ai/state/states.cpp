/*
 * Runs the state machine of a steered fighter through one table with a row for each state: one
 * function enters it, one runs each tick in it. GotoThisState asks the role's gate and calls the
 * first; Execute looks up curState and calls the second. Entering functions set curState and load
 * nowDoAction, which the tick functions then ask whether the state is complete. Both kinds may
 * lead on into another state, so one call can pass through several, and what comes back are the
 * keys of the last one.
 */
#include "ai/state/states.h"

#include <algorithm>

#include "ai/state/moves.h"
#include "ai/state/rest_state.h"
#include "ai/state/small_combos.h"

namespace ai {
namespace {

using State = AcdStateName;

Keys Move(FSMAcdRole& role, const Point& way) {
  control::KeyBoardCtrl& keys = role.FreshKeys();
  PressMove(keys, way);
  return &keys;
}

// ---- Entering. The gate has let the fighter in already.

Keys WalkFor(FSMAcdRole& role, State state, int ticks, const Point& way) {
  // Without a list, only the ticks say when the walk is complete.
  role.curState = state;
  role.nowDoAction.setDelayCtrlList({}, ticks);
  return Move(role, way);
}

Keys PlayList(FSMAcdRole& role, State state, const base::Ref<ActCmb>& list, int extra) {
  role.curState = state;
  role.nowDoAction.setDelayCtrlList(list, extra);
  // Runs the first tick at once, so the list's keys go out in the tick of entering. The state has
  // to be set before, as Execute goes by curState.
  return Execute(role);
}

Keys ToFront(FSMAcdRole& role) {
  // A chance of 0.5 gives 25 + 7 = 32 ticks.
  const int ticks = 25 + static_cast<int>(role.Chance() * 15);
  return WalkFor(role, State::GOTO_ENEMY_FRONT, ticks, WayToFront(role));
}

Keys Around(FSMAcdRole& role) {
  const FSMAcdRole* enemy = role.enemyLockOn;
  // Without a distance there is no direction to circle in, and the steps of WayAround would have
  // no length; he strolls instead.
  if (!enemy || role.enemyDis2 <= 0 || enemy->place == role.place) {
    return GotoThisState(State::WALK_GUARD_IN_MY_AREA, role);
  }
  const CirclingWalk walk = WayAround(role);
  role.curState = State::MOVE_AROUND_ENEMY;
  role.nowDoAction.setMoveAround(walk.target);
  return Move(role, walk.step);
}

Keys StartCombo(FSMAcdRole& role) {
  role.curState = State::DO_CUSTOM_CTRL_LIST;
  role.doCustomCtrlList(role.getCustomCtrlList());
  return Execute(role);
}

Keys Chase(FSMAcdRole& role) {
  if (!role.enemyLockOn) return GotoThisState(State::REST, role);
  // The direction is that of this moment; GoOnChasing corrects it while the 40 ticks run.
  return WalkFor(role, State::MOVE_TO_ENEMY_ATT, 40, role.enemyLockOn->place - role.place);
}

Keys BackTo(FSMAcdRole& role, State state, const Point& target) {
  role.curState = state;
  return Move(role, role.nowDoAction.resetBackAreaV3d(target));
}

// To where the stage goes on, until somebody comes.
Keys WalkOn(FSMAcdRole& role) {
  constexpr int kLooks = 10;  // ticks
  // With an enemy locked the way isn't even asked for, and he goes back to rest to deal with him.
  const auto way = role.enemyLockOn ? std::nullopt : role.now.out.getWayOn();
  if (!way) return GotoThisState(State::REST, role);
  return WalkFor(role, State::MOVE_STEP_POINT, kLooks, *way - role.place);
}

Keys Turn(FSMAcdRole& role) {
  if (!role.enemyLockOn) return GotoThisState(State::REST, role);
  return PlayList(role, State::TURN_ROUND, SmallCombos::Get().turnRoundToEnemy, 1);
}

Keys Disperse(FSMAcdRole& role) {
  FSMAcdRole* other = role.getRoleInFloorArea();
  // Asked again here, because the neighbour may be gone or giving way himself by now.
  if (!other || other->curState == State::DISPERSE) return GotoThisState(State::REST, role);
  // Only people of the same camp make room for each other; a stranger is circled.
  if (other->campId != role.campId) return GotoThisState(State::MOVE_AROUND_ENEMY, role);
  const int ticks = 20 + static_cast<int>(role.Chance() * 10);
  return WalkFor(role, State::DISPERSE, ticks, WayApart(role, *other));
}

// ---- A tick in the state.

Keys UntilComplete(FSMAcdRole& role) {
  // Null keeps the keys of the walk pressed until its time is up.
  return role.nowDoAction.caseStateComplete() ? GotoThisState(State::REST, role) : nullptr;
}

Keys ListUntilComplete(FSMAcdRole& role) {
  if (role.nowDoAction.caseStateComplete()) return GotoThisState(State::REST, role);
  return role.nowDoAction.getCurFrameCtrl();
}

Keys WalkUntilStopped(FSMAcdRole& role) {
  constexpr int kStands = 2;  // ticks
  // Ends the walk early when he can't act, can't go on or has stood too long, so that he doesn't
  // push on against an obstacle.
  const bool isStopped =
      role.isCanNotDoActionKey() || !role.nextV3dState || role.curVector3d_lastTime > kStands;
  return isStopped ? GotoThisState(State::REST, role) : UntilComplete(role);
}

Keys GoOnChasing(FSMAcdRole& role) {
  if (!role.enemyLockOn) return GotoThisState(State::REST, role);
  // Comes before the question of time, so that an enemy reached in the very last tick is still
  // struck.
  if (role.caseInMyAttRange(role.enemyLockOn)) {
    return GotoThisState(State::ATTACK_DIRECTLY, role);
  }
  if (role.nowDoAction.caseStateComplete()) return GotoThisState(State::REST, role);
  // The direction is renewed only every few ticks; in between he runs on where the enemy was.
  if (!role.now.isEvery(role.getChaseDirChangeFps())) return nullptr;
  return Move(role, role.enemyLockOn->place - role.place);
}

Keys GoOnWithCombo(FSMAcdRole& role) {
  if (!role.nowDoAction.caseStateComplete()) return role.nowDoAction.getCurFrameCtrl();
  // The list may be over while the fighter is still busy; he then waits in this state until he is
  // free.
  return role.isFree() ? GotoThisState(State::REST, role) : nullptr;
}

Keys UntilInside(FSMAcdRole& role, const Tracked<bool>& inside, bool isDone) {
  // One tick inside isn't enough, or he would stop right on the edge. With a rate of 5, lastTime
  // has to reach 6. isDone arrives with the caller's own reason to stop.
  isDone |= inside.value && inside.lastTime > role.getChaseDirChangeFps();
  isDone |= role.nowDoAction.caseCanNotMove();
  return isDone ? GotoThisState(State::REST, role) : nullptr;
}

// One straight walk would lead past a narrow area, and on to the end of the street.
Keys UntilHome(FSMAcdRole& role) {
  const Keys keys = UntilInside(role, role.caseInAtvArea, role.enemyLockOn != nullptr);
  // UntilInside may have moved him on to another state already. Asking curState again keeps the
  // keys of the old walk from replacing those of the new state.
  const bool isOut = role.curState == State::BACK_ATV_AREAS && !role.caseInAtvArea.value;
  const bool looksUp = isOut && role.now.isEvery(role.getChaseDirChangeFps());
  return looksUp ? Move(role, role.nowDoAction.wayLeft()) : keys;
}

using Step = Keys (*)(FSMAcdRole& role);
// A state without a row can't be entered and does nothing when run. Entering DO_NOTHING changes
// nothing, not even curState; whoever is in it goes to rest with his next tick.
constexpr struct {
  State name;
  Step enter;
  Step execute;
} kStates[] = {
    {State::DO_NOTHING, [](FSMAcdRole&) -> Keys { return nullptr; },
     [](FSMAcdRole& role) { return GotoThisState(State::REST, role); }},
    {State::REST, EnterRest, Decide},
    {State::GOTO_ENEMY_FRONT, ToFront, UntilComplete},
    {State::MOVE_AROUND_ENEMY, Around, WalkUntilStopped},
    {State::DO_CUSTOM_CTRL_LIST, StartCombo, GoOnWithCombo},
    {State::MOVE_TO_ENEMY_ATT, Chase, GoOnChasing},
    {State::BACK_CAMARA,
     [](FSMAcdRole& role) {
       return BackTo(role, State::BACK_CAMARA, role.now.camara.centerVector3D);
     },
     [](FSMAcdRole& role) { return UntilInside(role, role.caseInCamara, false); }},
    {State::ATTACK_DIRECTLY,
     [](FSMAcdRole& role) {
       return PlayList(role, State::ATTACK_DIRECTLY, SmallCombos::Get().attDirCtrlList, 10);
     },
     ListUntilComplete},
    {State::TURN_ROUND, Turn,
     [](FSMAcdRole& role) {
       // The enemy can vanish during the turn, and the list turns towards him.
       return role.enemyLockOn ? ListUntilComplete(role) : GotoThisState(State::REST, role);
     }},
    {State::WALK_GUARD_IN_MY_AREA,
     [](FSMAcdRole& role) {
       return PlayList(role, State::WALK_GUARD_IN_MY_AREA, SmallCombos::Get().idleCtrlList, 5);
     },
     ListUntilComplete},
    {State::BACK_ATV_AREAS,
     [](FSMAcdRole& role) {
       // Without ground of his own the target is the place where he stands.
       return BackTo(role, State::BACK_ATV_AREAS, role.PointOfOwnArea().value_or(role.place));
     },
     UntilHome},
    {State::DISPERSE, Disperse, WalkUntilStopped},
    {State::MOVE_STEP_POINT, WalkOn,
     [](FSMAcdRole& role) {
       // Calls WalkOn directly instead of going through REST, so he walks on without a pause and
       // the gate isn't asked again.
       return role.nowDoAction.caseStateComplete() ? WalkOn(role) : nullptr;
     }},
};

// Gives the end of the table for an unknown name; both callers check for it.
const auto* RowOf(State name) {
  return std::find_if(std::begin(kStates), std::end(kStates),
                      [&](const auto& row) { return row.name == name; });
}

}  // namespace

Keys Execute(FSMAcdRole& role) {
  const auto* row = RowOf(role.curState);
  return row == std::end(kStates) ? nullptr : row->execute(role);
}

Keys GotoThisState(State name, FSMAcdRole& role) {
  const auto* row = RowOf(name);
  // The gate is asked before anything is changed. The state reached may differ from `name`, since
  // the entering function can pass him on.
  return row == std::end(kStates) || !role.canChangeToState(name) ? nullptr : row->enter(role);
}

}  // namespace ai
