// Daily missions, as the server counts and pays them.
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

// Feeds, claims and moves the clock against a running server, to see when it counts and pays daily
// missions. The constructor gives it three: m1 counts uses of an item, m2 counts claims, m3 counts
// feedings of a role. Eat() and the calls of 333 raise the counts, Claim() asks for the reward,
// and Record() reads afterwards what is stored. Adding this constant to the fixture's clock begins
// another day.
constexpr std::int64_t kDay = 24 * 3600 * 1000;

struct MissionTest : ServerTest {
  MissionTest() {
    content.Write(
        "tables/propsCon.json",
        R"({"prop1":{"type":1,"buyPrice":10,"price":5,"use":{"tl":30}},"prop4":{"type":2}})");
    // m1 is complete when times is above 1 and the last count fell on this day, so it takes two
    // uses; m2 and m3 need more than 0, that is one.
    content.Write("tables/dayMission.json", R"({"dayMisson":{
        "m1":{"index":1,"startStat":0,"count":"use","reward":{"gameMoney":150,"props":[["prop4",2]]},
          "showConditions":[{"type":"lastTimeCheck","node":"4.todayMiss.miss1.rewardTime","sign":"!"}],
          "completeConditions":[{"type":"data","node":"4.todayMiss.miss1.times","value":1,"sign":">"},
            {"type":"lastTimeCheck","node":"4.todayMiss.miss1.time","sign":"="}]},
        "m2":{"index":2,"startStat":0,"count":"claim","reward":{"userMoney":3},
          "showConditions":[],
          "completeConditions":[{"type":"data","node":"4.todayMiss.miss2.times","value":0,"sign":">"}]},
        "m3":{"index":3,"startStat":0,"count":"awaken","reward":{"userMoney":1},
          "showConditions":[{"type":"data","node":"4.todayMiss.miss3.who","value":0,"sign":"!"}],
          "completeConditions":[{"type":"data","node":"4.todayMiss.miss3.times","value":0,"sign":">"},
            {"type":"lastTimeCheck","node":"4.todayMiss.miss3.time","sign":"="}]}}})");
    content.Write("tables/roleCon.json", R"({"role0":{"id":"0"},"role1":{"id":"1","growMax":30,
        "growProp":[{"id":"prop1","num":1}],"unlockProp":[{"id":"prop4","num":9}]}})");
    // Started again, since the base has already started a server on its own tables.
    Start();
    Login({{"maccode", "m"}});
  }
  Value Record(const std::string& part) {
    return Call(1, ("{\"p\":[\"" + part + "|\"]}").c_str())["returndata"][part];
  }
  std::string Claim(const char* payload = R"({"index":1,"doType":1})") {
    return Call(4000, payload)["msg"].toText();
  }
  void Eat() { ASSERT_EQ(Call(214, R"({"id":"p1","num":1})")["msg"].text(), "ok"); }
};

TEST_F(MissionTest, CountForADayAndPayOnce) {
  const int gold = Record("0")["gameMoney"].toInt();
  Eat();
  EXPECT_EQ(Claim(), "err") << "half done";
  now += kDay;
  Eat();
  EXPECT_EQ(Record("4")["todayMiss"]["miss1"]["times"].toInt(), 1) << "it begins anew";
  Eat();
  EXPECT_EQ(Claim(), "ok");
  // Asked a second time, the server says ok but pays nothing: the update names the same total,
  // gold + 150, and m2 has counted one claim, not two.
  const Value again = Call(4000, R"({"index":1,"doType":1})");
  EXPECT_EQ(again["msg"].text(), "ok") << "the answer may have been lost";
  EXPECT_EQ(again["update"][0].toText(), "0|gameMoney|" + std::to_string(gold + 150));
  EXPECT_EQ(Record("0")["gameMoney"].toInt(), gold + 150);
  EXPECT_EQ(Record("4")["todayMiss"]["miss2"]["times"].toInt(), 1);
  // The three meals emptied place p1, so the reward lies there.
  EXPECT_EQ(Record("2")["props"]["p1"]["id"].text(), "prop4");
  EXPECT_EQ(Record("2")["props"]["p1"]["num"].toInt(), 2);
  EXPECT_EQ(Claim(R"({"index":2,"doType":1})"), "ok") << "a claim counts";
}

// It stays until it is paid, though nobody is left to feed.
TEST_F(MissionTest, WhatNobodyCanDoIsNotGiven) {
  const auto given = [this] { return Record("4")["todayMiss"]["miss3"]["who"].textOr(""); };
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(given(), "role1");
    EXPECT_EQ(Call(333, R"({"roleid":"role1"})")["msg"].text(), "ok");
  }
  EXPECT_EQ(Call(333, R"({"roleid":"role1"})")["msg"].text(), "err") << "she wants a bell now";
  EXPECT_EQ(Claim(R"({"index":3,"doType":1})"), "ok");
  now += kDay;
  // The node is gone on the server; delobj tells the client to drop its copy as well.
  EXPECT_EQ(Call(4, "{}")["act"][0].text(), "delobj|4.todayMiss.miss3.who");
  EXPECT_EQ(given(), "");
}

TEST_F(MissionTest, NothingElseIsPaid) {
  // No meal was eaten, so m1 is not complete; the others name an unknown mission, none at all, or
  // another doType.
  for (const char* payload :
       {R"({"index":1,"doType":1})", R"({"index":9,"doType":1})", "{}",
        R"({"index":"1.times","doType":1})", R"({"doType":2})", R"({"index":2,"doType":3})"}) {
    const Value reply = Call(4000, payload);
    EXPECT_EQ(reply["msg"].text(), "err") << payload;
    EXPECT_EQ(reply["act"][0].toText(), "msg|" + reply["error"].toText()) << payload;
  }
}

}  // namespace
}  // namespace localserver
