// Activities, rankings and achievements, as a player finds them.
#include "base/codec/json.h"
#include "base/text/text.h"
#include "base/time/dates.h"
#include "common/time/game_day.h"
#include "localserver/world.h"
#include "map/lists/achieve_inf_ui.h"
#include "map/lists/activity_card.h"
#include "map/lists/player_list_ui.h"
#include "tests/map/fixture.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace {

using base::Value;

// A day in milliseconds, the unit of the game's clock.
constexpr double kDay = 86'400'000;

TEST_F(MapTest, AnActivityIsChosenWeighedUpAndBegun) {
  ASSERT_TRUE(SignIn());
  // The map reads its record when it opens, so the type has to be set before the state changes;
  // type 1 shows the activities.
  record().type = 1;
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("fbSp"));
  Save("activities");
  driver.Tap(where.Is("instance0").value());
  ASSERT_TRUE(Await("Btn_war"));
  Save("activity");
  ASSERT_TRUE(Tap("Btn_war"));
  ASSERT_EQ(fights.size(), 1u);
  // The order must say which activity and which kind of game it was, besides the stamina it costs.
  EXPECT_EQ(fights[0].upload["actid"].toText(), "0");
  EXPECT_EQ(fights[0].upload["gameType"].toInt(), 1);
  EXPECT_EQ(fights[0].brief.stamina, 10);
}

// Its writer may keep the pictures of his cards in folders.
TEST_F(MapTest, AnActivityHasItsOwnPicture) {
  ASSERT_TRUE(SignIn());
  auto& files = ground.files;
  const std::string sheet(files.Read("res/map/fuben/roof.xml")->view());
  ASSERT_TRUE(files.storage().Write("res/map/fuben/daily/one/yard.atf",
                                    files.Read("res/map/fuben/roof.atf")->view()));
  // The names inside the sheet change from roof_ to yard_. The picture "yard_pic" can therefore
  // come only from this new sheet, not from the roof's, which may be loaded already.
  ASSERT_TRUE(files.storage().Write("res/map/fuben/daily/one/yard.xml",
                                    base::ReplaceAll(sheet, "roof_", "yard_")));
  const auto card = base::MakeRef<map::fbContainer>(maker, 0, "daily/one/yard", "");
  // The folders belong to the path of the file alone; the picture's name in the atlas is without
  // them.
  EXPECT_TRUE(Until([&] { return maker.atlas.IsTextureExist("yard_pic"); }, 0.1));
}

TEST_F(MapTest, OneMorePlayCanBeBought) {
  ASSERT_TRUE(SignIn());
  const std::string today = localserver::TimeText(game.clock.GetTime());
  // Five plays noted for today use up the free ones; the date comes from the game's clock so that
  // they count for this day.
  Own("6").Set("actTotu", Value::Record({{"t", today}, {"num", 5}}));
  const double diamonds = Own("0.userMoney").toNumber();
  record().type = 1;
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("fbSp"));
  driver.Tap(where.Is("instance0").value());
  ASSERT_TRUE(Await("Btn_war") && Tap("Btn_war"));
  Step(30);
  Save("buy");
  // No fight may begin before the purchase is confirmed. Then it starts by itself, and ten
  // diamonds are gone.
  EXPECT_TRUE(fights.empty());
  ASSERT_TRUE(Tap(text("sure")));
  ASSERT_TRUE(Until([this] { return !fights.empty(); }, 0.2));
  EXPECT_EQ(Own("0.userMoney").toNumber(), diamonds - 10);
}

// Somebody with a score at the weekend.
struct ListedTest : MapTest {
  ListedTest()
      : MapTest({.newcomer = R"({"0":{"guideRemember":{"first":1}},"4":{"nickName":"5aSc"},
          "6":{"actwar":{"a2":{"nowScoce":9000}}}})"}) {}
};
TEST_F(ListedTest, WhoIsListedTakesTheGiftOnce) {
  ASSERT_TRUE(SignIn());
  const double diamonds = Own("0.userMoney").toNumber();
  record().type = 1;
  record().sltActivityInstance = "instance2";  // its tab opens by itself
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("fbSp"));
  driver.Tap(where.Is("ranking").value());
  ASSERT_TRUE(Await("9000"));
  Save("listed");
  ASSERT_TRUE(Tap("Btn_present"));
  // The gift is thirty diamonds. Once they have arrived the button must vanish, so that it cannot
  // be taken again.
  ASSERT_TRUE(Until([&] { return Own("0.userMoney").toNumber() == diamonds + 30; }, 0.2));
  Step(5);
  EXPECT_FALSE(Shows("Btn_present"));
}

