#include "common/time/game_day.h"

#include <cmath>
#include <cstdio>

#include "base/time/dates.h"

namespace common {

std::string CreateDateString(double moment) {
  const base::DateFields date = base::UtcFields(moment);
  char text[16];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d", date.year % 10000, date.month % 100,
                date.day % 100);
  return text;
}

std::string DayBegins(double now) {
  constexpr double kDayMs = 24 * 60 * 60 * 1000;
  const base::DateFields next = base::LocalFields((std::floor(now / kDayMs) + 1) * kDayMs);
  char text[16];
  std::snprintf(text, sizeof text, "%d:%02d", next.hour % 24, next.minute % 60);
  return text;
}

}  // namespace common
