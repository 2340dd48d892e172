// How the story ends: the captain comes back, gives in, and the house shows what there is to do next.
#include <gtest/gtest.h>

#include "core/actions/back_key.h"
#include "core/states/state_records.h"
#include "tests/journey/players/road_player.h"

namespace {

using base::Value;

// Plays the last story stage twice from a save in which the five stages before it are already
// judged, and counts the films shown in each fight. The test walks the map, wins through
// WinLastStage, and goes by way of the house to the other stages. It then plays the same stage
// again in the same program, so the second count rests on what the first win left behind.
constexpr char kBeforeTheEnd[] = R"({"0":{"guideRemember":{"first":1}},
    "6":{"story":{"g0_i0":{"bastJudge":"1"},"g0_i1":{"bastJudge":"1"},"g0_i2":{"bastJudge":"1"},
                  "g1_i0":{"bastJudge":"1"},"g1_i1":{"bastJudge":"1"}}},
    "7":{"war":{"now_g":"1","now_i":"1"}}})";

// The number of films that he saw in this fight.
int WinLastStage(RoadPlayer& player, const std::string& pictures) {
  // The stage must be running before its hero is touched; his attack is then raised so that the
  // Beginner wins within 7200 frames.
  EXPECT_TRUE(player.AwaitFight());
  const auto stage = player.program.fights.currentGame();
  const auto hero = stage->hero();
  hero->attack = hero->attackOrg = 1000;  // the story counts here, not the fight
  Beginner beginner(player.driver, player.program.fights.world);
  int films = 0;
  bool plays = false;
  for (int frames = 0; frames < 30 * 240 && !stage->isOver(); ++frames) {
    // A film counts when the script starts, not for each frame it lasts: exchange hands back the
    // old value, and after a change `plays` adds 1 for a start and 0 for an end.
    if (std::exchange(plays, stage->isInScript()) != plays) films += plays;
    if (plays && frames % 60 == 0) player.Save(pictures + std::to_string(10000 + frames));
    plays ? beginner.Rest() : beginner.Act();
    player.driver.Step();
    player.driver.time.workers.Settle();
  }
  beginner.Rest();
  EXPECT_TRUE(stage->win);
  return films;
}

TEST(Story, EndsWithAFilmAndLeadsOn) {
  RoadPlayer player(kBeforeTheEnd);
  ASSERT_TRUE(player.Begin());
  player.program.game.SetState(core::STATE_MAP);
  ASSERT_TRUE(player.Tap("2-2") && player.Tap("help")) << "it has a clock";
  player.Pause();
  player.Save("clock");
  player.driver.Tap(player.where.Front("close").value());
  player.Pause();
  ASSERT_TRUE(player.Tap("2-3") && player.Tap("Btn_war"));
  EXPECT_EQ(WinLastStage(player, "story"), 2) << "he returns, and gives in";
  ASSERT_TRUE(player.GoHome());
  player.program.game.backKey.Exit(true);  // though a guide waits for him there
  player.Pause(120);
  player.Save("afterwards");
  EXPECT_TRUE(player.program.game.slots.guide.isShown());
  ASSERT_TRUE(player.TapButton(kFrontCard));
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP)) << "the other stages";
  player.Pause(90);
  player.Save("others");
  ASSERT_TRUE(player.Tap("instance0"));
  EXPECT_TRUE(player.Await([&] { return player.Shows("Btn_war"); })) << "the first of them";
  EXPECT_FALSE(player.program.game.slots.guide.isShown());

  player.program.game.SetState(core::STATE_HOUSE);
  player.Pause(60);
  // The map was last left on the other stages, so the type is set back before it opens, or "2-3"
  // might not be there to tap.
  player.program.game.facade.GetStateItem<core::StateMap>().type = 0;
  player.program.game.SetState(core::STATE_MAP);
  ASSERT_TRUE(player.Tap("2-3") && player.Tap("Btn_war"));
  EXPECT_EQ(WinLastStage(player, "again"), 1) << "the end is told once";
}

}  // namespace