// Who has used up his Saturday is told of the Sunday. On a working day the panel says when, where the
// fight's button stands else.
TEST_F(MapTest, TheWeekendSaysWhenItOpens) {
  ASSERT_TRUE(SignIn());
  // 26 December 2026 is a Saturday; three days earlier is the Wednesday, also at noon.
  const double saturday = base::ParseServerTime("2026-12-26 12:00:00"), wednesday = saturday - 3 * kDay;
  // Builds the expected sentence from the time that is left: from Saturday noon half a day leads
  // to Sunday's midnight, from Wednesday noon two and a half days lead to Saturday's.
  const auto in = [](double now, double days) {
    return common::WhenText(now, now + days * kDay) + "再来吧。";
  };
  game.clock.SetTimestamp(saturday);
  // Three plays, the last an hour ago on the same Saturday, leave none for today.
  Own("6").Set("actwar", base::ParseJson(
      R"({"a2":{"lastTime":"2026-12-26 11:00:00","lastTimes":3}})"));
  record().type = 1;
  record().sltActivityInstance = "instance2";
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("fbSp"));
  driver.Tap(where.Is("instance2").value());
  ASSERT_TRUE(Await("Btn_war") && Tap("Btn_war"));
  EXPECT_EQ(Read(), "次数用完了，" + in(saturday, 0.5));
  game.SetState(core::STATE_HOUSE);
  game.clock.SetTimestamp(wednesday);
  // The record is filled again before each opening, since the map was left in between.
  record().type = 1;
  record().sltActivityInstance = "instance2";
  game.SetState(core::STATE_MAP);
  ASSERT_TRUE(Await("fbSp"));
  driver.Tap(where.Is("instance2").value());
  ASSERT_TRUE(Await(in(wednesday, 2.5)));
  Save("closed");
  EXPECT_FALSE(Shows("Btn_war"));
}

// Whoever wants to see others shows himself, too: once he has a name the list opens.
struct NamelessTest : MapTest {
  // The newcomer has a score of 9000 but no nickname, which the other players of these tests are
  // given.
  NamelessTest()
      : MapTest({.newcomer = R"({"0":{"guideRemember":{"first":1}},
          "6":{"story":{"g0_i0":{"bastJudge":"1"},"s0":9000}},
          "7":{"war":{"now_g":"0","now_i":"0"}}})"}) {}
};
TEST_F(NamelessTest, TheRankingWaitsForAName) {
  ASSERT_TRUE(Enter() && Await("player") && Tap("player"));
  ASSERT_TRUE(Await("queding"));
  Step(30);
  // Confirms the name that the window offers; the list must then open without a second tap on its
  // button.
  ASSERT_TRUE(Tap("queding"));
  EXPECT_TRUE(Await("9000 分")) << "his own score, beside the list";
}

TEST_F(MapTest, AchievementsOpenOverTheirStageAndCloseBesideIt) {
  ASSERT_TRUE(Enter());
  ASSERT_TRUE(Tap("1-1"));
  ASSERT_TRUE(Await("Btn_war"));
  ASSERT_TRUE(Tap("两位英雄都打赢过"));
  ASSERT_TRUE(Await("infSp"));
  Save("achievements");
  // A touch beside the panel closes only the achievements; the stage below stays open and its
  // button must work again.
  driver.Tap(Where::kBeside);
  Step(20);
  EXPECT_FALSE(Shows("infSp"));
  ASSERT_TRUE(Tap("Btn_war"));
  EXPECT_EQ(fights.size(), 1u) << "the stage takes touches again";
}

TEST(Ranking, WhoIsNotListedGetsAnEstimate) {
  // These results fit the listed places plus ten, plus the places times the gap below the last
  // score over the span of the list: 50 + 10 + 50 * 100 / 500 = 70.
  EXPECT_EQ(map::EstimateRank(50, 1000, 500, 400), 70);
  EXPECT_EQ(map::EstimateRank(50, 1000, 500, 500), 60);
  // The span is zero here and must not be divided by; only the ten places are added.
  EXPECT_EQ(map::EstimateRank(12, 800, 800, 100), 22) << "all scores are the same";
  // A span of 0.001 would give a rank of many millions, so the estimate ends at 99999.
  EXPECT_EQ(map::EstimateRank(50, 500.001, 500, 0), 99999);
}

// "role12" says nothing about "role1".
TEST(Achievements, AConditionBelongsToTheHeroInItsPath) {
  const Value demand =
      base::ParseJson(R"([[{"type":"cmpNum","path":"wins.role12","relation":">=","value":1}]])");
  const Value record = base::ParseJson(R"({"wins":{"role1":1}})");
  // The condition names role12, so it does not hold role1 back. A search for "role1" within the
  // path would find it in "role12" and wrongly apply it to him.
  EXPECT_TRUE(map::HasAchieved(record, demand, "role1"));
  EXPECT_FALSE(map::HasAchieved(record, demand, "role12"));
}

}  // namespace
