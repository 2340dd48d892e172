/*
 * Checks windows of time that recur by day, week, month or year: whether a date lies in one, when
 * the next one opens and whether attempts still count. Server dates are read as Greenwich time,
 * while the texts for players follow the zone of the device, which one test sets for itself.
 * Parsed dates and a manual clock keep the results independent of the real time.
 */
#include "common/time/time_windows.h"

#include <cmath>

#include "base/codec/json.h"
#include "base/time/dates.h"
#include "common/time/game_day.h"
#include "common/time/stopwatch.h"

namespace common {
namespace {

using base::ParseServerTime;
using base::Value;

Value Json(std::string_view text) { return base::ParseJson(text); }

TEST(TimeWindows, HoldADateBetweenTheirEnds) {
  // Ends are in seconds from the start of the period: the day for type 0 or none, Sunday for 1,
  // the first of the month for 2, New Year for 3; type 9 has absolute seconds. Thus 604799 with
  // type 2 closes after the 7th. The end itself still belongs to the window, but one millisecond
  // later does not. An empty list is open, while a missing end or an unreadable date is closed.
  const struct {
    const char* windows;
    const char* date;
    double ms;
    bool open;
  } kCases[] = {
      {R"([])", "2014-05-06", 0, true},
      {R"([{"type":0,"st":3600,"et":7200}])", "2014-05-06 01:00:00", 0, true},
      {R"([{"type":0,"st":3600,"et":7200}])", "2014-05-06 02:00:00", 0, true},
      {R"([{"type":0,"st":3600,"et":7200}])", "2014-05-06 02:00:00", 1, false},
      {R"([{"st":0,"et":9},{"st":3600,"et":7200}])", "2014-05-06 02:00:00", 0, true},
      {R"([{"type":1,"st":0,"et":86399}])", "2014-05-04 23:59:59", 0, true},
      {R"([{"type":1,"st":0,"et":86399}])", "2014-05-05 00:00:00", 0, false},
      {R"([{"type":2,"st":0,"et":604799}])", "2014-05-07 23:59:59", 0, true},
      {R"([{"type":2,"st":0,"et":604799}])", "2014-05-08 00:00:00", 0, false},
      {R"([{"type":3,"st":0,"et":86399}])", "2014-01-01 12:00:00", 0, true},
      {R"([{"type":9,"st":1399334400,"et":1399334400}])", "2014-05-06 00:00:00", 0, true},
      {R"([{"type":0,"st":0}])", "2014-05-06", 0, false},
      {R"([{"type":0,"st":0,"et":86400}])", "never", 0, false},
  };
  for (const auto& [windows, date, ms, open] : kCases) {
    EXPECT_EQ(InTimeArr(ParseServerTime(date) + ms, Json(windows)), open) << windows << date;
  }
  // Here the ends are in milliseconds, unlike the lists above, so the last moment of Sunday is
  // 86399999.
  const Value sundays = Json(R"({"type":1,"openTime":[{"st":0,"et":86399999}]})");
  EXPECT_TRUE(InTime(ParseServerTime("2014-05-04 23:59:59") + 999, sundays));
  EXPECT_FALSE(InTime(ParseServerTime("2014-05-05"), sundays));
  // No rule at all means open, but a record without windows means closed.
  EXPECT_TRUE(InTime(0, nullptr));
  EXPECT_FALSE(InTime(0, Json("{}")));
}

TEST(TimeWindows, TheNextOneIsNamedByTheClockOfTheDevice) {
  const char* kWeekend = R"([{"type":1,"st":0,"et":86399},{"type":1,"st":518400,"et":604799}])";
  const struct {
    const char* windows;
    const char* now;
    // The device is eight hours ahead, so a window from midnight opens at 8:00. On the 25th at
    // 23:00 it is already 7:00 of the 26th there, hence "today". A window opening at this very
    // moment is passed over for the next one, and a day too far off is named by its date.
    const char* next;
  } kCases[] = {{kWeekend, "2026-12-23 12:00:00", "周六8:00"},
                {kWeekend, "2026-12-25 23:00:00", "今天8:00"},
                {kWeekend, "2026-12-26 03:00:00", "明天8:00"},
                {kWeekend, "2026-12-27 03:00:00", "周六8:00"},
                {R"([{"type":0,"st":3600,"et":86399}])", "2026-12-27 01:00:00", "明天9:00"},
                {R"([{"type":2,"st":0,"et":9}])", "2026-12-31 20:00:00", "今天8:00"},
                {R"([{"type":3,"st":86400,"et":86409}])", "2026-12-20", "1月2日8:00"}};
  ::setenv("TZ", "CST-8", 1);
  ::tzset();
  for (const auto& [windows, now, next] : kCases) {
    const double at = ParseServerTime(now);
    EXPECT_EQ(WhenText(at, NextOpening(at, Json(windows))), next) << now;
  }
  ::unsetenv("TZ");
  ::tzset();
  // This window began at 1000 ms, before the 5000 ms of now, and does not recur, so there is no
  // next opening.
  EXPECT_TRUE(std::isnan(NextOpening(5'000, Json(R"([{"type":9,"st":1,"et":2}])"))));
}

TEST(TimeWindows, AttemptsCountInTheirPeriodOnly) {
  const Value day = Json(R"([{"type":0,"st":0,"et":86399}])");
  // Splitting the day makes attempts lapse at noon: those from 1:00 count for the whole day, but
  // not at 13:00 when the day has two halves.
  const Value halves = Json(R"([{"type":0,"st":0,"et":43199},{"type":0,"st":43200,"et":86399}])");
  const double now = ParseServerTime("2014-05-06 13:00:00");
  EXPECT_EQ(GetTimes(ParseServerTime("2014-05-05 23:00:00"), 3, now, day), 0);
  EXPECT_EQ(GetTimes(ParseServerTime("2014-05-06 01:00:00"), 3, now, day), 3);
  EXPECT_EQ(GetTimes(ParseServerTime("2014-05-06 01:00:00"), 3, now, halves), 0);
  // Without windows there is no period to count in, so even an attempt made just now gives 0.
  EXPECT_EQ(GetTimes(now, 3, now), 0);
}

TEST(TimeWindows, DatesAndStopwatch) {
  base::ManualClock clock(5'000);
  EXPECT_EQ(CreateDate(clock, ""), 5'000);
  EXPECT_EQ(CreateDate(clock, "2014-05-06 12:30:45", true), ParseServerTime("2014-05-06"));
  Stopwatch watch(clock);
  // Closes a measurement that was not begun; the one started next must still be told correctly.
  watch.ShowCostTime("a", true);
  std::string shown;
  watch.showBaseTipFun = [&](const std::string& line) { shown = line; };
  clock.Advance(10);
  watch.ShowCostTime("a");
  clock.Advance(32);
  watch.ShowCostTime("a", true);
  // Times count from the making of the watch, not from the clock's 5000: begun at 10, ended at 10
  // + 32 = 42.
  EXPECT_EQ(shown, "函数 a 启动时间: 10 结束时间: 42 耗时: 32");
}

}  // namespace
}  // namespace common
