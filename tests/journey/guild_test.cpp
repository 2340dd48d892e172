// What a guild is for: its members fight for it, and it rises.
#include <gtest/gtest.h>

#include "tests/journey/road_player.h"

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

}  // namespace
