/*
 * Works out, for one given moment, how long the player waits for stamina and what the next refill
 * costs. The constructor reads it all once, so the numbers stand still afterwards and a later
 * moment needs a new object. The day text made below also decides whether the recorded refills
 * still count.
 */
#include "hub/data/stamina.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/time/dates.h"

namespace hub {

using base::Value;

Stamina::Stamina(const Value& player, const Value& rules, std::int64_t now)
    : tl(player["tl"].toInt()),
      maxTl(player["maxTl"].toInt()),
      intavalTime(std::max(0, rules["intavalTime"].toInt())) {
  const double last = base::ParseServerTime(player["lastaddTime"].textOr(""));
  const double passed = std::isfinite(last) ? (double(now) - last) / 1000 : 0;
  if (intavalTime > 0) {
    // With 300 s for a point, 120 s gone and 3 of 5 points there, the next is due in 180 s and the
    // last in 480 s.
    oneTLTime = static_cast<int>(intavalTime - passed);
    allTLTime = static_cast<int>(double(maxTl - tl) * intavalTime - passed);
  }

  const Value &day = player["analytics"], &prices = rules["recoverTlCost"];
  if (day["tltime"].textOr("") == CreateDateString(now, true)) bought = day["tl"].toInt();
  const int vipLevel = player["vipLevel"].toInt();
  limit = rules["maxRecoverTlTimes"].toInt();
  if (vipLevel != 0) limit += rules["vip"]["addRecoverTlTimes"][vipLevel].toInt();
  // With three prices, 5 bought gives index 2, the last price; an empty list gives index 0.
  boughtShown = std::clamp(bought, 0, std::max(0, static_cast<int>(prices.size()) - 1));
  price = prices[boughtShown].toInt();
}

std::string CreateDateString(std::int64_t moment, bool dayOnly) {
  const base::DateFields at = base::UtcFields(double(moment));
  const std::string day = fmt::format("{:04}-{:02}-{:02}", at.year, at.month, at.day);
  if (dayOnly) return day;
  return day + fmt::format(" {:02}:{:02}:{:02}", at.hour, at.minute, at.second);
}

std::string MinutesText(int seconds) {
  return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

std::string HoursText(int seconds) {
  return fmt::format("{:02}:{}", seconds / 3600, MinutesText(seconds % 3600));
}

}  // namespace hub
