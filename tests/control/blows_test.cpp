// What the hand feels: presses that wait, blows that find their enemy, skills that come late but
// come.
#include <gtest/gtest.h>

#include "control/brawler/game_user_input_device_fight_2d.h"
#include "tests/support/errors.h"
#include "tests/support/fight/hands.h"

namespace {

using control::GameUserInputDeviceFight2D;
using world::WorldEvent;

// The actions that begin, one after another.
struct Played {
  explicit Played(world::SceneObject& hero) {
    scope.Own(hero.Listen(WorldEvent::CHANGE_ACTION, [this](base::Event& event) {
      actions += event.data["newAction"].toText() + " ";
    }));
  }
  base::Scope scope;
  std::string actions;
};

TEST(Blows, BeginWithThePressAndGrowIntoARow) {
  TestHands hands;
  const Played played(*hands.hero);
  hands.Press("attack");
  EXPECT_EQ(played.actions, "attack0 ");  // in the frame of the press
  for (int i = 0; i < 2; ++i) {
    hands.Release();
    hands.Tick(4);
    hands.Press("attack");
  }
  hands.Release();
  hands.Tick(40);
  EXPECT_EQ(played.actions, "attack0 attack1 attack2 readySide ");
}

TEST(Blows, LandOnceWhateverFollowsThem) {
  const char* jumps[] = {R"({"action":"nowhere"})", R"({"action":"attack1","rand":-1})",
                         R"({"action":"attack1","frame":99})",
                         R"({"action":"attack1","frame":2,"endFrame":99})"};
  for (const char* jump : jumps) {
    TestWorld test;
    test.Role(
        "boxer",
        std::string(R"({"readySide":{"frames":4},"attack1":{"frames":4},
        "attack0":{"frames":6,"at":{"2":{"hit_goto":)") +
            jump +
            R"(,"attack_area":[{"x":0,"y":0,"z":-40,"width":90,"height":80,"depth":80}]}}}})");
    const auto boxer = test.Add<world::Monster>("boxer", "boxers", {}, "boxer");
    test.Add<world::Monster>("grunt", "grunts", {50, 0, 0});
    boxer->SetInput(base::MakeRef<control::InputBase>());
    boxer->PlayAction("attack0", {.angle = 0, .force = true, .times = 0});
    test.Tick(60);
    EXPECT_EQ(boxer->hitTimes(), 1) << jump;
    EXPECT_TRUE(boxer->currentData()) << jump << ": nobody could hit him";
  }
}

TEST(Blows, RepeatWhileTheButtonIsHeldAndLeaveNothingBehind) {
  TestHands hands;
  hands.device().ChangeButtonPeriod("attack", 6);
  Played played(*hands.hero);
  hands.Press("attack");
  hands.Tick(50);
  EXPECT_EQ(played.actions, "attack0 attack1 attack2 readySide attack0 attack1 attack2 ");
  hands.Release();
  played.actions.clear();
  hands.Tick(40);
  EXPECT_EQ(played.actions, "readySide ");
}

TEST(Blows, FindTheirEnemy) {
  struct Case {
    std::vector<double> enemies;  // x; the hero looks along +x
    const char* action;
  };
  const Case cases[] = {{{}, "attack0"},        {{149}, "attack0"},     {{150}, "rush"},
                        {{449}, "rush"},        {{450}, "runRush"},     {{750}, "attack0"},
                        {{-15}, "attack0"},     {{-30}, "back"},        {{-700}, "back"},
                        {{100, -50}, "back"},   {{50, -59}, "attack0"}, {{100, -200}, "attack0"},
                        {{300, -300.5}, "rush"}};
  for (const auto& [enemies, action] : cases) {
    TestHands hands;
    for (std::size_t i = 0; i < enemies.size(); ++i) {
      hands.Add("enemy" + std::to_string(i), "monster", {enemies[i], 0, 0});
    }
    double angle = 0;
    EXPECT_EQ(hands.device<GameUserInputDeviceFight2D>().ChooseAttack(angle), action)
        << ::testing::PrintToString(enemies);
  }
}

TEST(Blows, TurnToWhereTheStickPointedAtThePress) {
  TestHands hands;
  hands.Press("attack");
  hands.Release();
  hands.Key('A', true);
  hands.Press("attack");
  hands.Key('A', false);
  hands.Tick(9);
  EXPECT_EQ(hands.hero->action(), "attack1");
  EXPECT_EQ(hands.hero->actionAngle(), 180);
}

TEST(Skills, PressedDuringABlowFollowIt) {
  struct Case {
    const char* button;
    int early;  // ticks before the end of the blow
    const char* action;
  };
  for (const auto& [button, early, action] :
       {Case{"attackK0", 8, "K1"}, Case{"help", 8, "K0"}, Case{"attackK0", 13, "readySide"}}) {
    TestHands hands;
    hands.Press("attack");
    hands.Release();
    hands.Tick(15 - early);
    hands.Press(button);
    hands.Release();
    EXPECT_EQ(hands.hero->action(), "attack0");
    EXPECT_TRUE(hands.captions.empty());  // nothing was taken
    hands.Tick(early);
    EXPECT_EQ(hands.hero->action(), action) << button << " " << early;
  }
}

// What waits for his next action finds that he falls.
TEST(Skills, ThatWaitAreLostWithHim) {
  for (const char* button : {"attackK0", "help"}) {
    for (int ticks = 0; ticks <= 15; ++ticks) {
      TestHands hands;
      int dead = 0;
      const auto listening = hands.hero->Listen(WorldEvent::DIE, [&](base::Event&) { ++dead; });
      hands.Press("attack");
      hands.Release();
      hands.Press(button);
      hands.Release();
      hands.Tick(ticks);
      hands.hero->Hited({.life = hands.hero->life()});
      hands.Tick(20);
      EXPECT_EQ(hands.hero->action(), "die") << button << " " << ticks;
      EXPECT_EQ(dead, 1) << button << " " << ticks;
    }
  }
}

TEST(Skills, KeepTheirChargeWhenTheHeroRefuses) {
  TestHands hands;
  hands.Press("attack");
  hands.Release();
  hands.Press("attackK0");
  hands.Release();
  EXPECT_EQ(hands.hero->skillBufferNow, 300);
  hands.Tick(30);
  hands.Press("attackK0");
  EXPECT_EQ(hands.hero->action(), "K1");
  EXPECT_EQ(hands.hero->skillBufferNow, 0);
}

// A hand asks for the charge by whatever key it is; the AI just strikes.
TEST(Skills, NoKeyPlaysThemWithoutTheirCharge) {
  const struct {
    int key;
    const char *first, *second;
  } cases[] = {{'J', "attack0", "attack0"},
               {'I', "attack0", "attack0"},
               {'U', "K1", "readySide"},
               {platform::app::key::kPad0 + 1, "K1", "readySide"}};
  for (const auto& [key, first, second] : cases) {
    TestHands hands;
    for (const char* action : {first, second}) {
      hands.Key(key, true);
      hands.Key(key, false);
      EXPECT_EQ(hands.hero->action(), action) << key;
      hands.Tick(30);
    }
  }
}

// Holding the button charges six times as fast; a hit ends that until the button is pressed anew.
TEST(Skills, GatherWhileTheButtonOrItsKeyIsHeld) {
  for (const bool byKey : {false, true}) {
    TestHands hands;
    const auto press = [&] { byKey ? hands.Key('U', true) : hands.Press("attackK0"); };
    const auto release = [&] { byKey ? hands.Key('U', false) : hands.Release(); };
    press();
    hands.Tick(42);  // the skill is over; the finger still lies there
    EXPECT_EQ(hands.hero->action(), "readySide");
    EXPECT_NEAR(hands.hero->skillBufferNow, 30, 3);
    release();
    hands.Tick();
    press();
    hands.Tick(17);
    EXPECT_EQ(hands.hero->action(), "gather");
    const double gathering = hands.hero->skillBufferNow;
    hands.Tick(5);
    EXPECT_EQ(hands.hero->skillBufferNow, gathering + 30);
    const auto enemy = hands.Add("enemy", "monster", {50, 0, 0});
    hands.hero->Hited({.attacker = enemy.get(), .life = 1});
    hands.Tick(30);
    EXPECT_EQ(hands.hero->action(), "readySide");
  }
}

TEST(Skills, AssistsAreCountedAskedForOnceAndTellTheirPrice) {
  TestHands hands(TestHands::kBrawler, {.brief = {.assists = {.most = 3, .items = 1}}});
  for (int i = 0; i < 4; ++i) {
    hands.Press("help");
    hands.Release();
    hands.Tick(15);
  }
  EXPECT_EQ(hands.asks, 3);
  EXPECT_EQ(hands.captions, (std::vector<std::string>{"ATTACKK0_TIP3", "ATTACKK0_TIP4",
                                                      "ATTACKK0_TIP5", "YUANZHU_TIP"}));
}

TEST(Skills, TheSpecialModeNeedsItsGauge) {
  TestHands hands;
  hands.device().EnableButton("wushuang");
  hands.hero->wushuangMax = 30;
  hands.Key('7', true);
  EXPECT_EQ(hands.hero->wushuang(), 0);
  EXPECT_TRUE(hands.captions.empty());  // nobody shouts for nothing
  hands.Key('7', false);
  hands.hero->AddWuShuangValue(30);
  hands.Press("wushuang");
  EXPECT_EQ(hands.hero->wushuang(), 1);
}

}  // namespace
