#include "ai/role/acd_role.h"

#include <algorithm>

#include "ai/state/states.h"

namespace ai {

void PressMove(control::KeyBoardCtrl& keys, const Point& way, double power) {
  const double length = std::hypot(way.x, way.z);
  const double x = way.x / (length > 0 ? length : 1) * power;
  const double z = way.z / (length > 0 ? length : 1) * power;
  (z > 0 ? keys.up : keys.down).Set(std::abs(z));
  (x > 0 ? keys.right : keys.left).Set(std::abs(x));
}

void FSMAcdRole::resetRole(const Sight& sight) {
  if (Think(sight)) curState = AcdStateName::DO_NOTHING;
  --shieldTimeDelay_;
  if (!underCtrl) return nowDoAction.TakeMarkBack();
  nowDoAction.runFrameFun();
  for (KnownUse& known : uses_) {
    if (known.use.coolsDown != 0) --known.use.coolsDown;
  }
}

void FSMAcdRole::RenewShields() {
  constexpr int kRenewed = 5;  // ticks before the old one ends
  const struct {
    bool drawn;
    ActionNameKey key;
  } shields[] = {{caseThrownShield_, ActionNameKey::BE_THROWN},
                 {caseBtShield_, ActionNameKey::BEATEN}};
  for (const auto& [drawn, key] : shields) {
    const bool lasts = curActionKey == key && shieldTimeDelay_ < kRenewed;
    const bool getsUp = curActionKey_changed && isFree() && pastActionKey == key;
    if (!drawn || !(lasts || getsUp)) continue;
    shieldTimeDelay_ = AcdFightCoef::SHIELD_MAX_DELAY;
    now.out.setDefenseShield(roleTag, AcdFightCoef::SHIELD_MAX_DELAY);
  }
}

const control::KeyBoardCtrl* FSMAcdRole::doCurStateOrGoNextState() {
  if (!underCtrl) return nullptr;
  RenewShields();
  if (!acceptCtrl) {
    if (isCanNotDoActionKey() || curActionKey == ActionNameKey::BEATEN) {
      curState = AcdStateName::DO_NOTHING;
      nowDoAction.TakeMarkBack();
    }
    if (!nowDoAction.caseAtvCListExist()) {
      return nowDoAction.caseStateComplete() ? &FreshKeys() : nullptr;
    }
  }
  return Execute(*this);
}

control::KeyBoardCtrl& FSMAcdRole::FreshKeys() {
  keys_.ReleaseAll();
  return keys_;
}

base::Ref<ActCmb> FSMAcdRole::getCustomCtrlList() {
  if (comboTick_ != now.gameRTime) combo_ = {};
  comboTick_ = now.gameRTime;
  if (combo_ || !curChar || now.truce) return combo_;
  for (const base::Ref<ActCmb>& combo : curChar->combos) {
    if (!combo->canStart(*this)) continue;
    const bool isHeavier = !combo_ || combo->weight > combo_->weight;
    const bool isEqual = combo_ && combo->weight == combo_->weight;
    if (isHeavier || (isEqual && Chance() <= 0.5)) combo_ = combo;
  }
  return combo_;
}

void FSMAcdRole::doCustomCtrlList(const base::Ref<ActCmb>& combo) {
  if (!combo) return;
  curEnergy -= combo->costEnergy;
  auto known = std::find_if(uses_.begin(), uses_.end(),
                            [&](const KnownUse& use) { return use.combo == combo->number; });
  if (known == uses_.end()) known = uses_.insert(known, {combo->number, {}});
  ++known->use.times;
  known->use.coolsDown = combo->coolDown;
  nowDoAction.setDelayCtrlList(combo);
}

FSMAcdRole::Use FSMAcdRole::UseOf(int combo) const {
  const auto known = std::find_if(uses_.begin(), uses_.end(),
                                  [&](const KnownUse& use) { return use.combo == combo; });
  return known == uses_.end() ? Use() : known->use;
}

Point FSMAcdRole::PlaceOf(const Coordinate& coordinate) {
  switch (coordinate.kind) {
    case Coordinate::MOVE_AREAS_V3D:
      return PointOfOwnArea().value_or(place);
    case Coordinate::ENEMY_V3D:
      return enemyOnStage ? enemyOnStage->place : place;
    case Coordinate::CUSTOM_ROLE_V3D: {
      const FSMAcdRole* other = group.getArcadeRole(coordinate.roleTag);
      return other ? other->place : place;
    }
    case Coordinate::NEXT_GUIDE_V3D:
      if (nextGuideCdIndex < now.guide.size()) return now.guide[nextGuideCdIndex];
      return place + Point{10, 0, 0};
    default:
      return place;
  }
}

FSMAcdRole* FSMAcdRole::getRoleInFloorArea() {
  constexpr double kHalf = 60;  // of the square that his feet take
  if (neighbourTick_ == now.gameRTime) return neighbour_;
  neighbourTick_ = now.gameRTime;
  const auto stands = [&](const FSMAcdRole* other) {
    const double x = other->place.x - place.x, z = other->place.z - place.z;
    return other != this && -kHalf <= x && x < kHalf && -kHalf <= z && z < kHalf;
  };
  const auto roles = group.getArcadeRoleGroup();
  const auto found = std::find_if(roles.begin(), roles.end(), stands);
  return neighbour_ = found == roles.end() ? nullptr : *found;
}

bool FSMAcdRole::caseSneakAttState() const {
  if (!enemyLockOn) return false;
  const Point way = place - enemyLockOn->place;
  if (way.x == 0 && way.z == 0) return false;
  return AngleBetween(std::trunc(getDirect(way.x, way.z)), std::trunc(enemyLockOn->curDirect)) > 90;
}

}  // namespace ai
