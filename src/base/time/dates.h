// dates.h
// Calendar fields of a moment, and the server's date texts.
#pragma once

#include <cstdint>
#include <string_view>

namespace base {

struct DateFields {
  int year = 1970, month = 1, day = 1;  // month 1 to 12
  int hour = 0, minute = 0, second = 0, ms = 0;
  int weekday = 4;  // 0 = Sunday
};

// In epoch milliseconds; NaN, from a text that was no date, reads as 0.
DateFields UtcFields(double moment);
DateFields LocalFields(double moment);
// The moment of these UTC fields; the weekday is not read. Fields past their range roll over: month
// 13 is January of the next year, day 0 the last of the month before.
std::int64_t UtcMoment(const DateFields& fields);

// "YYYY-MM-DD hh:mm:ss" read as UTC, in epoch milliseconds. The fields stand at fixed places
// (0 5 8 11 14 17); missing ones count 0, one that is no number gives NaN.
double ParseServerTime(std::string_view text);

}  // namespace base
