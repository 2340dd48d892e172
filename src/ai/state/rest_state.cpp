/*
 * Decides what a fighter does next. EnterRest either sends him straight on to something more
 * urgent or starts a pause; Decide then runs each tick in REST and, when the pause is over, picks
 * a state by priority. A null answer leaves him in REST, so the same questions come again in the
 * next tick.
 */
#include "ai/state/rest_state.h"

namespace ai {
namespace {

using State = AcdStateName;

Keys FaceEnemy(FSMAcdRole& role) {
  const FSMAcdRole* enemy = role.enemyLockOn;
  if (!role.wantAttEnemy()) {
    return role.caseCanMove() ? GotoThisState(State::MOVE_AROUND_ENEMY, role) : nullptr;
  }
  // Who can't move strikes even out of range, as he has no way to come closer.
  if (role.caseInMyAttRange(enemy) || !role.caseCanMove()) {
    return GotoThisState(State::ATTACK_DIRECTLY, role);
  }
  const bool hesitates = role.caseRoleFarAway(enemy) && !role.recklessEnough();
  return GotoThisState(hesitates ? State::MOVE_AROUND_ENEMY : State::MOVE_TO_ENEMY_ATT, role);
}

Keys WalkAlone(FSMAcdRole& role) {
  if (!role.caseCanMove()) return nullptr;
  if (role.caseInAtvArea.value) return GotoThisState(State::WALK_GUARD_IN_MY_AREA, role);
  const std::optional<Point> home = role.PointOfOwnArea();
  // Home out of sight isn't walked to, since that would lead him out of the picture.
  const bool isInSight = home && role.now.camara.caseV3dInCamara(*home);
  return GotoThisState(isInSight ? State::BACK_ATV_AREAS : State::MOVE_AROUND_ENEMY, role);
}

}  // namespace

Keys EnterRest(FSMAcdRole& role) {
  const bool canMove = role.caseCanMove();
  if (!role.canSneakAtt && role.enemyLockOn && canMove && role.caseSneakAttState()) {
    return GotoThisState(State::GOTO_ENEMY_FRONT, role);
  }
  if (!role.isStrikingBack() && !role.recklessEnough() && canMove) {
    if (!role.caseFaceEnemyDirect()) return GotoThisState(State::TURN_ROUND, role);
    const FSMAcdRole* other = role.getRoleInFloorArea();
    // If the other one is already stepping aside, this one stays, so that the two don't both give
    // way.
    if (other && other->curState != State::DISPERSE) return GotoThisState(State::DISPERSE, role);
  }
  role.curState = State::REST;
  role.nowDoAction.setDelayCtrlList({}, role.getRestDelay());
  return &role.FreshKeys();
}

Keys Decide(FSMAcdRole& role) {
  if (!role.nowDoAction.caseStateComplete()) return nullptr;
  if (!role.now.knowsEnemies()) return nullptr;  // he waits for the hero, and doesn't wander off
  // Without an enemy the way through the stage goes before combos, the camera and his own ground.
  if (!role.enemyLockOn && role.now.out.getWayOn()) {
    return GotoThisState(State::MOVE_STEP_POINT, role);
  }
  const bool strikesBack = role.isStrikingBack();
  // Striking back skips both the combo and the return into the picture, and goes straight to the
  // enemy.
  if (!strikesBack && role.getCustomCtrlList()) {
    return GotoThisState(State::DO_CUSTOM_CTRL_LIST, role);
  }
  if (!strikesBack && !role.recklessEnough() && !role.caseInCamara.value) {
    return role.caseCanMove() ? GotoThisState(State::BACK_CAMARA, role) : nullptr;
  }
  return role.enemyLockOn ? FaceEnemy(role) : WalkAlone(role);
}

}  // namespace ai
