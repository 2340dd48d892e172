// mission_rules.h
// Daily missions: which are listed today, and which are done. The table "dayMission" says it by
// lists of conditions {type, node, value, sign} on the player's record, all of which must hold:
//
//   "data"           what stands at `node`, as "4.todayMiss.miss3.times"; nothing there: it fails
//   "lastTimeCheck"  the date at `node` beside that of today
//   "allComplete"    how many missions were claimed today
//   "figthStep"      the furthest stage of the story that was won, as [chapter, stage]
//
// `sign` is one of > < >= <= = and ! for "another one". The hub and the missions' screen show what
// comes of it, the local server pays by it.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"

namespace common {

bool IsCompleteNowMission(const base::Value& conditions, const base::Value& record,
                          const std::string& today);

// The listed ones, in the order of the table.
struct Missions {
  std::vector<base::Value> complete, open;
};
Missions MissionsOf(const base::Value& table, const base::Value& record, const std::string& today);

// "2/3": so many times today, of so many. A mission that counts nothing has none of both.
struct MissionSteps {
  int now = 0, goal = 0;
};
MissionSteps StepsOf(const base::Value& mission, const base::Value& record,
                     const std::string& today);

// The heroes who can do it, by their keys in the record; none for a mission that is about nobody.
std::vector<std::string> HeroesFor(const base::Value& mission, const base::Value& record);

// What the record keeps of a mission: {times, time, rewardTime, who}, the dates being days, and
// "role0,role1" the heroes who can still do it.
std::string MissionPath(const base::Value& mission);

}  // namespace common
