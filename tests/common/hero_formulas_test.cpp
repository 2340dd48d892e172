/*
 * Checks how a hero's values are summed from level table, own points and clothing, and how a lack
 * of means to pay is worded. JSON literals go through one parser into the rules, and results are
 * mostly compared as whole serialized text, so the order of the keys counts too.
 */
#include "common/rules/hero_formulas.h"

#include "base/codec/json.h"

namespace common {
namespace {

using base::Value;

Value Json(std::string_view text) { return base::ParseJson(text); }

TEST(HeroFormulas, PropertiesOfHeroLevelAndClothing) {
  const Value levels = Json(R"({"role3": {"atkArr": [1, 2, 3, 4, 5], "lifeArr": []}})");
  const Value clothing = Json(R"({"d1_2": {"atk": 10, "def": 5, "crit": 0, "life": 100}})");
  Value hero = Json(R"({"id": 3, "level": 9, "atk": 7, "life": "50",
                        "dress": {"dress0": {"id": "d1", "level": 2}, "dress1": {"id": "d1", "level": 2}}})");
  // The attack is 7 of his own plus 5 from the table: level 9 lies past its five entries, so the
  // last one serves. The two equal dresses add 10 only once here, while the expanded properties
  // count both, giving 20, and 50 + 2 * 100 = 250 for life.
  const Value all = CalculateRoleProperty(hero, levels, clothing);
  EXPECT_EQ(*base::WriteJson(all),
            R"({"atk":22,"atkBase":12,"atkAdd":10,"def":5,"defBase":0,"defAdd":5,)"
            R"("crit":0,"critBase":0,"critAdd":0,"life":150,"lifeBase":50,"lifeAdd":100})");
  EXPECT_EQ(CalculateRoleProperty(hero, nullptr, clothing)["atk"].toInt(), 0);
  const Value expanded = CalculateExpandProperty(hero["dress"], clothing, hero);
  EXPECT_EQ(expanded["dressAtk"].toInt(), 20);
  EXPECT_EQ(expanded["fixLife"].toInt(), 50);
  EXPECT_EQ(expanded["life"].toInt(), 250);
}

TEST(HeroFormulas, WhatIsMissingToPay) {
  const Value record = Json(R"({"0": {"gameMoney": 30, "userMoney": 5, "tl": 6},
      "2": {"props": {"a": {"id": "prop535", "num": 2}, "b": {"id": "prop535", "num": 3},
                      "c": {"id": "prop535", "num": -1}}}})");
  // The entry with -1 is not subtracted: 2 + 3 = 5. Of 9 wanted, 4 are therefore missing below.
  EXPECT_EQ(GetPropsNum("prop535", record["2"]["props"]), 5);
  const auto missing = [&](const char* costs, const Value& extra = {}) {
    return *base::WriteJson(CalculatePropsNum(Json(costs), record, extra));
  };
  EXPECT_EQ(missing(R"([{"type":0,"num":100}])"),
            R"({"gameMoneyMes":"您缺少金币70个","lack":{"gameMoney":70}})");
  EXPECT_EQ(
      missing(R"([{"type":3,"num":9,"id":"prop535"},{"type":5,"num":7}])"),
      R"({"propsMes":"你当前的道具数量缺少4个","tlMes":"您缺少1体力","lack":{"prop535":4,"tl":1}})");
  // Costs of type 4 are told only against a soul count in the extra record; with 2 of 9 there, 7
  // are missing.
  EXPECT_EQ(missing(R"([{"type":1,"num":5},{"type":4,"num":9},{"type":2,"num":9}])"), "{}");
  EXPECT_EQ(missing(R"([{"type":4,"num":9}])", Json(R"({"soul":2})")),
            R"({"soulMes":"您缺少战魂7个","lack":{"soul":7}})");
  EXPECT_TRUE(CalculatePropsNum(nullptr, record).isNull());
}

}  // namespace
}  // namespace common
