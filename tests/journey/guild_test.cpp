// What a guild is for: its members fight for it, and it rises.
#include <gtest/gtest.h>

#include "protocol/request.h"
#include "tests/journey/players/player.h"
#include "tests/journey/players/road_player.h"

namespace {

// Who founds one has won the story, and grown by it.
constexpr const char* kRecord =
    R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"},
        "1":{"roles":{"role0":{"level":5}}}})";

// From the list, through the map's panel, and back to the list.
void FightFrom(RoadPlayer& player, const char* guild, const char* button) {
  ASSERT_TRUE(player.Tap(guild) && player.Tap(button)) << button;
  player.Pause();
  if (player.Shows("btn_Down")) {  // once
    ASSERT_TRUE(player.Tap("btn_Down") && player.Tap("btn_OK"));
  }
  ASSERT_TRUE(player.Tap("Btn_war")) << button;
  ASSERT_TRUE(player.AwaitFight()) << button;
  player.Pause();
  player.Save(std::string("guild_fight_") + button);
  ASSERT_TRUE(player.Play()) << button;
  ASSERT_TRUE(player.GoHome(core::STATE_GANG)) << button;
  ASSERT_TRUE(player.Await([&] { return player.Shows("灯塔"); }));
  player.Pause();
  player.Save(std::string("guild_after_") + button);
}

TEST(Guild, ItsFightsAreWonAndItRises) {
  RoadPlayer player(kRecord);
  ASSERT_TRUE(player.Begin());
  player.program.game.SetState(core::STATE_GANG);
  ASSERT_TRUE(player.Tap("createGang") && player.Tap("inputText"));
  player.driver.Type("灯塔");
  ASSERT_TRUE(player.Tap("sure") && player.Tap("btn_y"));
  ASSERT_TRUE(player.Tap("btn_y"));  // it stands
  ASSERT_TRUE(player.Tap("Btn_gangList"));
  FightFrom(player, "黑猫钟楼", "joinBtn");
  if (HasFatalFailure()) return;
  const auto isAbove = [&](const char* one, const char* other) {
    const auto first = player.driver.Find(one), second = player.driver.Find(other);
    return !first.empty() && !second.empty() && first.back().area.y < second.back().area.y;
  };
  EXPECT_TRUE(isAbove("顶楼花园", "灯塔"));
  FightFrom(player, "顶楼花园", "paimingTZBtn");
  if (HasFatalFailure()) return;
  EXPECT_TRUE(isAbove("灯塔", "顶楼花园"));
  ASSERT_TRUE(player.Tap("close"));
  EXPECT_TRUE(player.Await([&] { return player.Shows("70/100"); })) << "what both have brought";
  player.Save("guild_grown");
}

// The server tells a player once to whom he belongs, with whatever he asks next. Here that is a
// purchase that he cannot pay.
TEST(Guild, WhoIsLetInHearsItWithARefusal) {
  using base::Value;
  using protocol::Request;
  RoadPlayer player(kRecord);
  ASSERT_TRUE(player.Begin());
  core::GameManager& game = player.program.game;
  const Temporary home;
  journey::Player leader(player.driver.time, player.WaitOfOther(),
                         {player.content, home.path("leader")});
  ASSERT_TRUE(leader.FindServer({player.server.address() + "servers.json"}));
  leader.Register("leader@example.org", "abc123");
  ASSERT_TRUE(leader.SignIn("leader@example.org", "abc123").isRecord()) << leader.trouble();
  const Value founded =
      leader.Call(Request::GUILD_CREATE, Value::Record({{"name", "灯塔"}, {"pic", 1}}));
  ASSERT_EQ(founded["msg"].text(), "ok") << founded["error"].toText();

  game.SetState(core::STATE_GANG);
  ASSERT_TRUE(player.Tap("findUnion") && player.Tap("inputText"));
  player.driver.Type("灯塔");
  ASSERT_TRUE(player.Tap("sure") && player.Tap("btn_y"));
  ASSERT_TRUE(player.Tap("灯塔") && player.Tap("joinBtn") && player.Tap("sure"));
  ASSERT_TRUE(player.Tap("btn_y") && player.Tap("close"));
  ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE));
  leader.Call(Request::GUILD_ANSWER_APPLICATION,
              Value::Record({{"auid", game.session.uid}, {"dt", "0"}}));
  ASSERT_EQ(player.Own("0.gang.id").textOr(""), "");
  game.facade.DispatchEvent(
      core::ModuleConfige::shop, core::ConstShop::cmdShop,
      Value::Record({{"type", core::ConstShop::cmdTypeBuy}, {"id", "prop1"}, {"num", 99999}}));
  ASSERT_TRUE(player.Await([&] { return player.Own("0.gang.id").toBool(); }, 30));
  ASSERT_TRUE(player.Tap("btn_y")) << "he reads why he gets nothing";
  game.SetState(core::STATE_GANG);
  EXPECT_TRUE(player.Await([&] { return player.Shows("noticeText"); }));
}

}  // namespace
