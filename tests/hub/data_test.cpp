// The hub's rules without a screen: heroes, their order, stamina.
#include <gtest/gtest.h>

#include <cmath>

#include "base/codec/json.h"
#include "hub/data/hash_map.h"
#include "hub/data/role_vo.h"
#include "hub/data/stamina.h"

namespace hub {
namespace {

using base::ParseJson;

// The table's 59 becomes a highest level of 60, and the most life is 100 + 60 * 10 = 700. Attack
// stays at its base of 5 until somebody has the hero. At level 1 he then has 100 + 10 = 110 life
// and 5 + 2 = 7 attack. Grown 2 of 3 is 66.7 percent, rounded to one place.
TEST(RoleVo, GrowsWithHisLevel) {
  RoleVo role;
  role.parseBaseRole(ParseJson(R"({"id": "1", "maxLevel": 59, "life": 100, "lifeAdd": 10, "atk": 5,
      "atkAdd": 2, "growMax": 3})"));
  EXPECT_EQ(role.maxLevel, 60);
  EXPECT_EQ(role.maxLife, 700);
  EXPECT_EQ(role.atk, 5);
  EXPECT_TRUE(std::isnan(role.GrowPer())) << "nobody has him yet";
  role.parseOpenRole({.state = 1, .grown = 2, .worn = {.id = "fas7"}});
  EXPECT_EQ(role.level, 1);
  EXPECT_EQ(role.life, 110);
  EXPECT_EQ(role.atk, 7);
  EXPECT_EQ(role.GrowPer(), 66.7);
  EXPECT_EQ(role.dress, "fas7");
}

TEST(HashMap, KeysKeepTheirPlace) {
  HashMap<int> map;
  // The values are the lengths before each put: b 0, a 1, c 2, and then b again with 3. The second
  // b changes the value and keeps the first place.
  for (const char* key : {"b", "a", "c", "b"}) map.put(key, map.length());
  map.removeAt("a");
  EXPECT_EQ(map.toString([](int value) { return std::to_string(value); }),
            "HashMap Content:\nb -> 3\nc -> 2\n");
  EXPECT_EQ(map.indexOf(2), 1);
  // A key that is not there gives the empty value of the type.
  EXPECT_EQ(map.get("a"), 0);
  EXPECT_THROW(map.put("", 1), std::invalid_argument);
  EXPECT_EQ(map.length(), 2);
}

constexpr std::int64_t kNow = 1'767'229'400'000;  // 2026-01-01 01:03:20

TEST(Stamina, CountsFromTheLastPoint) {
  const auto player =
      ParseJson(R"({"tl": "10", "maxTl": 15, "lastaddTime": "2026-01-01 01:01:40"})");
  // 100 of 300 seconds have passed, so the next point is 200 seconds away. Five points are
  // lacking: 200 + 4 * 300 = 1400 seconds, or 23:20.
  const Stamina stamina(player, ParseJson(R"({"intavalTime": 300})"), kNow);
  EXPECT_EQ(MinutesText(stamina.oneTLTime), "03:20");
  EXPECT_EQ(HoursText(stamina.allTLTime), "00:23:20");
  EXPECT_EQ(MinutesText(6000), "100:00");
  // Without an interval in the rules there is nothing to count.
  const Stamina never(player, ParseJson("{}"), kNow);
  EXPECT_EQ(never.oneTLTime + never.allTLTime, 0);
}

TEST(Stamina, RefillsGrowDearerAndEnd) {
  // The price follows the refills bought today and stays at the last one, 50, when the list ends.
  // VIP level 1 adds its entry 1 to the limit, 5 + 1 = 6, while a player without a level does not
  // get the 9. A count from yesterday is worth nothing.
  const auto rules = ParseJson(R"({"recoverTlCost": [10, 20, 50], "maxRecoverTlTimes": 5,
      "vip": {"addRecoverTlTimes": [9, 1]}})");
  const struct {
    const char* player;
    int bought, shown, price, limit;
  } kCases[] = {
      {R"({})", 0, 0, 10, 5},
      {R"({"analytics": {"tl": 1, "tltime": "2026-01-01"}})", 1, 1, 20, 5},
      {R"({"analytics": {"tl": 5, "tltime": "2026-01-01"}, "vipLevel": 1})", 5, 2, 50, 6},
      {R"({"analytics": {"tl": 5, "tltime": "2025-12-31"}})", 0, 0, 10, 5},
  };
  for (const auto& each : kCases) {
    const Stamina stamina(ParseJson(each.player), rules, kNow);
    EXPECT_EQ(stamina.bought, each.bought) << each.player;
    EXPECT_EQ(stamina.boughtShown, each.shown) << each.player;
    EXPECT_EQ(stamina.price, each.price) << each.player;
    EXPECT_EQ(stamina.limit, each.limit) << each.player;
  }
}

}  // namespace
}  // namespace hub
