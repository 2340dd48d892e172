#include "common/time/game_day.h"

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

}  // namespace common
