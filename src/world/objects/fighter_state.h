// fighter_state.h
// What a fighter is worth and how others may touch him: plain numbers, which levels set, buffers
// change and the fight rules read.
#pragma once

#include <limits>
#include <map>
#include <string>
#include <vector>

#include "base/value/value.h"
#include "world/scene/height_area.h"

namespace world {

struct ActionRecord;

// A piece of the scene in which a fighter is placed at random and roams.
struct ActiveArea : GroundArea {
  double y = 0, height = 0;
};

struct FighterState {
  static constexpr double kUnset = std::numeric_limits<double>::quiet_NaN();

  // ---- Who he is and for whom he fights.
  std::string masterID;  // whom his hits and his score are credited to; "": himself
  std::string classID;   // of level data
  std::string name, headPic;
  std::string currentGroupID;                // equal camps never hit each other
  std::vector<std::string> noAttackGroupID;  // own camps of those whom he never hits
  std::string areaID;
  std::vector<ActiveArea> activeAreas;
  int vipLevel = 0;

  // ---- His strength. What buffers change is rebuilt from the value beside it.
  double attack = kUnset, attackOrg = kUnset;
  double defence = kUnset, defenceOrg = kUnset;
  double crit = kUnset, critOrg = kUnset;  // percent
  double critFactor = kUnset, critFactorOrg = kUnset;
  double maxLifeOrg = kUnset;
  double speed = 13, maxSpeed = 13, maxSpeedOrg = 13;  // units in a written frame
  int isBeAttacked = 1, isBeAttackedOrg = 1;
  bool breakOffEnemy = true, breakOffEnemyOrg = true;  // blows can break off what he does
  double breakOffEnemyWeight = 1;                      // how likely
  int isAttack = 1;                                    // his blows can hit
  double attackAreaFactor = 1, defenceAreaFactor = 1;  // size of his boxes; 0: they never meet

  // ---- How he answers a blow, and makes others answer.
  int playAttacked = 1;    // he flinches
  int attackOutSelf = 1;   // he can be pushed and lifted
  int attackOutOther = 1;  // he pushes and lifts
  std::map<std::string, std::string, std::less<>> enemyFocusAction;  // other reactions to his blows
  double attackTime = 0;                     // ms: when his last blow landed
  int attackedTimeReal = 0;                  // frames until he has recovered
  int attackedTimeBase = -1, attackedTimeSelf = 0, attackedTimeOther = 0;  // -1: as his role has it
  int hideTimeBase = -1, hideTimeSelf = 0, hideTimeOther = 0;
  int isBeCatch = 1;        // he can be caught
  bool beThrow = false;     // thrown, and still in the air
  int hitedTimes = 0;       // blows taken
  bool noHitedLife = false;  // no numbers rise from him when he is hit

  // ---- The hero's: what his buttons and the stage know of him.
  int yuanZhuFree = 1;
  double skillBufferNow = 0, skillBufferMax = 0;
  double skillBufferTime = kUnset, skillBufferSpeed = kUnset;

  // ---- The special mode. Its gauge is full at `wushuangMax`.
  double wushuangMax = 30;
  int wushuangTime = 300;  // ticks
  double wushuangFrameRateFactor = 1, wushuangGlobalFrameRateFactor = 1;
  double wushuangValueAttackFactor = 1, wushuangValueDefenceFactor = 1;
  double wushuangSpeedFactor = 1;

  // ---- How he moves.
  std::string moveAction = "fastRun";
  double playerMove = kUnset;    // how fast he walks, in place of what his actions allow
  bool fly = false;              // he stays at the height he aims for
  bool ignoreMapHeight = false;  // walls do not stop him
  bool ignoreLine = false;       // neither lines nor what stands on the ground stop him
};

}  // namespace world
