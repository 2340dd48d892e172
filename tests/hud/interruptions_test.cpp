// What comes between the player and his fight: a pause, a fall, and the way out.
#include <gtest/gtest.h>

#include "core/actions/back_key.h"
#include "tests/hud/hud_game.h"

namespace {

using base::Value;

// Interrupts a fight by falls, pauses, messages and incoming calls, and checks whether it stands
// still, goes on or ends. The fixture only signs in; each test enters its own stage. Fall kills
// the hero and waits for the offer to stand up, whose price comes from Costs. The outcome is read
// from result, which stays "enter" while the fight is open, and payments are counted in asked.
struct Interruptions : testing::Test, HudGame {
  void SetUp() override { ASSERT_TRUE(SignIn()); }

  bool Fall() {
    hero().SetDie();
    // Also true when the fight ended without an offer, so a caller who needs to know which of the
    // two happened has to look at result.
    const bool isOffered = Until([this] { return Shows("sure") || result != "enter"; }, 0.5);
    Step(40);  // it opens
    return isOffered;
  }
  // Three revivals are allowed; the first costs one coin, the second two.
  Value Costs() { return Value::Record({{"relife", 3}, {"relifeCost", Value::List({1, 2})}}); }
};

TEST_F(Interruptions, AFallenHeroStandsUpForCoinsAndThenForDiamonds) {
  ASSERT_TRUE(Enter("level1", Costs()));
  ASSERT_TRUE(Fall());
  Save("revive");
  EXPECT_TRUE(Shows("num"));
  EXPECT_FALSE(Shows("cost"));
  EXPECT_TRUE(Shows("1复活币，即刻满血继续战斗！"));
  ASSERT_TRUE(Tap("sure"));
  EXPECT_EQ(hero().life(), 260);
  EXPECT_EQ(asked, std::vector<int>{0});
  EXPECT_EQ(result, "enter");

  // One coin is left, two are asked for: never a mixture.
  ASSERT_TRUE(Fall());
  Save("revive_diamonds");
  EXPECT_FALSE(Shows("num"));
  EXPECT_TRUE(Shows("20") && Shows("20钻石，即刻满血继续战斗！"));
  ASSERT_TRUE(Tap("sure"));
  EXPECT_EQ(asked.size(), 2u);

  ASSERT_TRUE(Fall());
  ASSERT_TRUE(Tap("cancel"));
  ASSERT_TRUE(Until([this] { return result == "faled"; }));
  // The refused third fall counts as a death as well, while asked stays at two because nothing was
  // bought for it.
  EXPECT_EQ(fights.GetFightResult()["dieTime"].toInt(), 3);
  EXPECT_EQ(asked.size(), 2u);
}

// Help that was called in the middle of a blow waits for his next action: that is his fall.
TEST_F(Interruptions, WhoIsBeatenWhileHelpWaitsFallsAllTheSame) {
  // The two keys come four steps apart, and the blow falls 0, 4 or 8 steps after the second, to
  // catch the waiting help at different moments.
  for (const int ticks : {0, 4, 8}) {
    ASSERT_TRUE(Enter("level1", Costs()));
    Step(30);
    driver.Key('I');
    Step(4);
    driver.Key('O');
    Step(ticks);
    // A blow of exactly the life he has left, so he falls through the ordinary way of being hit
    // and not through SetDie.
    hero().Hited({.life = hero().life()});
    EXPECT_TRUE(Until([this] { return Shows("sure"); }, 0.2)) << ticks;
    hero().ChangeLife(100);
    EXPECT_EQ(hero().life(), 0) << "he lies there until the player has decided";
  }
}

// The offer comes up where the skill's button lies, and he still strikes.
TEST_F(Interruptions, NobodyPaysForAnOfferThatHeHasNotRead) {
  ASSERT_TRUE(Enter("level1", Costs()));
  ASSERT_TRUE(Fall());
  // The button's place is noted from a first fall, because later the taps must land there before
  // the offer has come up.
  const auto sure = where.Is("sure");
  ASSERT_TRUE(sure);
  ASSERT_TRUE(Tap("cancel"));
  const auto strike = [&](int frames) {
    for (; frames > 0; frames -= 5) {
      driver.Tap(*sure);
      Step(5);
    }
  };
  // Ten taps in 50 steps while the offer opens must buy nothing. Then either 20 quiet steps and a
  // single tap, or twelve more taps without a break; both ways must pay once and not more.
  for (const int pause : {20, 0}) {
    asked.clear();
    ASSERT_TRUE(Enter("level1", Costs()));
    hero().SetDie();
    strike(50);
    EXPECT_TRUE(asked.empty());
    EXPECT_TRUE(Shows("sure"));
    Step(pause);
    strike(pause > 0 ? 5 : 60);  // he has waited, or goes on where it can be read
    EXPECT_EQ(asked.size(), 1u) << pause;
  }
}

TEST_F(Interruptions, ACallOpensThePauseAndClosesNone) {
  auto& life = driver.app.lifecycle;
  Begin("level1");
  life.SetMinimised(true);  // while it still loads
  ASSERT_TRUE(Begins());
  // A reference, so it always gives the current frame. The copies named before are what it is
  // compared with.
  const int& tick = fights.world.scene.currentFrame;
  for (int calls = 0; calls < 2; ++calls) {
    Step(60);
    const int before = tick;
    // Coming back does not resume the fight, and a second call with the pause already open does
    // not close it. Only the button lets the frames run again.
    life.SetMinimised(false);
    Step(20);
    life.SetMinimised(true);
    Step(20);
    life.SetMinimised(false);
    EXPECT_EQ(tick, before);
    ASSERT_TRUE(Tap("goon"));
    Step(10);
    EXPECT_GT(tick, before);
    life.SetMinimised(true);
  }
}

TEST_F(Interruptions, WithoutAPriceNobodyPaysForCoinsThatHeLacks) {
  // Takes the price out of the game's own table. With 99 coins asked for and no price to turn them
  // into diamonds, there is nothing to offer and the fall ends the fight.
  Value coin = game.tables.item("prop535");
  coin.Remove("buyPrice");
  Value costs = Costs();
  costs.Set("relifeCost", Value::List({99}));
  ASSERT_TRUE(Enter("level1", costs));
  Fall();
  EXPECT_EQ(result, "faled");
}

TEST_F(Interruptions, TheOfferLapsesButNotInAPause) {
  ASSERT_TRUE(Enter("level1", Costs()));
  ASSERT_TRUE(Fall());
  fights.currentGame()->BackKeyStop();
  // Longer than the offer lasts in a running fight: 330 steps are enough below. So the time spent
  // in the pause is not counted.
  Step(400);
  EXPECT_EQ(result, "enter");
  ASSERT_TRUE(Tap("goon"));
  EXPECT_TRUE(Shows("sure"));
  Step(330);
  EXPECT_EQ(result, "faled");
  EXPECT_FALSE(Shows("sure"));
}

TEST_F(Interruptions, WhoMayNotStandUpIsDeadAtOnce) {
  // No revival allowed at all, or one that costs more than the player can pay. The first fight,
  // tried last, offers none either.
  const Value cases[] = {Value::Record({{"relife", 0}}),
                         Value::Record({{"relife", 3}, {"relifeCost", Value::List({99})}})};
  const auto falls = [this] {
    Fall();
    EXPECT_EQ(result, "faled");
    fights.world.Empty();
  };
  for (const Value& more : cases) {
    ASSERT_TRUE(Enter("level1", more));
    falls();
  }
  Begin(stage::FirstFight(game));
  ASSERT_TRUE(Begins());
  falls();
}

TEST_F(Interruptions, TheFightStandsStillUntilThePlayerHasDecided) {
  ASSERT_TRUE(Enter("level1"));
  // The second press comes before the sheet has opened, and must still be taken as closing it.
  for (int taps = 0; taps < 2; ++taps) game.backKey.Exit(true);
  Step(60);
  EXPECT_FALSE(Shows("goon")) << "he went on before the sheet had come";
  ASSERT_TRUE(Tap("pause"));
  Step(60);
  Save("pause");
  const int& tick = fights.world.scene.currentFrame;
  const int before = tick;
  Step(10);
  EXPECT_EQ(tick, before);
  ASSERT_TRUE(Tap("goon"));
  Step(10);
  EXPECT_GT(tick, before);

  // The back key opens the pause, and closes it.
  for (const bool stands : {true, false}) {
    game.backKey.Exit(true);
    Step(60);
    const int now = tick;
    Step(10);
    EXPECT_EQ(tick == now, stands);
  }

  ASSERT_TRUE(Tap("autoAttack"));
  game.backKey.Exit(true);
  Step(40);
  ASSERT_TRUE(Tap("withdraw"));  // the first tap counts, whoever fights
  EXPECT_EQ(message(), "你确定要退出本关卡吗？");
  Step(40);
  // Refusing leads back into the fight, not to the pause sheet, so the pause has to be opened
  // again before the second try.
  ASSERT_TRUE(Tap("btn_r"));  // no
  Step(40);
  EXPECT_EQ(result, "enter");
  EXPECT_FALSE(Shows("goon"));

  game.backKey.Exit(true);
  Step(40);
  ASSERT_TRUE(Tap("withdraw"));
  Step(40);
  ASSERT_TRUE(Tap("btn_y"));
  EXPECT_EQ(result, "faled");
  EXPECT_EQ(fights.GetFightResult()["pauseQuit"].toInt(), 1);
}

TEST_F(Interruptions, ThePauseLeadsOutWhereverAScriptHasSentSomebody) {
  ASSERT_TRUE(Enter("level1"));
  for (const auto& placed : fights.currentGame()->placements.all()) {
    auto* fighter = placed->displayObj ? placed->displayObj->AsSceneObject() : nullptr;
    if (!fighter) continue;
    fighter->Hited({.attacker = &hero(), .life = 1});  // his life shows over his head
    // An absurd speed carries the fighter, with the life bar over his head, extremely far away.
    // The pause must still open and its button still be found and tapped.
    fighter->SetProperty("speedFactor", -1'000'000'000);
    fighter->MoveTo({400, 0, 0}, {.forceAction = true});
  }
  Step(30);
  Save("far_away");
  ASSERT_TRUE(Tap("pause"));
  Step(60);
  Save("far_away_pause");
  EXPECT_TRUE(Tap("goon"));
}

TEST_F(Interruptions, AMessageOverTheFightStopsIt) {
  ASSERT_TRUE(Enter("level1"));
  game.AddMsg("明天有风。");
  game.AddMsg("后天有雨。");
  Step(40);
  Save("message");
  const int& tick = fights.world.scene.currentFrame;
  // Two messages wait in line. Closing the first shows the second, and the fight must stand still
  // until both are gone.
  for (int messages = 0; messages < 2; ++messages) {
    const int before = tick;
    Step(20);
    EXPECT_EQ(tick, before);
    driver.Tap({568, 620});
    Step(40);
  }
  const int before = tick;
  Step(10);
  EXPECT_GT(tick, before);
  EXPECT_TRUE(Shows("pause"));
}

TEST_F(Interruptions, TheFirstOutcomeStands) {
  ASSERT_TRUE(Enter("level1", Costs()));
  // The win comes first. The pause and the death after it must neither open their sheets nor turn
  // the result.
  fights.currentGame()->GameOver(true);
  Tap("pause");
  hero().SetDie();
  Step(20);
  EXPECT_EQ(result, "wid");
  EXPECT_FALSE(Shows("goon"));
  EXPECT_FALSE(Shows("sure"));
  EXPECT_TRUE(fights.currentGame()->win);
}

TEST_F(Interruptions, AFightMayBeLeftAtAnyMoment) {
  const int before = CountOverlays();
  // Leaves the stage at moments from the very start up to 220 steps later. Whatever had been laid
  // over the fight by then has to be gone two steps after the world is emptied.
  for (const int frames : {0, 3, 12, 30, 60, 100, 150, 220}) {
    Begin("level3", Value::Record({{"gameType", 3}}));  // with a banner
    Step(frames);
    fights.world.Empty();
    Step(2);
    EXPECT_EQ(CountOverlays(), before) << frames;
  }
}

}  // namespace
