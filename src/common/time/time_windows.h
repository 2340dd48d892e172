// time_windows.h
// When is an activity open? Tables describe it by windows {type, st, et}: the seconds `st` to `et`,
// both included, of a UTC day (type 0), week from Sunday (1), month (2) or year (3); any other type
// counts from 1970. Dates are epoch milliseconds of the server's time; NaN lies in no window.
#pragma once

#include <string_view>

#include "base/time/clock.h"
#include "base/value/value.h"

namespace common {

// Whether some window holds the date; without windows it is always open.
bool InTimeArr(double date, const base::Value& windows = {});

// The same for {type, openTime: [{st, et}]} in milliseconds. No record: always open.
bool InTime(double date, const base::Value& record);

// When the next window begins; NaN when none does any more.
double NextOpening(double now, const base::Value& windows);

// How many of the attempts stored with their last date still count now: all while both lie in the
// same window of the same period, else none.
int GetTimes(double last, int count, double now, const base::Value& windows = {});

// A server date text such as "2014-05-06 12:30:45"; without a text the device's own time.
double CreateDate(const base::Clock& clock, std::string_view text, bool dateOnly = false);

}  // namespace common
