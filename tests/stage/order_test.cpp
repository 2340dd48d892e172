// What a fight is told: by whoever asks for it, by the player's record, and by the tables.
#include "stage/order/order.h"

#include <gtest/gtest.h>

#include "core/player/player.h"
#include "core/tables.h"
#include "tests/support/game.h"

namespace {

using base::ParseJson;
using base::Value;

// Sets up small tables and one player from which an order can be filled without gaps. Tests then
// change a table or a value of the player and fill again.
struct Order : testing::Test, TestGame {
  void SetUp() override {
    Table("roleCon",
          R"({"role0":{"id":"0","name":"阿七","speed":28,"wushuangFrameRateFactor":2}})");
    Table("propsConFas", R"({"fas0":{"fightClass":"hero0"}})");
    Table("propsCon", R"({"coin":{"buyMoney":1,"buyPrice":10},"whistle":{"buyPrice":5}})");
    // The vip lists are read by vip level: under relife, level 0 gives no revival and level 1
    // gives one. The costs name the prop that pays, and its price stands in propsCon.
    Table("pubinfo", R"({"vip":{"relife":[0,1],"yuanZhuMax":[3],"yuanZhuFree":[1],
        "wushuangFrameRateFactor":[0,1]},"relifeCost":{"prop":"coin","userMoney":1},
        "yuanZhuCost":{"prop":"whistle","userMoney":1}})");
    Table("fightConfigNew", R"({"attackPeriod":6})");
    // The player wears fas0, which propsConFas turns into the fight class "hero0". His vip level
    // is 0.
    game.player.Merge(ParseJson(
        R"({"0":{"vipLevel":0,"userMoney":25,"gameMoney":5},"1":{"roles":{"r":{"id":0,
            "dress":{"dress0":{"id":"fas0"}}}}},"2":{"props":{"p0":{"id":"coin","num":2}}},
            "7":{"war":{"roleidArr":["r"],"r0":{"life":200,"atk":20,"def":10,"jumpSkill":1}}}})"));
  }
  void Table(const char* name, const char* json) { game.tables.Set(name, ParseJson(json)); }
  // The request is read first and Fill completes the rest from player and tables. An empty answer
  // from Fill means that nothing was lacking.
  world::FightOrder Filled(const char* names) {
    world::FightOrder order;
    stage::ReadNames(ParseJson(names), order);
    EXPECT_EQ(stage::Fill(order, game), std::nullopt);
    return order;
  }
};

TEST_F(Order, WhatTheRequestSaysWinsOverThePlayer) {
  const world::FightOrder usual = Filled("{}");
  EXPECT_EQ(usual.hero.url, "hero0");
  EXPECT_EQ(usual.hero.speed, 28);
  // 2 from the role and 0 from vip level 0.
  EXPECT_EQ(usual.hero.special.frameRate, 2);
  EXPECT_TRUE(usual.hero.jumps);
  EXPECT_EQ(usual.brief.wasHere, std::nullopt);
  const world::FightOrder told = Filled(
      R"({"jump":0,"fightClass":"lion","everIn":"0","wushuangFrameRateFactor":3,"won":0,
          "insObj":{"relifeCd":4,"fightType":"2"}})");
  EXPECT_FALSE(told.hero.jumps);
  EXPECT_EQ(told.hero.url, "lion");
  // This factor is added and does not replace the others: 3 asked for and 2 of the role make 5.
  EXPECT_EQ(told.hero.special.frameRate, 5);
  EXPECT_TRUE(told.brief.isFirstVisit());
  EXPECT_EQ(told.brief.revival.seconds, 4);
  EXPECT_EQ(told.brief.ending.kind, 2);
  // Conditions of levels ask for anything of it.
  EXPECT_EQ(stage::Told(told, "jump").toInt(), 0);
  EXPECT_EQ(stage::Told(told, "fightClass").text(), "lion");
  EXPECT_EQ(stage::Told(told, "won").toText(), "0");
  // What nobody asked for stays nothing, which a condition can tell from a 0 that was asked for.
  EXPECT_TRUE(stage::Told(usual, "won").isNothing());
  EXPECT_TRUE(stage::Told(usual, "everIn").isNothing());
}

