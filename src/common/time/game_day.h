// game_day.h
// The day by which missions, guilds and the server count. It changes at 00:00 UTC.
#pragma once

#include <string>

namespace common {

// "YYYY-MM-DD" of a moment in epoch milliseconds.
std::string CreateDateString(double moment);

}  // namespace common
