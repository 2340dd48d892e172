/*
 * Each mission condition is judged by comparing two texts, one found in the player's record and
 * one from the table or today's date. Holds picks the two by the condition's type and CheckValue
 * compares them; IsCompleteNowMission asks that all conditions hold. MissionsOf does this for
 * showConditions first and for completeConditions only when the mission is listed. StepsOf and
 * HeroesFor read progress from the place that MissionPath names. Dates are compared as plain text,
 * so `today` must be written in the same form as the dates in the record.
 */
#include "common/rules/mission_rules.h"

#include <algorithm>
#include <string_view>

#include "base/text/text.h"
#include "base/value/value_path.h"
#include "protocol/record.h"

namespace common {
namespace {

using base::Value;
using protocol::record::kFight, protocol::record::kProfile;

// What stands there, as text; "" when a step is missing.
std::string TextAt(const Value& record, std::string_view node) {
  Value place = record;
  // The step is copied into a new Value before `place` is overwritten, because place[key] can
  // refer into `place` itself.
  for (const std::string_view key : base::Split(node, ".")) place = Value(place[key]);
  return place.textOr("");
}

// "=" and "!" compare texts, the others whole numbers. Of an unknown sign every condition holds.
bool CheckValue(std::string left, std::string right, std::string_view sign) {
  // Nothing counts as "0" before any sign is looked at, so an empty text equals "0" also under
  // "=".
  if (left.empty()) left = "0";
  if (right.empty()) right = "0";
  if (sign == "=") return left == right;
  if (sign == "!") return left != right;
  const int a = Value(left).toInt(), b = Value(right).toInt();
  if (sign == ">") return a > b;
  if (sign == "<") return a < b;
  if (sign == ">=") return a >= b;
  if (sign == "<=") return a <= b;
  return true;
}

std::string ClaimedToday(const Value& missions, const std::string& today) {
  constexpr int kCounted = 12;  // those of the first tables; who claims more has claimed all
  // Without a record the answer is empty and not "0", which makes Holds fail the condition
  // whatever its sign.
  if (!missions.isRecord()) return "";
  int claimed = 0;
  for (int i = 1; i <= kCounted; ++i) {
    claimed += missions["miss" + std::to_string(i)]["rewardTime"].textOr("") == today;
  }
  return std::to_string(claimed);
}

std::string StageNumber(const Value& chapter, const Value& stage) {
  // Chapter 2, stage 3 gives 23. The numbers follow the order of the story as long as stage
  // numbers stay below 10.
  return std::to_string(chapter.toInt() * 10 + stage.toInt());
}

bool Holds(const Value& condition, const Value& record, const std::string& today) {
  const std::string_view type = condition["type"].text();
  const Value& value = condition["value"];
  std::string left, right = value.textOr("");
  if (type == "data") {
    left = TextAt(record, condition["node"].text());
  } else if (type == "lastTimeCheck") {
    left = TextAt(record, condition["node"].text());
    // A missing date becomes "0" and so still reaches the comparison: with the sign "!" a mission
    // that was never done counts as not done today.
    if (left.empty()) left = "0";
    right = today;
  } else if (type == "allComplete") {
    left = ClaimedToday(record[kProfile]["todayMiss"], today);
  } else if (type == "figthStep") {
    const Value& war = record[kFight]["war"];
    left = StageNumber(war["now_g"], war["now_i"]);
    right = StageNumber(value[0], value[1]);
  }
  // The test for empty comes first, since CheckValue would turn an empty text into "0" and let it
  // pass signs such as "<" or "!".
  return !left.empty() && CheckValue(left, right, condition["sign"].text());
}

// The answer refers into `conditions`, which must outlive it.
const Value& FirstOf(const Value& conditions, std::string_view type) {
  const auto all = conditions.items();
  const auto found = std::ranges::find_if(
      all, [&](const Value& condition) { return condition["type"].text() == type; });
  return found == all.end() ? Value::None() : *found;
}

}  // namespace

// An empty list holds, so a mission with empty completeConditions is done as soon as it is listed.
bool IsCompleteNowMission(const Value& conditions, const Value& record, const std::string& today) {
  return std::ranges::all_of(
      conditions.items(), [&](const Value& condition) { return Holds(condition, record, today); });
}

Missions MissionsOf(const Value& table, const Value& record, const std::string& today) {
  Missions missions;
  for (const Value& mission : table["dayMisson"].items()) {
    // A missing startStat reads as -1 and keeps the mission off the list; 0 and above allow it.
    const bool listed = mission["startStat"].numberOr(-1) > -1 &&
                        IsCompleteNowMission(mission["showConditions"], record, today);
    if (!listed) continue;
    const bool done = IsCompleteNowMission(mission["completeConditions"], record, today);
    (done ? missions.complete : missions.open).push_back(mission);
  }
  return missions;
}

MissionSteps StepsOf(const Value& mission, const Value& record, const std::string& today) {
  const Value& conditions = mission["completeConditions"];
  const Value& counted = FirstOf(conditions, "data");
  const Value& dated = FirstOf(conditions, "lastTimeCheck");
  const bool ofToday = dated.isRecord() && Holds(dated, record, today);
  const Value times = base::path::Get(record, MissionPath(mission) + ".times");
  // The stored count may be of an earlier day, so it is shown only when the date condition holds
  // today. The goal is one more than the value, as fits the sign ">": "more than 2" is reached at
  // 3.
  return {.now = ofToday ? times.toInt() : 0,
          .goal = counted.isRecord() ? counted["value"].toInt() + 1 : 0};
}

std::vector<std::string> HeroesFor(const Value& mission, const Value& record) {
  const std::string who = base::path::Get(record, MissionPath(mission) + ".who").textOr("");
  if (who.empty()) return {};
  const auto keys = base::Split(who, ",");
  return {keys.begin(), keys.end()};
}

std::string MissionPath(const Value& mission) {
  // ClaimedToday builds the same "miss" keys by itself, so a change of the form must be made in
  // both places.
  return std::string(kProfile) + ".todayMiss.miss" + mission["index"].toText();
}

}  // namespace common
