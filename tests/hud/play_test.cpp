// What the HUD tells while two fight, and the hero in other hands.
#include <gtest/gtest.h>

#include "ai/game_world.h"
#include "base/codec/json.h"
#include "device/sound/sound_manager.h"
#include "stage/game/game.h"
#include "tests/hud/hud_game.h"

namespace {

using base::Value;

// Runs practice fights and whole levels and checks what the HUD shows, which sounds play and who
// moves the hero. Events reach the HUD through the hero's Dispatch or through stage actions run by
// Do; opponents come from Call. The AI is attached after signing in and before the fight is
// entered. The Hud tests further down build their own HudGame without that AI, since they enter
// other levels or change the screen first.
struct Play : testing::Test, HudGame {
  void SetUp() override {
    ASSERT_TRUE(SignIn());
    mind.Attach(fights.desk);
    ASSERT_TRUE(Enter("practice"));
  }
  // Places somebody on the hero's line, `ahead` to his right or, if negative, to his left. The id
  // is looked up anew on every try, because the object may not be in the scene yet and has its
  // role later still.
  world::SceneObject* Call(const char* who, double ahead) {
    const std::string id = fights.currentGame()->placements.ShowObject(
        who, {.x = int(hero().x() + ahead), .z = int(hero().z())});
    world::SceneObject* fighter = nullptr;
    Until([&] {
      fighter = fights.world.scene.GetObject<world::SceneObject>(id);
      return fighter && fighter->role();
    });
    return fighter;
  }

  void Do(const Value& action) {
    fights.currentGame()->events.DoActionArr(Value::List({action}), {});
  }
  // How often a sound has been played, this time included: it is part of the play's key.
  int Plays(const std::string& sound) const {
    // Asking plays the sound once more, so the answer is one higher than the plays before it, and
    // a second question would count the first. The number is cut off behind the last character
    // that is no digit: a key ending in "x12" gives 12.
    const std::string key = ground.device.sounds.PlaySound(sound);
    return std::stoi(key.substr(key.find_last_not_of("0123456789") + 1));
  }

