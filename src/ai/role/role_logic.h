// role_logic.h
// What a fighter makes of what he sees: his enemy, his character of the moment, and the questions
// that his behaviour asks. Is the enemy in reach? Does he want to attack? How long does he rest?
#pragma once

#include "ai/character/characters.h"
#include "ai/character/script_hooks.h"
#include "ai/role/active_areas.h"
#include "ai/role/enemy_list.h"
#include "ai/role/perception.h"

namespace ai {

class AcdRoleGroup;

// What a steered fighter is about; state/states.h says how each goes on.
enum class AcdStateName {
  NONE,
  DO_NOTHING,
  BACK_ATV_AREAS,
  BACK_CAMARA,
  WALK_GUARD_IN_MY_AREA,
  MOVE_TO_ENEMY_ATT,
  ATTACK_DIRECTLY,
  REST,
  TURN_ROUND,
  MOVE_AROUND_ENEMY,
  DO_CUSTOM_CTRL_LIST,
  DISPERSE,
  MOVE_STEP_POINT,
  GOTO_ENEMY_FRONT,
};

class RoleLDClass : public RoleBDClass {
 public:
  static constexpr double FIGHT_DIS_CIR_SMALL2 = 150 * 150, FIGHT_DIS_CIR_MID2 = 250 * 250,
                          FIGHT_DIS_CIR_BIG2 = 350 * 350;
  static constexpr double DEFAULT_ROLE_RADIUS = 120, DEFAULT_ATT_RANGE = 110;

  RoleLDClass(AcdRoleGroup& group, Situation& now);

  AcdRoleGroup& group;
  bool underCtrl = false;  // the AI steers him in this tick

  AcdStateName curState = AcdStateName::NONE;
  FSMAcdRole *enemyLockOn = nullptr, *enemyOnStage = nullptr;
  int enemyNearNum = 0, enemyMidNum = 0, enemyFarNum = 0;
  double enemyDis2 = 0;
  int enemyDisLev = 3;  // 0 next to him, 3 far away or none
  Tracked<bool> caseInAtvArea, caseInCamara;

  const RChar* curChar = nullptr;
  int charRTime = 0;  // ticks since he became this character
  bool canSneakAtt = true;
  double curEnergy = 0;

  bool caseRoleInvadeDomain(const RoleBDClass& other) const {
    return areas_.caseInvadeDomain(other.place, guardAreaScale_);
  }
  std::optional<Point> PointOfOwnArea() { return areas_.getVector3DRnd(place, now.random); }

  bool caseInMyAttRange(const RoleBDClass* other);
  bool caseRoleFarAway(const RoleBDClass* other) const;
  // He was hit just now, so nobody hits him again.
  bool caseInvincibleTime() const { return now.gameRTime - beatenTimes_start < 20; }
  // He was hit or thrown a moment ago and means to answer.
  bool isStrikingBack() const;
  bool caseFaceEnemyDirect() const;
  bool caseEnergyEnough(double cost) const { return curEnergy >= cost; }
  bool recklessEnough();
  bool wantAttEnemy();
  bool caseCanMove() const { return maxSpeed > 0; }
  bool isCanNotDoActionKey() const;
  bool canChangeToState(AcdStateName name) const;
  bool isFree() const;  // stands or walks

  int getRestDelay();
  int getChaseDirChangeFps() const;  // ticks between two looks at a running enemy

 protected:
  // True when he has become another character.
  bool Think(const Sight& sight);

  bool caseThrownShield_ = false, caseBtShield_ = false;
  ScriptHooks hooks_;

 private:
  void CountSinceBlows(bool isFirst);
  void LookForEnemy();
  void ShowArrow();
  bool ChooseCharacter();
  void ChangeCharacter(const RChar& character);
  void DrawPeriod();

  RActiveAreas areas_;
  REnemyList enemies_;
  int beatenPastTime_ = 10'000, beThrownPastTime_ = 10'000;  // ticks since then

  const void* config_ = nullptr;  // the description that the group was read from
  base::Ref<AcdCharGroup> chars_;
  int curCharIndex_ = 0, pastCharIndex_ = -1;
  double guardAreaScale_ = 1, bravery_ = 0;
  double maxEnergy_ = 0, energyRate_ = 0;
  bool caseBDAttBack_ = false, caseBtAttBack_ = false;
  int charStnCtrlFps_ = 40, cRFloatRange_ = 0, curCtrlFps_ = 40;  // ticks between decisions
};

}  // namespace ai
