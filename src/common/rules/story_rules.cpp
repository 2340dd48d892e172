/*
 * Progress in the story is worked out from the chapter table and from `war`, which names the
 * furthest stage won. getNextLevel turns it into the stage to play and checkLock into an answer
 * for one given stage; both use isLast to step from one chapter into the next. The judges of whole
 * chapters read the grades in `story` instead and pay no heed to locks.
 */
#include "common/rules/story_rules.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/record_tree.h"

namespace common {
namespace {

using base::Value;

const Value& ChapterOf(const Value& chapters, int group) {
  return chapters[fmt::format("group{}", group)];
}

bool isClosed(const Value& entry) { return entry["lock"].toText() == "1"; }

bool isLast(const Value& chapters, StagePlace stage) {
  // With >= a stage number beyond the end of the chapter also counts as the last one.
  return stage.instance >= StageCount(chapters, stage.group) - 1;
}

// True when `holds` is true for the grade of every stage of the chapter.
template <class Test>
bool EachGrade(const Value& chapters, const Value& story, int group, Test holds) {
  // For a chapter with no stages the loop does not run and the answer is true.
  for (int i = 0; i < StageCount(chapters, group); ++i) {
    if (!holds(getGrade(story, {group, i}))) return false;
  }
  return true;
}

}  // namespace

const Value& StageOf(const Value& chapters, StagePlace stage) {
  return ChapterOf(chapters, stage.group)["instance"][fmt::format("instance{}", stage.instance)];
}

int ChapterCount(const Value& chapters) { return PartsOf(chapters, chapters["num"]); }

int StageCount(const Value& chapters, int group) {
  const Value& chapter = ChapterOf(chapters, group);
  return PartsOf(chapter["instance"], chapter["num"]);
}

std::string StageKey(StagePlace stage) {
  return fmt::format("g{}_i{}", stage.group, stage.instance);
}

StagePlace getNextLevel(const Value& chapters, const Value& war) {
  if (!war.isRecord()) return {};
  const StagePlace last{war["now_g"].toInt(), war["now_i"].toInt()};
  const int end = std::max(ChapterCount(chapters) - 1, 0);
  // A record that points past the table is brought back to its last stage: with 3 chapters,
  // chapter 5 gives the end of chapter 2.
  if (last.group > end) return {end, std::max(StageCount(chapters, end) - 1, 0)};
  if (!isLast(chapters, last)) return {last.group, last.instance + 1};
  return last.group < end ? StagePlace{last.group + 1, 0} : last;
}

bool checkLock(const Value& chapters, const Value& war, StagePlace stage) {
  // A lock in the table comes before all progress and closes even stages already won.
  if (isClosed(ChapterOf(chapters, stage.group)) || isClosed(StageOf(chapters, stage))) return true;
  // Without progress only the first stage of the first chapter is open.
  if (!war.has("now_g") || !war.has("now_i")) return stage != StagePlace{};
  const StagePlace last{war["now_g"].toInt(), war["now_i"].toInt()};
  if (stage.group < last.group) return false;
  // After stage 4 was won, 0 to 5 are open and 6 is locked.
  if (stage.group == last.group) return stage.instance > last.instance + 1;
  const bool isNext = stage == StagePlace{last.group + 1, 0};
  // Of the later chapters only the first stage of the very next one can open, once the last stage
  // before it is won.
  return !isNext || !isLast(chapters, last);
}

std::string getGrade(const Value& story, StagePlace stage) {
  return story[StageKey(stage)]["bastJudge"].textOr("");
}

bool PassJudge(const Value& chapters, const Value& story, int group) {
  return EachGrade(chapters, story, group, [](const std::string& grade) { return !grade.empty(); });
}

bool SJudge(const Value& chapters, const Value& story, int group) {
  return EachGrade(chapters, story, group, [](const std::string& grade) { return grade == "1"; });
}

}  // namespace common
