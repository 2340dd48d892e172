#include "common/time/time_windows.h"

#include <cmath>
#include <limits>

#include "base/time/dates.h"

namespace common {
namespace {

using base::Value;

constexpr double kDay = 86'400'000;
constexpr double kMostDays = 100'000'000;  // around 1970; past it lies no calendar

enum Period { Day, Week, Month, Year };

bool IsPeriod(int type) { return type >= Day && type <= Year; }

// The start of the UTC period that holds the date; other types leave the date as it is.
double PeriodStart(double date, int type) {
  if (!IsPeriod(type) || !(std::abs(date) <= kMostDays * kDay)) return date;
  const auto fields = base::UtcFields(date);
  const double day = std::floor(date / kDay) * kDay;
  switch (type) {
    case Day:
      return day;
    case Week:
      return day - fields.weekday * kDay;
    case Month:
      return static_cast<double>(base::UtcMoment({.year = fields.year, .month = fields.month}));
    default:
      return static_cast<double>(base::UtcMoment({.year = fields.year}));
  }
}

double NextPeriod(double date, int type) {
  constexpr double kLongest[] = {1, 7, 31, 366};  // days
  return PeriodStart(PeriodStart(date, type) + kLongest[type] * kDay, type);
}

double Offset(double date, int type) {
  return IsPeriod(type) ? date - PeriodStart(date, type) : date;
}

// A missing end is no number and holds nothing.
bool Holds(const Value& window, double offset) {
  return window["st"].toNumber() <= offset && offset <= window["et"].toNumber();
}

const Value& WindowOf(double date, const Value& windows) {
  for (const Value& window : windows.items()) {
    const double start = PeriodStart(date, window["type"].toInt());
    if (Holds(window, (date - start) / 1000)) return window;
  }
  return Value::None();
}

}  // namespace

bool InTimeArr(double date, const Value& windows) {
  if (windows.size() == 0) return true;
  for (const Value& window : windows.items()) {
    if (Holds(window, Offset(date, window["type"].toInt()) / 1000)) return true;
  }
  return false;
}

bool InTime(double date, const Value& record) {
  if (record.isNothing()) return true;
  const double offset = Offset(date, record["type"].toInt());
  for (const Value& window : record["openTime"].items()) {
    if (Holds(window, offset)) return true;
  }
  return false;
}

double NextOpening(double now, const Value& windows) {
  double next = std::numeric_limits<double>::quiet_NaN();
  for (const Value& window : windows.items()) {
    const int type = window["type"].toInt();
    const double first = window["st"].toNumber() * 1000;
    double begins = IsPeriod(type) ? PeriodStart(now, type) + first : first;
    if (begins <= now && IsPeriod(type)) begins = NextPeriod(now, type) + first;
    if (begins > now && !(begins >= next)) next = begins;
  }
  return next;
}

int GetTimes(double last, int count, double now, const Value& windows) {
  const Value& current = WindowOf(now, windows);
  const Value& earlier = WindowOf(last, windows);
  if (current.isNone() || earlier.isNone()) return 0;
  for (const char* key : {"type", "st", "et"}) {
    if (current[key].toInt() != earlier[key].toInt()) return 0;
  }
  const int type = current["type"].toInt();
  return PeriodStart(now, type) == PeriodStart(last, type) ? count : 0;
}

double CreateDate(const base::Clock& clock, std::string_view text, bool dateOnly) {
  constexpr std::size_t kDateLength = 10;
  if (text.empty()) return static_cast<double>(clock.epochMs());
  return base::ParseServerTime(dateOnly ? text.substr(0, kDateLength) : text);
}

}  // namespace common
