#include "base/time/dates.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <limits>

#include "base/numbers/rounding.h"
#include "base/value/value.h"

namespace base {
namespace {

using std::chrono::days;
using std::chrono::milliseconds;
using std::chrono::sys_days;

// Held within the years that have fields.
milliseconds Whole(double moment) {
  constexpr double kFar = 9e14;
  return milliseconds(ToInt64(std::floor(std::clamp(moment, -kFar, kFar))));
}

}  // namespace

DateFields UtcFields(double moment) {
  const std::chrono::sys_time<milliseconds> whole{Whole(moment)};
  const auto day = std::chrono::floor<days>(whole);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(whole - day);
  return {
      .year = static_cast<int>(date.year()),
      .month = static_cast<int>(static_cast<unsigned>(date.month())),
      .day = static_cast<int>(static_cast<unsigned>(date.day())),
      .hour = static_cast<int>(time.hours().count()),
      .minute = static_cast<int>(time.minutes().count()),
      .second = static_cast<int>(time.seconds().count()),
      .ms = static_cast<int>(time.subseconds().count()),
      .weekday = static_cast<int>(std::chrono::weekday(day).c_encoding()),
  };
}

DateFields LocalFields(double moment) {
  const milliseconds whole = Whole(moment);
  const auto seconds = std::chrono::floor<std::chrono::seconds>(whole);
  const std::time_t time = seconds.count();
  std::tm local{};
  localtime_r(&time, &local);
  return {
      .year = local.tm_year + 1900,
      .month = local.tm_mon + 1,
      .day = local.tm_mday,
      .hour = local.tm_hour,
      .minute = local.tm_min,
      .second = local.tm_sec,
      .ms = static_cast<int>((whole - seconds).count()),
      .weekday = local.tm_wday,
  };
}

std::int64_t UtcMoment(const DateFields& fields) {
  const auto month =
      std::chrono::year(fields.year) / std::chrono::January + std::chrono::months(fields.month - 1);
  const auto moment = sys_days(month / 1) + days(fields.day - 1) + std::chrono::hours(fields.hour) +
                      std::chrono::minutes(fields.minute) + std::chrono::seconds(fields.second) +
                      milliseconds(fields.ms);
  return milliseconds(moment.time_since_epoch()).count();
}

double ParseServerTime(std::string_view text) {
  constexpr struct {
    std::size_t at, length;
    int DateFields::*field;
  } kPlaces[] = {
      {0, 4, &DateFields::year},  {5, 2, &DateFields::month},   {8, 2, &DateFields::day},
      {11, 2, &DateFields::hour}, {14, 2, &DateFields::minute}, {17, 2, &DateFields::second},
  };
  DateFields fields;
  for (const auto& place : kPlaces) {
    const double number = TextToNumber(text.substr(std::min(place.at, text.size()), place.length));
    if (!(number >= 0 && number <= 9999)) return std::numeric_limits<double>::quiet_NaN();
    fields.*place.field = static_cast<int>(number);
  }
  return static_cast<double>(UtcMoment(fields));
}

}  // namespace base
