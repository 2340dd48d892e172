// perception.h
// What the AI sees of one fighter: where he is, what he does, how long that has been so. All
// fighters are looked at in each tick, also those that somebody else steers.
#pragma once

#include <string>

#include "ai/action_key.h"
#include "ai/role/tracked.h"
#include "ai/situation.h"

namespace ai {

class RoleBDClass {
 public:
  explicit RoleBDClass(Situation& now) : now(now) {}

  Situation& now;
  std::string roleTag;

  Point place;
  Point curSpeedV3d;  // since the last tick
  int curVector3d_start = 0, curVector3d_lastTime = 0;
  bool nextV3dState = true;  // the way ahead is free

  int life = 0, maxLife = 0;
  double maxSpeed = 0;
  int beatenTimes = 0, beatenTimes_start = 0, beatenTimes_lastTime = 0;
  bool beatenTimes_changed = false;
  int btLastTimes = 0, beatenDuration = 0;  // the present row of blows: how many, since when
  double curDirect = 0;                     // where he looks
  int curDirect_lastTime = 0;
  std::string teamId;
  int campId = FightCamp::NEUTRALITY;
  ActionNameKey curActionKey = ActionNameKey::CAN_DO_NOTHING;
  ActionNameKey pastActionKey = ActionNameKey::CAN_DO_NOTHING;
  bool curActionKey_changed = false;

  bool acceptCtrl = false;  // what he does lets itself be steered
  bool canBeAtked = false;
  double bodyScale = 1;
  std::size_t nextGuideCdIndex = 0;

  bool caseAlive() const { return life > 0; }
  double getDistance2FromRole(const RoleBDClass* other) const;
  base::Value getSceneObjectData(const std::string& path) const;
  double Chance() { return now.random.next(); }

 protected:
  void LookAt(const Sight& sight);

  bool isFirstLook_ = true;
  bool roleInCamara_ = true;

 private:
  void LookAtFighter(const Sight& sight);
  void CountBlows();

  Tracked<Point> place_;
  Tracked<int> beaten_;
  Tracked<double> direct_;
  Tracked<std::string> action_;
  Tracked<ActionNameKey> key_;
};

}  // namespace ai