  ai::GameWorld mind{fights.world};
};

TEST_F(Play, BlowsAreCountedAndSeen) {
  world::SceneObject* grunt = Call("grunt", 400);
  ASSERT_TRUE(grunt);
  grunt->Hited({.attacker = &hero(), .life = 17});
  Step(3);
  EXPECT_TRUE(Shows("-17"));
  hero().Dispatch(world::WorldEvent::COMBOHIT, 12);
  hero().Dispatch(world::WorldEvent::SCORE, 2480);
  Step(40);
  Save("fight");
  EXPECT_TRUE(Shows("2480"));
  EXPECT_TRUE(Shows("12"));
  EXPECT_FALSE(Shows("-17"));
  // A count of 0 takes the number off the screen, but the result of the fight must keep the best
  // one, 12.
  hero().Dispatch(world::WorldEvent::COMBOHIT, 0);
  Step(6);
  EXPECT_FALSE(Shows("12"));
  EXPECT_EQ(fights.GetFightResult()["maxComboHit"].toInt(), 12);
}

TEST_F(Play, WhatSoundsWarnsOrCheersOnce) {
  Do(Value::Record({{"type", "showTimer"}, {"time", 150}}));
  // Far more than the gauge holds, so it is surely full; the five events after it must still give
  // one sound.
  hero().AddWuShuangValue(1e9);
  for (int i = 0; i < 5; ++i) hero().Dispatch(world::WorldEvent::WUSHUANG_POWER, 1);
  Step(200);
  EXPECT_EQ(Plays("res/sound/timeShow_S.mp3"), 3 + 1) << "one in each of the last seconds";
  EXPECT_EQ(Plays("res/sound/timeShow_L.mp3"), 1 + 1);
  EXPECT_EQ(Plays("wushuangman"), 1 + 1);
}

TEST_F(Play, ASignSaysWhereItGoesOnUnlessHeGoesThere) {
  const auto shows = [this] { return Shows("go"); };
  Step(60);
  EXPECT_FALSE(shows()) << "it doesn't go on";
  constexpr double kFar = 1e9;
  // Begins 600 to the right of the hero and has practically no other bounds, so there is somewhere
  // to go on to.
  hero().AddSceneArea("further", 1, {hero().x() + 600, -kFar, -kFar}, {kFar, kFar, kFar});
  EXPECT_TRUE(Until(shows, 0.05));
  Save("go");
  // Down without up: the key stays held through the 30 frames until the release below.
  driver.app.keys.Send(*std::make_unique<platform::app::KeyEvent>('D'));
  Step(30);
  EXPECT_FALSE(shows()) << "he is on his way";
  driver.app.keys.Send(*std::make_unique<platform::app::KeyEvent>('D', false));
  EXPECT_TRUE(Until(shows, 0.05));
  ASSERT_TRUE(Call("grunt", 300));
  Step(30);
  EXPECT_FALSE(shows()) << "somebody is left";
}

TEST_F(Play, WhoIsAnnouncedStrikesWhenTheSignHasGone) {
  // The captain stands near for over a hundred frames, so the hero gets life enough to outlast
  // him.
  hero().SetMaxLife(1e9);
  hero().SetLife(1e9);
  world::SceneObject* captain = Call("captain", 150);
  ASSERT_TRUE(captain);
  Do(Value::Record({{"type", "bossTips"}}));
  const auto strikes = [&] {
    return captain->action().starts_with("attack") || captain->action().starts_with("K");
  };
  // Looks after every frame, as a blow could begin and end between two distant checks; a failure
  // names its tick.
  for (int tick = 0; tick < 104; ++tick) {
    Step();
    ASSERT_FALSE(strikes()) << tick;
  }
  EXPECT_TRUE(Until(strikes, 0.5));
}

// Whatever he was about, he stands still until the player moves him.
TEST_F(Play, AnyPressTakesTheHeroBack) {
  ASSERT_TRUE(Tap("autoAttack"));
  ASSERT_TRUE(Until([this] { return hero().action() == "fastRun"; }, 0.5));
  driver.Tap(Where::kBeside);
  Step(10);
  // Taken ten frames after the tap, so that what the run still carries him is not counted as
  // moving.
  const world::Vector place = hero().place();
  Step(90);
  EXPECT_EQ(hero().action(), "readySide");
  EXPECT_TRUE(hero().place() == place);
}

// For the scripts of levels.
TEST_F(Play, TheStageTellsWhatTheServerAnswersAndWhatItGives) {
  const auto screen = base::MakeRef<stage::Game>(game, fights);  // it asks the server
  std::vector<Value> told;
  // Both events fill one list, so their order matters: the answer to ask must be told[0] and the
  // returned data told[1].
  for (const char* event : {"PHP_CALLBACK", "FIGHTOVERDATA"}) {
    fights.currentGame()->Listen(event, [&](base::Event& heard) { told.push_back(heard.data); });
  }
  fights.desk.ask(1, Value::Record(), {});
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(told[0]["type"].toInt(), game.configuration.lanCon()["game"]["cbType"].toInt());
  EXPECT_EQ(told[0]["value"]["info"]["actType"].toInt(), 1);
  EXPECT_TRUE(told[0]["value"]["result"].isNumber());
  fights.GiveBackData(Value::Record({{"gameMoney", 40}}));
  ASSERT_EQ(told.size(), 2u);
  EXPECT_EQ(told[1]["gameMoney"].toInt(), 40);
}

TEST_F(Play, ALightWandersOverTheRoofsAndGoesWithTheFight) {
  ASSERT_TRUE(Enter("level4"));
  EXPECT_TRUE(Until([this] { return Shows("drifting light"); }, 0.2));
  Step(30);
  Save("drifting_light");
  // The light must go with the world at once; no frame is stepped before the check.
  fights.world.Empty();
  EXPECT_FALSE(Shows("drifting light"));
}

// Paused, handed to the AI and taken back, fallen, paid for, won: by fingers, whatever the screen.
TEST(Hud, NobodyReadsFileNamesWhileAFightLoads) {
  HudGame test;
  ASSERT_TRUE(test.SignIn());
  std::string told;
  // The former slot is kept and called from the new one, so the bar still works while its texts
  // are gathered. They are joined over the whole loading, and one path anywhere in them fails the
  // test.
  const auto bar = test.game.slots.ShowPct;
  test.game.slots.ShowPct = [&](const core::Loading& loading) {
    told += loading.info + loading.added;
    bar(loading);
  };
  ASSERT_TRUE(test.Enter("level2"));
  EXPECT_EQ(told.find("res/"), told.npos) << told;
}

TEST(Hud, WhatAButtonIsForStandsOnABarAndAllElseIsACaption) {
  HudGame game;
  std::string caption;
  game.fights.desk.caption = [&](const std::string& text) { caption = text; };
  ASSERT_TRUE(game.SignIn());
  ASSERT_TRUE(game.Enter("roofs"));
  game.Step(5);
  const char* line = "点一下跳过去，按住跳更高";
  EXPECT_TRUE(game.Shows(line));
  EXPECT_EQ(caption, "");
  EXPECT_FALSE(game.Shows("autoAttack")) << "it would stand behind the bar";
  // Pausing and going on must not bring the autoAttack button back while the bar is there. Only
  // the next title, which goes to the caption instead, clears the bar and frees the place.
  ASSERT_TRUE(game.Tap("pause"));
  game.Step(40);
  ASSERT_TRUE(game.Tap("goon"));
  EXPECT_FALSE(game.Shows("autoAttack"));
  game.fights.currentGame()->events.DoActionArr(
      base::ParseJson(R"([{"type":"showTitlesEffect","text":"快！"}])"), {});
  EXPECT_EQ(caption, "快！");
  EXPECT_FALSE(game.Shows(line));
  EXPECT_TRUE(game.Shows("autoAttack"));
}

TEST(Hud, PlaysOnEveryScreen) {
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    HudGame game;
    game.driver.Resize(size);
    ASSERT_TRUE(game.SignIn()) << size.width;
    ASSERT_TRUE(game.Enter("level1", Value::Record({{"relife", 3}}))) << size.width;
    ASSERT_TRUE(game.Tap("pause"));
    game.Step(40);
    ASSERT_TRUE(game.Tap("goon")) << size.width;
    game.Step(5);
    ASSERT_TRUE(game.Tap("autoAttack")) << size.width;
    EXPECT_TRUE(game.hero().autoFight());
    // Taps are given as shares of the size, so that they land alike on both screens.
    game.driver.Tap({size.width / 2, size.height / 3});
    EXPECT_FALSE(game.hero().autoFight());
    game.hero().SetDie();
    ASSERT_TRUE(game.Until([&] { return game.Shows("sure"); }, 0.5)) << size.width;
    game.Step(40);
    ASSERT_TRUE(game.Tap("sure")) << size.width;
    EXPECT_EQ(game.hero().life(), 260);
    game.fights.currentGame()->GameOver(true);
    game.fights.GiveBackData(Value::Record({{"win", 1}, {"percent", 86}, {"totalScore", 640}}));
    // The number of pages is left open: it taps at most 30 times, and stops as soon as the fight
    // reports "quit".
    for (int taps = 0; taps < 30 && game.result != "quit"; ++taps) {
      game.Step(30);
      game.driver.Tap({size.width * 0.8, size.height * 0.9});
    }
    EXPECT_EQ(game.result, "quit") << size.width;
  }
}

}  // namespace
