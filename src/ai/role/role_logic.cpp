#include "ai/role/role_logic.h"

#include <algorithm>

#include "ai/angles.h"
#include "ai/role/acd_role.h"

namespace ai {
namespace {

// Ticks between two decisions, and between two looks at an enemy that is chased.
constexpr int MIN_CTRL_FRAME_RATE = 10, MAX_CTRL_FRAME_RATE = 40;
constexpr int MIN_CDIR_FPS = 5, MAX_CDIR_FPS = 20;
constexpr int kLately = 10;  // ticks
constexpr int kEvery = 30;   // ticks between two looks at characters and at the camera
constexpr int kArrow = 15;   // ticks between two turns of the arrow

int PeriodOf(double rate) {
  return static_cast<int>((MIN_CTRL_FRAME_RATE - MAX_CTRL_FRAME_RATE) * rate + MAX_CTRL_FRAME_RATE);
}

double Reach(const RoleBDClass& own, const RoleBDClass& other) {
  return std::max(own.bodyScale * RoleLDClass::DEFAULT_ATT_RANGE, 100.0) +
         std::max(100.0, other.bodyScale * RoleLDClass::DEFAULT_ROLE_RADIUS);
}

}  // namespace

RoleLDClass::RoleLDClass(AcdRoleGroup& group, Situation& now)
    : RoleBDClass(now), group(group), hooks_(group.scripts) {}

bool RoleLDClass::Think(const Sight& sight) {
  const bool isFirst = isFirstLook_;
  LookAt(sight);
  isFirstLook_ = false;
  if (!sight.isFighter) return false;
  CountSinceBlows(isFirst);
  if (curState == AcdStateName::NONE) curState = AcdStateName::DO_NOTHING;
  if (now.isEvery(kEvery)) roleInCamara_ = now.out.isInFrustum(roleTag);
  areas_.reset(sight.activeAreas);
  caseInAtvArea.Look(areas_.caseVector3DInAtvAreas(place), now.gameRTime, isFirst);
  caseInCamara.Look(roleInCamara_, now.gameRTime, isFirst);
  LookForEnemy();
  if (sight.showMoveDir && now.isEvery(kArrow)) ShowArrow();

  if (!underCtrl) return false;
  underCtrl = sight.charCfg && sight.charCfg->isRecord() && caseAlive();
  if (!underCtrl) return false;
  if (now.isEvery(kArrow)) {
    constexpr double kAhead = 5;  // ticks
    nextV3dState = now.out.canArriveCoord(roleTag, place, place + curSpeedV3d * kAhead);
  }
  if (config_ != sight.charCfg->identity()) {
    config_ = sight.charCfg->identity();
    hooks_.clear();  // they look into the old group
    chars_ = group.CharactersOf(*sight.charCfg);
    curChar = nullptr;
    pastCharIndex_ = -1;
  }
  return ChooseCharacter();
}

void RoleLDClass::CountSinceBlows(bool isFirst) {
  const auto count = [&](int& passed, ActionNameKey key) {
    if (isFirst) return;
    if (curActionKey_changed) {
      if (pastActionKey == key) passed = 1;
    } else {
      passed = curActionKey == key ? 0 : passed + 1;
    }
  };
  count(beatenPastTime_, ActionNameKey::BEATEN);
  count(beThrownPastTime_, ActionNameKey::BE_THROWN);
}

void RoleLDClass::LookForEnemy() {
  enemies_.setRoleEnemy(static_cast<FSMAcdRole&>(*this), group.getEnemyGroupForCamp(campId));
  enemyLockOn = enemyOnStage = enemies_.chosen;
  enemyNearNum = enemies_.enemyNearNum;
  enemyMidNum = enemies_.enemyMidNum;
  enemyFarNum = enemies_.enemyFarNum;
  enemyDisLev = 3;
  if (!enemyLockOn) return;
  enemyDis2 = enemies_.chosenDis2;
  enemyDisLev = (enemyDis2 > FIGHT_DIS_CIR_SMALL2) + (enemyDis2 > FIGHT_DIS_CIR_MID2) +
                (enemyDis2 > FIGHT_DIS_CIR_BIG2);
}

void RoleLDClass::ShowArrow() {
  const auto aim = enemyLockOn ? std::optional(enemyLockOn->place) : now.out.getWayOn();
  const double angle = aim ? getDirect(aim->x - place.x, aim->z - place.z) : curDirect;
  now.out.ShowMoveAngle(roleTag, static_cast<int>(angle));
}

bool RoleLDClass::ChooseCharacter() {
  if (!curChar) curCharIndex_ = 0;
  if (curChar && now.isEvery(kEvery)) {
    const int next = curChar->jumpChar.getJumpIndex(static_cast<FSMAcdRole&>(*this));
    if (chars_ && chars_->getRoleIndexChar(next)) curCharIndex_ = next;
  }
  const RChar* character = chars_ ? chars_->getRoleIndexChar(curCharIndex_) : nullptr;
  underCtrl = character != nullptr;
  if (!character) return false;
  const bool isAnother = curCharIndex_ != pastCharIndex_;
  if (isAnother) {
    ChangeCharacter(*character);
  } else {
    ++charRTime;
  }
  curEnergy = std::min(curEnergy + energyRate_, maxEnergy_);
  canSneakAtt = character->sneakAtt == 0 ? now.coef.caseCanAttOnBack : character->sneakAtt == 1;
  return isAnother;
}

void RoleLDClass::ChangeCharacter(const RChar& character) {
  hooks_.clear();
  curChar = &character;
  pastCharIndex_ = curCharIndex_;
  charRTime = 0;
  const AcdFightCoef usual, &coef = character.aiPlusWorked ? now.coef : usual;
  guardAreaScale_ = character.guardAreaScale;
  bravery_ = character.bravery * coef.braveryCoef;
  const double reactionRate = character.reactionRate * coef.reActRateCoef;
  const double shield = character.bDShieldPr + coef.bDShieldCoef;
  const double strikeBack = character.bDAttBackPr + coef.bDAttBackCoef;
  caseThrownShield_ = Chance() < shield;
  caseBDAttBack_ = Chance() < strikeBack;
  caseBtShield_ = Chance() < shield * AcdFightCoef::BtAndBdCoef;
  caseBtAttBack_ = Chance() < strikeBack * AcdFightCoef::BtAndBdCoef;

  charStnCtrlFps_ = PeriodOf(reactionRate);
  cRFloatRange_ = PeriodOf(character.rRateFloatRange);
  if (cRFloatRange_ == 0) cRFloatRange_ = static_cast<int>(charStnCtrlFps_ * 0.1);
  if (charStnCtrlFps_ <= 1) {
    cRFloatRange_ = 0;
  } else if (cRFloatRange_ >= charStnCtrlFps_) {
    cRFloatRange_ = 1;
  }
  maxEnergy_ = curEnergy = character.maxEnergy;
  energyRate_ = character.energyRate;
  DrawPeriod();
}

void RoleLDClass::DrawPeriod() {
  curCtrlFps_ = static_cast<int>(charStnCtrlFps_ - cRFloatRange_ + Chance() * 2 * cRFloatRange_);
}

int RoleLDClass::getRestDelay() {
  if (!curChar || !curChar->aiPlusWorked) {
    DrawPeriod();
    return curCtrlFps_;
  }
  if (beatenTimes_changed || (enemyLockOn && isStrikingBack())) return 0;
  if (!enemyLockOn && !caseInAtvArea.value) return getChaseDirChangeFps();
  if (!caseInCamara.value) return getChaseDirChangeFps();
  constexpr struct {
    int since;  // ticks after the last blow
    double share;
    int most;
  } kAfterBlows[] = {{50, 0.1, 2}, {100, 0.2, 5}, {150, 0.4, 10}};
  for (const auto& [since, share, most] : kAfterBlows) {
    if (beatenTimes > 0 && beatenTimes_lastTime < since) {
      return std::min(static_cast<int>(charStnCtrlFps_ * share), most);
    }
  }
  return static_cast<int>(charStnCtrlFps_ * (0.2 * enemyDisLev + 0.2));
}

int RoleLDClass::getChaseDirChangeFps() const {
  constexpr double kShare =
      double(MAX_CDIR_FPS - MIN_CDIR_FPS) / (MAX_CTRL_FRAME_RATE - MIN_CTRL_FRAME_RATE);
  const double period = kShare * curCtrlFps_ + MAX_CDIR_FPS - MAX_CTRL_FRAME_RATE * kShare;
  return std::max(static_cast<int>(period), 1);
}

bool RoleLDClass::caseInMyAttRange(const RoleBDClass* other) {
  if (!other) return false;
  const double reach = Reach(*this, *other);
  return getDistance2FromRole(other) < reach * reach * (1 + 3 * Chance());
}

bool RoleLDClass::caseRoleFarAway(const RoleBDClass* other) const {
  if (!other) return true;
  const double reach = Reach(*this, *other);
  return getDistance2FromRole(other) > 4 * reach * reach;
}

bool RoleLDClass::isStrikingBack() const {
  return (beatenPastTime_ < kLately && caseBtAttBack_) ||
         (beThrownPastTime_ < kLately && caseBDAttBack_);
}

bool RoleLDClass::caseFaceEnemyDirect() const {
  constexpr int kJustTurned = 30;  // ticks
  if (!enemyLockOn || curDirect_lastTime < kJustTurned) return true;
  const Point way = enemyLockOn->place - place;
  return AngleBetween(getDirect(way.x, way.z), curDirect) < 90;
}

bool RoleLDClass::recklessEnough() {
  const double mood = Chance(), needed = Chance();
  return curChar && curChar->reckless * (0.4 + 0.3 * mood) >= needed;
}

bool RoleLDClass::wantAttEnemy() {
  if (!enemyLockOn || now.truce) return false;
  if (recklessEnough()) return true;
  if (enemyLockOn->caseInvincibleTime()) return false;
  // The more already stand round him, the less one more wants to.
  constexpr double kCrowd[] = {1, 0.8, 0.6, 0.4, 0.2};
  const double wish = bravery_ * kCrowd[std::min(enemyLockOn->enemyNearNum, 4)];
  return (isStrikingBack() ? wish * 100 : wish) >= Chance();
}

bool RoleLDClass::isFree() const {
  return curActionKey == ActionNameKey::READY || curActionKey == ActionNameKey::MOVE;
}

bool RoleLDClass::isCanNotDoActionKey() const {
  return curActionKey == ActionNameKey::CAN_DO_NOTHING || curActionKey == ActionNameKey::BE_THROWN;
}

bool RoleLDClass::canChangeToState(AcdStateName name) const {
  if (name == AcdStateName::DO_NOTHING || name == AcdStateName::REST) return true;
  if (name == AcdStateName::DO_CUSTOM_CTRL_LIST) return acceptCtrl && !isCanNotDoActionKey();
  return isFree() && !(now.truce && name == AcdStateName::ATTACK_DIRECTLY);
}

}  // namespace ai
