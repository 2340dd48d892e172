// story_rules.h
// Where a player stands in the story and which stages are open. The map shows it, the server
// decides by it.
//
// `chapters` is the table "instance", `war` the part "7.war" of the player's record with the
// furthest stage won, `story` the part "6.story" with what each stage was won with.
#pragma once

#include <string>

#include "base/value/value.h"

namespace common {

// A stage by the number of its chapter and its place there, both from 0.
struct StagePlace {
  int group = 0;
  int instance = 0;
  bool operator==(const StagePlace&) const = default;
};

// The stage's record in the table; none when there is no such stage.
const base::Value& StageOf(const base::Value& chapters, StagePlace stage);
int ChapterCount(const base::Value& chapters);
int StageCount(const base::Value& chapters, int group);
// "g0_i2": the stage's key in `story`.
std::string StageKey(StagePlace stage);

// The stage to play next; the last one of all stays the next one.
StagePlace getNextLevel(const base::Value& chapters, const base::Value& war);
// True when the player may not enter yet.
bool checkLock(const base::Value& chapters, const base::Value& war, StagePlace stage);

// The best grade so far: "1" S, "2" A, "3" B, "4" C; empty when the stage was never won.
std::string getGrade(const base::Value& story, StagePlace stage);
// Every stage of the chapter was won; and with the best grade.
bool PassJudge(const base::Value& chapters, const base::Value& story, int group);
bool SJudge(const base::Value& chapters, const base::Value& story, int group);

}  // namespace common
