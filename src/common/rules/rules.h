// rules.h
// Conditions that configuration tables carry as data: when a tutorial starts, who may enter a
// stage, which achievement is reached.
//
// A demand is a list of groups, a group a list of conditions: one group must hold whole. A
// condition is a record:
//   type      "exists", "cmpStr", "cmpNum", "cmpSumNum", "foreachHas" or "foreachAll"
//   path      what is tested, in the data; `file` + "." stands in front when given
//   pathArr   for "cmpSumNum": the paths whose values are added
//   relation  "==", "!=", and for numbers ">", "<", ">=", "<="
//   value     what it is compared with
//   demand    for the "foreach" types: what one member or all members must meet
// What is no record counts as met; an unknown type or relation is not met.
#pragma once

#include "base/value/value.h"

namespace common {

// No demand is always met; missing data meets no other.
bool LogicJudge(const base::Value& data, const base::Value& demand);
// The `path` of every condition that fails, in all groups; null without demand or data.
base::Value LogicGetJudgeObj(const base::Value& data, const base::Value& demand);
// The number that the first numeric condition looks at, for progress texts; else 0.
double LogicGetJudgeNum(const base::Value& data, const base::Value& demand);

}  // namespace common
