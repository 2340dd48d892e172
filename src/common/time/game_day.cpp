#include "common/time/game_day.h"

#include <cmath>
#include <cstdio>

#include "base/time/dates.h"

namespace common {
namespace {

constexpr double kDayMs = 24 * 60 * 60 * 1000;

std::string HourText(const base::DateFields& date) {
  char text[16];
  std::snprintf(text, sizeof text, "%d:%02d", date.hour % 24, date.minute % 60);
  return text;
}

base::DateFields MidnightOf(const base::DateFields& date) {
  return {.year = date.year, .month = date.month, .day = date.day};
}

}  // namespace

std::string CreateDateString(double moment) {
  const base::DateFields date = base::UtcFields(moment);
  char text[16];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d", date.year % 10000, date.month % 100,
                date.day % 100);
  return text;
}

std::string DayBegins(double now) {
  return HourText(base::LocalFields((std::floor(now / kDayMs) + 1) * kDayMs));
}

std::string WhenText(double now, double moment) {
  constexpr const char* kWeekdays[] = {"周日", "周一", "周二", "周三", "周四", "周五", "周六"};
  const base::DateFields today = base::LocalFields(now), date = base::LocalFields(moment);
  const double days =
      double(base::UtcMoment(MidnightOf(date)) - base::UtcMoment(MidnightOf(today))) / kDayMs;
  const std::string day = days == 0   ? "今天"
                          : days == 1 ? "明天"
                          : days < 7
                              ? kWeekdays[date.weekday]
                              : std::to_string(date.month) + "月" + std::to_string(date.day) + "日";
  return day + HourText(date);
}

}  // namespace common
