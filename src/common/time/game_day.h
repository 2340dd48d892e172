// game_day.h
// The day by which missions, guilds and the server count. It changes at 00:00 UTC.
#pragma once

#include <string>

namespace common {

// "YYYY-MM-DD" of a moment in epoch milliseconds.
std::string CreateDateString(double moment);
// When it changes by the clock of this device: "8:00".
std::string DayBegins(double now);
// When something begins, by the same clock: "今天8:00", "周六8:00" or "3月1日8:00".
std::string WhenText(double now, double moment);

}  // namespace common
