/*
 * Keeps the visited marks in the user's cookie, as "instance", then group, then stage, and walks
 * the table of chapters to find where the player goes next. The walk reads the marks and writes
 * its findings into the table it was given.
 */
#include "core/player/visited_stages.h"

#include "common/rules/story_rules.h"

namespace core {

using base::Value;

bool VisitedStages::GetInstanceState(const std::string& group, const std::string& instance) const {
  return cookie_.userCookie()["instance"][group][instance].toBool();
}

void VisitedStages::SetInstanceState(const std::string& group, const std::string& instance) {
  // These Values share their containers with the cookie: nothing is assigned back before the
  // flush.
  Value usr = cookie_.userCookie();
  if (!usr["instance"].isRecord()) usr.Set("instance", Value::Record());
  Value groups = usr["instance"];
  if (!groups[group].isRecord()) groups.Set(group, Value::Record());
  Value marks = groups[group];
  if (marks.Set(instance, true)) cookie_.FlushCookie();
}

VisitedStages::Stage VisitedStages::GetCurInstance(Value table) {
  // The first stage always counts as visited, so it can be returned only as the fallback.
  SetInstanceState("group0", "instance0");
  Stage last;
  std::optional<Stage> next;
  for (int g = 0; g < common::ChapterCount(table); ++g) {
    last.sltGroup = "group" + std::to_string(g);
    const Value& group = table[last.sltGroup];
    for (int i = 0; i < common::StageCount(table, g); ++i) {
      last.sltInstance = "instance" + std::to_string(i);
      Value stage = group["instance"][last.sltInstance];
      // `last` has moved on already, so the fallback is the table's final stage even if that one
      // is locked.
      if (stage["lock"].toInt() != 0) continue;
      const bool visited = GetInstanceState(last.sltGroup, last.sltInstance);
      stage.Set(visited ? "lock" : "localLock", 0);
      // The walk goes on after the first find, because later open stages need their marks too.
      if (!visited && !next) next = last;
    }
  }
  return next.value_or(last);
}

}  // namespace core
