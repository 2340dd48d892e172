// stamina.h
// When the next point of stamina comes back, when all are there, and what a refill costs today.
#pragma once

#include <cstdint>
#include <string>

#include "base/value/value.h"

namespace hub {

class Stamina {
 public:
  // Category "0" of the player's record, the table "pubinfo", and the server's time in ms.
  Stamina(const base::Value& player, const base::Value& rules, std::int64_t now);

  int tl, maxTl;
  bool isFull() const { return tl >= maxTl; }

  // Seconds. Without an interval no point comes back by itself.
  int intavalTime;
  int oneTLTime = 0;  // to the next point; below 0 when one is due
  int allTLTime = 0;  // until all are there

  // Refills: how many were bought today, how many may be, and what the next one costs in diamonds.
  int bought = 0, limit = 0, price = 0;
  int boughtShown = 0;  // as the question tells it: not beyond the list of prices
};

// In UTC: "YYYY-MM-DD hh:mm:ss", or the day alone.
std::string CreateDateString(std::int64_t moment, bool dayOnly = false);
// "05:09"; minutes go on beyond 60.
std::string MinutesText(int seconds);
// "01:05:09"
std::string HoursText(int seconds);

}  // namespace hub
