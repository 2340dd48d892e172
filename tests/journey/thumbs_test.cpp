// Who holds the game in two hands: thumbs that are down when a fight ends, and a palm at the edge.
#include <gtest/gtest.h>

#include "tests/journey/players/road_player.h"
#include "tests/journey/storm/bad_weather.h"

namespace {

// From one side to the other, at the height of the middle.
void Flick(RoadPlayer& player, double from, double to) {
  player.driver.Press({from, 400});
  for (int step = 1; step <= 8; ++step) {
    player.driver.Move({from + (to - from) * step / 8, 400});
    player.Pause(1);
  }
  player.driver.Release({to, 400});
  player.Pause();
}

// They are down when the last opponent falls, and leave the glass when they like.
TEST(Thumbs, HoldNothingAfterTheFight) {
  using Place = platform::app::SurfacePoint;
  constexpr Place kControls[] = {{150, 500}, {1000, 540}}, kBeside[] = {{420, 300}, {720, 300}};
  storm::BadWeather* line = nullptr;  // a usual one: each answer takes a while
  const auto between = [&](base::Time& time, RoadHouse::Http net) {
    auto weather = std::make_unique<storm::BadWeather>(time, std::move(net), 1);
    line = weather.get();
    return weather;
  };
  RoadPlayer player(R"({"0":{"guideRemember":{"first":1}}})", {1136, 640}, {.between = between});
  player.onFrame = [&] { line->Deliver(); };
  const auto isAsked = [&] { return player.program.game.loadingTip.isShow(); };
  const auto isAnswered = [&] { return !isAsked(); };
  ASSERT_TRUE(player.Begin());
  player.program.game.SetState(core::STATE_MAP);
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP));
  for (const int first : {0, 1}) {
    for (const int before : {2, 1, 0}) {
      SCOPED_TRACE(testing::Message() << "thumb " << first << " leaves first, " << before
                                      << " of them before the answer");
      ASSERT_TRUE(player.Tap("1-1") && player.Tap("Btn_war") && player.AwaitFight());
      const auto hero = player.program.fights.currentGame()->hero();
      hero->attack = hero->attackOrg = 1000;
      const auto& places = before == 1 ? kControls : kBeside;
      const auto lift = [&](int thumb) { player.driver.Release(places[thumb], thumb); };
      for (const int thumb : {0, 1}) player.driver.Press(places[thumb], thumb);
      ASSERT_TRUE(player.Play());
      ASSERT_TRUE(player.Await(isAsked));
      if (before > 0) lift(first);
      if (before > 1) lift(1 - first);
      ASSERT_TRUE(player.Await(isAnswered));
      if (before < 1) lift(first);
      if (before < 2) lift(1 - first);
      ASSERT_TRUE(player.GoHome());
      Flick(player, 200, 800);
      ASSERT_EQ(player.program.game.facade.curState(), core::STATE_MAP) << "one finger is no pinch";
    }
  }
}

TEST(Thumbs, APalmAtTheEdgeDisturbsNobody) {
  constexpr int kPalm = 1;
  RoadPlayer player;
  platform::app::Driver& driver = player.driver;
  const auto isAt = [&](int state) { return player.program.game.facade.curState() == state; };
  int frame = 0;
  player.onFrame = [&] { driver.Move({3.0 + ++frame % 3, 400}, kPalm); };
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  driver.Press({3, 400}, kPalm);
  player.Pause();
  ASSERT_TRUE(player.Begin());
  player.Pause();
  ASSERT_TRUE(player.TapButton(kFrontCard) && player.AwaitState(core::STATE_MAP));
  player.Pause();
  Flick(player, 900, 100);  // to the next chapter, and towards the palm
  EXPECT_TRUE(isAt(core::STATE_MAP));
  Flick(player, 100, 900);
  ASSERT_TRUE(player.Tap("1-1"));
  EXPECT_TRUE(player.Await([&] { return player.Shows("Btn_war"); }));
  driver.Release({3, 400}, kPalm);

  // Two fingers that come together still lead back: from the stage, then from the map.
  player.onFrame = {};
  driver.Press({300, 300}, 0);
  driver.Press({800, 300}, 1);
  for (int way = 0; way < 200 && !isAt(core::STATE_HOUSE); way += 20) {
    driver.Move({300.0 + way, 300}, 0);
    driver.Move({800.0 - way, 300}, 1);
    player.Pause(1);
  }
  EXPECT_TRUE(player.AwaitState(core::STATE_HOUSE));
}

}  // namespace
