// activity_rules.h
// How often an activity may still be played, and what one more time costs. The map shows it, the
// server decides by it.
//
// `activities` is the table "activityInstance", `progress` the part "6" of the player's record,
// `now` the server's time in epoch milliseconds.
#pragma once

#include "base/value/value.h"

namespace common {

// The entry of a list by level, such as the VIP lists; beyond its end the last one counts.
const base::Value& EntryByLevel(const base::Value& list, int level);

// How often this activity was played in its present opening time.
int UsedPlays(const base::Value& activities, const base::Value& progress, int instance, double now);

// The plays that all activities of type 0 share on one day.
struct SharedPlays {
  int left = 0;
  int bought = 0;  // today
  int price = 0;   // of one more, in diamonds
};
SharedPlays CountSharedPlays(const base::Value& activities, const base::Value& vip, int vipLevel,
                             const base::Value& progress, double now);

}  // namespace common
