/*
 * Checks the rules that decide whether a mission is done, how missions are sorted into complete
 * and open ones, and what date and hour the game day has. Conditions and the player's record are
 * JSON, and the day is passed in as text, so most cases do not depend on the real clock. The last
 * test changes the time zone of the process and takes it back at its end.
 */
#include "common/rules/mission_rules.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "common/time/game_day.h"

namespace {

constexpr const char* kToday = "2026-01-05";

bool Holds(const char* conditions, const char* record) {
  return common::IsCompleteNowMission(base::ParseJson(conditions), base::ParseJson(record), kToday);
}

TEST(Missions, ConditionsReadTheRecord) {
  constexpr const char* kRecord = R"({"7":{"war":{"now_g":"2","now_i":"3"}},"4":{"todayMiss":{
      "miss1":{"times":5,"text":"05","none":"","time":"2026-01-05","rewardTime":"2026-01-05"},
      "miss2":{"time":"2026-01-04","rewardTime":"2026-01-04"},
      "miss13":{"rewardTime":"2026-01-05"}}}})";
  // Equality is strict about kinds: the text "05" is not equal to 5, yet it is at least 5 once
  // compared as a number. A condition without a sign holds even for 5 against 9, whereas an empty
  // or absent value fails "!". Steps compare as pairs, so chapter 2 stage 3 reaches [2,3] but not
  // [2,4].
  const struct {
    const char* condition;
    bool holds;
  } kCases[] = {
      {R"("data","node":"4.todayMiss.miss1.times","value":5,"sign":"=")", true},
      {R"("data","node":"4.todayMiss.miss1.text","value":5,"sign":"=")", false},
      {R"("data","node":"4.todayMiss.miss1.text","value":5,"sign":">=")", true},
      {R"("data","node":"4.todayMiss.miss1.times","value":4.9,"sign":">")", true},
      {R"("data","node":"4.todayMiss.miss1.times","value":9)", true},
      {R"("data","node":"4.todayMiss.miss1.none","value":9,"sign":"!")", false},
      {R"("data","node":"4.todayMiss.miss9.times","value":9,"sign":"!")", false},
      {R"("lastTimeCheck","node":"4.todayMiss.miss1.time","sign":"=")", true},
      {R"("lastTimeCheck","node":"4.todayMiss.miss2.time","sign":"=")", false},
      {R"("lastTimeCheck","node":"4.todayMiss.miss9.time","sign":"!")", true},
      {R"("allComplete","value":1,"sign":"=")", true},  // the 13th is not counted
      {R"("figthStep","value":[2,4],"sign":">=")", false},
      {R"("figthStep","value":[2,3],"sign":">=")", true},
      {R"("another one","value":1,"sign":"!")", false},
  };
  for (const auto& [condition, holds] : kCases) {
    // Each case begins with the bare name of its type, so the opening of the record is put before
    // it and the closing after it.
    const std::string list = std::string("[{\"type\":") + condition + "}]";
    EXPECT_EQ(Holds(list.c_str(), kRecord), holds) << condition;
  }
  EXPECT_TRUE(Holds("[]", "{}"));
  // Without any missions of the day the condition fails, although a count of nothing would equal
  // 0.
  EXPECT_FALSE(Holds(R"([{"type":"allComplete","value":0,"sign":"="}])", R"({"4":{}})"));
}

TEST(Missions, AreListedWithWhatIsDoneFirst) {
  const auto table = base::ParseJson(R"({"dayMisson":{
      "a":{"index":1,"startStat":0,"completeConditions":[
          {"type":"data","node":"4.todayMiss.miss1.times","value":2,"sign":">"},
          {"type":"lastTimeCheck","node":"4.todayMiss.miss1.time","sign":"="}]},
      "b":{"index":2,"startStat":0,"completeConditions":[
          {"type":"data","node":"4.todayMiss.miss2.times","value":0,"sign":">"}]},
      "c":{"index":3,"completeConditions":[]},
      "d":{"index":4,"startStat":0,"showConditions":[{"type":"allComplete","value":1,"sign":">"}]}}})");
  const auto record = base::ParseJson(
      R"({"4":{"todayMiss":{"miss1":{"times":2,"time":"2026-01-05"},"miss2":{"times":1}}}})");
  // Only a and b are listed: c has no startStat, and d asks for more than one completed mission
  // before it is shown. For b, 1 > 0 holds; for a, 2 > 2 does not, so it stays open.
  const common::Missions missions = common::MissionsOf(table, record, kToday);
  ASSERT_EQ(missions.complete.size(), 1u);
  ASSERT_EQ(missions.open.size(), 1u);
  EXPECT_EQ(missions.complete[0]["index"].toInt(), 2);
  const auto steps = common::StepsOf(missions.open[0], record, kToday);
  EXPECT_EQ(steps.now, 2);
  // The sign is ">" with the value 2, so 3 is the first count that fulfils it. On the next day the
  // stored time is out of date and the progress reads 0.
  EXPECT_EQ(steps.goal, 3);
  EXPECT_EQ(common::StepsOf(missions.open[0], record, "2026-01-06").now, 0);
}

TEST(Missions, TheDayChangesAtMidnightInGreenwich) {
  constexpr double kMidnight = 1'767'225'600'000;
  EXPECT_EQ(common::CreateDateString(kMidnight - 1), "2025-12-31");
  EXPECT_EQ(common::CreateDateString(kMidnight), "2026-01-01");
  // In this notation the sign is turned round: CST-8 lies eight hours east of Greenwich, so
  // midnight there is 8:00 here, and EST5 shows 19:00 of the day before.
  for (const auto& [zone, hour] : {std::pair("CST-8", "8:00"), {"IST-5:30", "5:30"}, {"EST5", "19:00"}}) {
    ::setenv("TZ", zone, 1);
    ::tzset();
    EXPECT_EQ(common::DayBegins(kMidnight + 1), hour) << zone;
  }
  ::unsetenv("TZ");
  ::tzset();
}

}  // namespace
