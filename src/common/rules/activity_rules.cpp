#include "common/rules/activity_rules.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/time/dates.h"
#include "common/time/time_windows.h"

namespace common {
namespace {

using base::Value;

// The plays stored with the date of the last one, while that date still counts.
int Counted(const Value& date, const Value& plays, const Value& windows, double now) {
  const double last = base::ParseServerTime(date.textOr(""));
  return GetTimes(last, plays.toInt(), now, windows);
}

}  // namespace

const Value& EntryByLevel(const Value& list, int level) {
  const int last = static_cast<int>(list.size()) - 1;
  return list[std::clamp(level, 0, std::max(last, 0))];
}

int UsedPlays(const Value& activities, const Value& progress, int instance, double now) {
  const Value& windows = activities[fmt::format("instance{}", instance)]["joinTime"];
  const Value& played = progress["actwar"][fmt::format("a{}", instance)];
  return Counted(played["lastTime"], played["lastTimes"], windows, now);
}

SharedPlays CountSharedPlays(const Value& activities, const Value& vip, int vipLevel,
                             const Value& progress, double now) {
  const Value day = Value::List({activities["maxTimesLimit"]["0"]});
  const auto counted = [&](const char* key) {
    return Counted(progress[key]["t"], progress[key]["num"], day, now);
  };
  const int most =
      activities["maxTimes"].toInt() + EntryByLevel(vip["buyActWarAdd"], vipLevel).toInt();
  const int bought = counted("actTotb");
  return {.left = most + bought - counted("actTotu"),
          .bought = bought,
          .price = EntryByLevel(activities["buyTimesCost"], bought).toInt()};
}

}  // namespace common
