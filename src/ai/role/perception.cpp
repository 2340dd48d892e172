#include "ai/role/perception.h"

namespace ai {
namespace {

constexpr double NULL_ROLE_DISTANCE2 = 999'999'999;

}  // namespace

double RoleBDClass::getDistance2FromRole(const RoleBDClass* other) const {
  return other ? (place - other->place).length2() : NULL_ROLE_DISTANCE2;
}

base::Value RoleBDClass::getSceneObjectData(const std::string& path) const {
  return path.empty() ? base::Value() : now.out.getSceneObjectData(roleTag, path);
}

void RoleBDClass::LookAt(const Sight& sight) {
  const Point before = place;
  place = sight.place;
  curSpeedV3d = isFirstLook_ ? Point() : place - before;
  place_.Look(place, now.gameRTime, isFirstLook_);
  curVector3d_start = place_.start;
  curVector3d_lastTime = place_.lastTime;
  if (sight.isFighter) LookAtFighter(sight);
  if (now.reachNextGuideCd(nextGuideCdIndex, place)) ++nextGuideCdIndex;
}

void RoleBDClass::LookAtFighter(const Sight& sight) {
  life = static_cast<int>(sight.life);
  maxLife = static_cast<int>(sight.maxLife);
  maxSpeed = sight.maxSpeed;
  beaten_.Look(sight.hitedTimes, now.gameRTime, isFirstLook_);
  beatenTimes = beaten_.value;
  beatenTimes_start = beaten_.start;
  beatenTimes_lastTime = beaten_.lastTime;
  beatenTimes_changed = beaten_.changed;
  direct_.Look(sight.angle, now.gameRTime, isFirstLook_);
  curDirect = direct_.value;
  curDirect_lastTime = direct_.lastTime;
  if (teamId != sight.groupID || isFirstLook_) {
    teamId = sight.groupID;
    campId = now.camps.getTeamCampFlag(teamId);
  }
  action_.Look(sight.action, now.gameRTime, isFirstLook_);
  const ActionNameKey key = action_.changed ? KeyOfAction(sight.action) : key_.value;
  key_.Look(key, now.gameRTime, isFirstLook_);
  curActionKey = key_.value;
  pastActionKey = key_.past;
  curActionKey_changed = key_.changed;
  CountBlows();
  acceptCtrl = sight.acceptCtrl;
  canBeAtked = sight.isBeAttacked;
  bodyScale = std::isnan(sight.boundScale) ? 1 : sight.boundScale;
}

void RoleBDClass::CountBlows() {
  constexpr int BEATEN_DEFAULT_DELAY_TIME = 30;  // ticks without a blow end the row
  if (beatenTimes_lastTime > BEATEN_DEFAULT_DELAY_TIME) {
    btLastTimes = beatenDuration = 0;
    return;
  }
  if (beatenTimes_changed) ++btLastTimes;
  ++beatenDuration;
}

}  // namespace ai
