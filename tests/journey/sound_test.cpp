// What is heard on the whole road: one piece of music at a time, no silence that sounds like a
// fault, and fights a little louder than the menus.
#include <gtest/gtest.h>

#include "tests/journey/players/activity_player.h"
#include "tests/journey/players/catcher.h"
#include "tests/journey/players/gunner.h"
#include "tests/journey/players/recording.h"
#include "tests/journey/players/runner.h"

namespace {

using Parts = std::vector<Recording::Part>;

// The five stages from g0_i0 to g1_i1 have their records. The sixth, which RecordStory taps as
// 2-3, has none yet.
constexpr char kBeforeTheEnd[] = R"({"0":{"guideRemember":{"first":1}},
    "6":{"story":{"g0_i0":{"bastJudge":"1"},"g0_i1":{"bastJudge":"1"},"g0_i2":{"bastJudge":"1"},
                  "g1_i0":{"bastJudge":"1"},"g1_i1":{"bastJudge":"1"}}},
    "7":{"war":{"now_g":"1","now_i":"1"}}})";

// The fight that has begun, to its end if it isn't endless; its films are parts of their own.
template <class Hands>
void Record(RoadPlayer& player, Recording& recording, const std::string& name, Hands hands) {
  // At most 3600 frames, which is what ends the recording of an endless fight.
  constexpr int kMost = 30 * 120;
  // Held by a reference of its own, so that the stage can still be asked after a step in which the
  // program lets go of it.
  const base::Ref<stage::GameCopyBase> stage(player.program.fights.currentGame());
  // So much life keeps him standing, so the recording lasts until the stage is over or the limit
  // is reached.
  stage->hero()->SetMaxLife(1e6);
  stage->hero()->SetLife(1e6);
  for (int frames = 0; frames < kMost && !stage->isOver(); ++frames) {
    const bool isFilm = stage->isInScript();
    recording.Begin(isFilm ? name + " film" : name);
    // In a film the hands let go, so that no key stays down from the fight before it.
    isFilm ? hands.Rest() : hands.Act();
    player.driver.Step();
    player.driver.time.workers.Settle();
  }
  recording.Begin("way");
  hands.Rest();
}

// Leaves the player on the map, where RecordStory makes its first taps, so it has to run first.
Parts RecordMenus(RoadPlayer& player) {
  constexpr int kLong = 30 * 20;
  Recording recording(player);
  EXPECT_TRUE(player.AwaitState(core::STATE_LOGIN));
  // What sounds during this pause isn't counted to the title; the pause before the house does the
  // same. The map is recorded from its first frame.
  player.Pause(90);
  recording.Begin("title");
  player.Pause(kLong);
  recording.Begin("way");
  EXPECT_TRUE(player.Begin());
  player.Pause(45);
  recording.Begin("house");
  player.Pause(kLong);
  player.program.game.SetState(core::STATE_MAP);
  recording.Begin("map");
  player.Pause(kLong);
  return recording.End();
}

Parts RecordStory(RoadPlayer& player) {
  Recording recording(player);
  for (const char* stage : {"level6", "level1", "level2", "level3", "level4", "level5"}) {
    // Compared as strings, since equal literals needn't have the same address.
    const bool isEnd =
        stage == std::string("level6");  // its films are shown to who comes by the map
    const bool begins = isEnd ? player.Tap("2-3") && player.Tap("Btn_war") && player.AwaitFight()
                              : player.Fight(stage);
    EXPECT_TRUE(begins) << stage;
    Record(player, recording, stage, Beginner(player.driver, player.program.fights.world));
    EXPECT_TRUE(player.GoHome()) << stage;
  }
  return recording.End();
}

// Each activity has a player of its own. Recording starts once it has been entered, so the way
// there isn't judged.
template <class Hands>
Parts RecordActivity(Activity activity, const std::string& name) {
  ActivityPlayer player(activity);
  EXPECT_TRUE(player.Enter());
  Recording recording(player);
  Record(player, recording, name, Hands(player.driver, player.world()));
  return recording.End();
}

// Only the fullness of these parts is checked; they don't enter into the comparison of loudness.
Parts RecordOpening() {
  RoadPlayer player("{}", {1136, 640}, {.firstFight = true});
  Recording recording(player);
  EXPECT_TRUE(player.SignIn());
  recording.Begin("opening film");
  const auto fights = [&] { return bool(player.program.fights.currentGame()); };
  EXPECT_TRUE(player.Await(fights, 30 * 60));
  return recording.End();
}

void ExpectFull(const Parts& parts) {
  for (const Recording::Part& part : parts) {
    EXPECT_LE(part.silence, 2) << part.name;
    EXPECT_LE(part.mixture, 0.6) << part.name << ": one piece fades while the next one begins";
  }
}

TEST(Sound, IsFullAndFightsAreALittleLouderThanMenus) {
  RoadPlayer player(kBeforeTheEnd);
  Parts menus = RecordMenus(player);
  Parts fights = RecordStory(player);
  std::ranges::move(RecordActivity<Runner>(Activity::Roofs, "roofs"), std::back_inserter(fights));
  std::ranges::move(RecordActivity<Catcher>(Activity::Supper, "supper"),
                    std::back_inserter(fights));
  std::ranges::move(RecordActivity<Gunner>(Activity::Mole, "mole"), std::back_inserter(fights));
  // Fullness is checked before the lists are thinned out, so that ways and films are held to it as
  // well.
  ExpectFull(menus);
  ExpectFull(fights);
  ExpectFull(RecordOpening());

  const auto isFight = [](const Recording::Part& part) {
    return part.name != "way" && !part.name.ends_with("film");
  };
  std::erase_if(menus, std::not_fn(isFight));
  std::erase_if(fights, std::not_fn(isFight));
  // Six stages and three activities. A fight that was never recorded would otherwise go unnoticed.
  ASSERT_EQ(fights.size(), 9);
  float menu = 0;
  // Each part adds its share of the mean, so the list must already be without its ways.
  for (const Recording::Part& part : menus) menu += part.loudness / float(menus.size());
  for (const Recording::Part& fight : fights) {
    // With menus at -20 a fight has to lie between -19 and -17.
    EXPECT_GE(fight.loudness, menu + 1) << fight.name;
    EXPECT_LE(fight.loudness, menu + 3) << fight.name;
  }
  const auto [softest, loudest] = std::ranges::minmax(fights, {}, &Recording::Part::loudness);
  EXPECT_LE(loudest.loudness - softest.loudness, 2) << loudest.name << " against " << softest.name;
}

}  // namespace