// Revivals cost coins, and diamonds buy what is lacking. With 2 coins and costs of 1 and 2, the
// first leaves 1 and the second is one short; 25 diamonds cover that coin at its price of 10. With
// -1 the purse sets the limit, 9 coins for 9 times. With 0 or -3 the one revival of vip level 1
// remains.
TEST_F(Order, HeStandsUpAndCallsForHelpAsOftenAsHeCanPay) {
  constexpr struct {
    const char* names;
    int vip, coins;
    // Wider than int, since one case holds three thousand million.
    std::int64_t diamonds;
    int revivals;
  } kRevivals[] = {{R"({"relife":3,"relifeCost":[1,2]})", 0, 2, 0, 1},  // the second takes two
                   {R"({"relife":3,"relifeCost":[1,2]})", 0, 2, 25, 2},
                   {R"({"relife":2})", 0, 0, 3'000'000'000, 2},
                   {R"({"relife":0})", 0, 9, 0, 0},
                   {R"({"relife":0})", 1, 9, 0, 1},
                   {R"({"relife":-1})", 0, 9, 0, 9},
                   {R"({"relife":-3})", 1, 9, 0, 1}};
  for (const auto& [names, vip, coins, diamonds, revivals] : kRevivals) {
    game.player.Apply(
        Value::List({"0|vipLevel|" + std::to_string(vip), "0|userMoney|" + std::to_string(diamonds),
                     "2|props.p0.num|" + std::to_string(coins)}));
    EXPECT_EQ(Filled(names).brief.revival.times, revivals) << names << " " << coins;
  }
  // One call is free and 3 are the most. One whistle makes 2; 25 gold buys another at 5 and makes
  // 3, where the limit stops it. Of 4 whistles 2 are used, as the free call takes the third place.
  // The last revival case has left no diamonds to pay with.
  constexpr struct {
    int whistles, gold, most, items;
  } kAssists[] = {{0, 0, 1, 0}, {1, 0, 2, 1}, {1, 25, 3, 1}, {4, 0, 3, 2}};
  for (const auto& [whistles, gold, most, items] : kAssists) {
    game.player.Apply(
        Value::List({R"(2|props.p1|{"id":"whistle","num":)" + std::to_string(whistles) + "}",
                     "0|gameMoney|" + std::to_string(gold)}));
    const world::Assists assists = Filled("{}").brief.assists;
    EXPECT_EQ(assists.most, most) << whistles;
    EXPECT_EQ(assists.items, items) << whistles;
  }
}

TEST_F(Order, EachFightHasRulesOfItsOwn) {
  // Writes into the rules of one order. If orders shared the table's record, the next one would
  // read 12 instead of 6.
  Value(Filled("{}").brief.rules.fight).Set("attackPeriod", 12);  // the world converts them
  EXPECT_EQ(Filled("{}").brief.rules.fight["attackPeriod"].toInt(), 6);
}

TEST_F(Order, WhoLacksSomethingIsTold) {
  world::FightOrder order;
  // fas0, which the player wears, is gone from the table, so his fight class cannot be found; Fill
  // now answers with something instead of nothing. After Clear the player's own record is missing,
  // too.
  Table("propsConFas", R"({"other":{}})");
  EXPECT_TRUE(stage::Fill(order, game));
  game.player.Clear();
  EXPECT_TRUE(stage::Fill(order, game));
}

// Somebody else has played here before: his tables say nothing of the newcomer's fight.
TEST_F(Order, TheFirstFightIsTheSameForEverybody) {
  // Made without Fill: the table has an attackPeriod of 6, yet the rules for this fight stay
  // empty.
  const world::FightOrder order = stage::FirstFight(game);
  EXPECT_TRUE(order.isLesson() && order.brief.isFirstFight);
  EXPECT_EQ(order.hero.life, 200);
  EXPECT_EQ(order.brief.revival.times, 0);
  EXPECT_EQ(order.brief.assists.most, 1);
  EXPECT_TRUE(order.brief.rules.fight.isNothing());
  EXPECT_EQ(order.brief.place, common::StagePlace());
}

}  // namespace
