// How a fight ends, in all its kinds.
#include <gtest/gtest.h>

#include "hud/result/fight_result.h"
#include "tests/hud/hud_game.h"
#include "ui/place/sl_window_manager.h"

namespace {

using base::Value;

// Shows the result screen for made-up rewards and checks what it says, how it is hurried and that
// it reports its end once. Reward numbers its prizes from 1, so the eighth has the amount 8, and
// it has names for at most twelve; some of them have no picture. Show hands the reward to a
// FightResult whose callback raises `told`, and Hurry taps until that has happened. `told` is not
// reset by Show, so a test that shows several results sets it to 0 before each.
Value Reward(int win, int prizes) {
  Value prop = Value::Record();
  const char* const names[] = {"EXP", "jinbi", "1", "missing", "../x", "zunshi", "xin2", "icon_ZH",
                               "2",   "3",     "4", "5"};
  for (int i = 0; i < prizes; ++i) prop.Set(names[i], i + 1);
  return Value::Record({{"win", win}, {"percent", 86}, {"totalScore", 9960}, {"score", 4780},
                        {"headPic", "res/nomalRes/atlas/0.png"}, {"prop", prop}});
}

struct Result : testing::Test, HudGame {
  int told = 0;
  base::Ref<hud::FightResult> shown;

  void SetUp() override {
    ASSERT_TRUE(SignIn());
    Step(30);
  }
  void Show(const Value& reward, int fightType) {
    shown = base::MakeRef<hud::FightResult>(maker, reward, world::Ending{.kind = fightType},
                                            base::Callback<>([this] { ++told; }));
  }
  // Taps until it is over; how many it took.
  int Hurry() {
    // Thirty frames pass before each tap, as early taps are not heard. An end at the second tap
    // gives 2; 30 means that it did not end.
    int taps = 0;
    for (; told == 0 && taps < 30; ++taps) {
      Step(30);
      driver.Tap(Where::kBeside);
    }
    return taps;
  }
};

TEST_F(Result, EachKindEndsOnceAndLeavesNothing) {
  const int before = maker.windows->count();
  const auto middle = maker.windows->at(1).as<platform::draw2d::Container>();
  // Nine kinds with three values of win, which bring 0, 2 and 10 prizes.
  for (int kind = 0; kind <= 8; ++kind) {
    for (const int win : {0, 1, 5}) {
      told = 0;
      Show(Reward(win, win * 2), kind);
      EXPECT_LT(Hurry(), 12) << kind << " " << win;
      // Some frames more, so that a second report would be noticed.
      Step(10);
      EXPECT_EQ(told, 1) << kind << " " << win;
      EXPECT_EQ(maker.windows->count(), before);
      EXPECT_EQ(middle->count(), 0) << kind << " " << win;
    }
  }
}

TEST_F(Result, ShowsScorePrizesAndTheNewLevelByItself) {
  Value reward = Reward(1, 12);
  reward.Set("levelUp", Value::Record({{"curLevel", 4}, {"nextLevel", 5}, {"curAttack", 24},
                                       {"nextAttack", 36}}));
  reward.Set("msg", "少挨两下");
  Show(reward, 0);
  Step(20);
  EXPECT_TRUE(driver.app.loop.isWatched()) << "it comes as smoothly as the blows did";
  Step(40);
  EXPECT_TRUE(Shows("通关\n") && Shows("4780\n"));
  ASSERT_TRUE(Until([this] { return Shows("获得奖励"); }, 1.5));
  Step(80);
  Save("twelve_prizes");
  EXPECT_TRUE(Shows("8"));  // the eighth prize; two of the names before it had no picture
  EXPECT_TRUE(Shows("少挨两下"));
  // No tap is given in this test: the pages must turn by themselves. The screen counts levels one
  // higher than the record, so nextLevel 5 reads LV6.
  ASSERT_TRUE(Until([this] { return Shows("LV6"); }, 1));
  EXPECT_FALSE(Shows("少挨两下")) << "it went with the grade";
  ASSERT_TRUE(Until([this] { return told == 1; }, 1));
  EXPECT_FALSE(driver.app.loop.isWatched());
}

TEST_F(Result, HearsNoThumbThatStillStrikesAndWaitsForWhoIsAway) {
  Show(Reward(1, 3), 0);
  // Eight taps, at frames 3 to 24, come too early and must not hurry the numbers.
  for (int frames = 0; frames < 24; frames += 3) {
    Step(3);
    driver.Tap(Where::kBeside);
  }
  EXPECT_FALSE(Shows("9960")) << "its numbers come one after another";
  driver.app.lifecycle.SetMinimised(true);
  // However long the player is away, nothing may go on; one frame after his return a single tap
  // brings the whole score.
  Step(3000);
  EXPECT_FALSE(Shows("9960"));
  driver.app.lifecycle.SetMinimised(false);
  Step(1);
  driver.Tap(Where::kBeside);
  Step(1);
  EXPECT_TRUE(Shows("9960"));
}

TEST_F(Result, ALostFightSaysHowToWinTheNextOne) {
  Value reward = Reward(0, 0);
  reward.Set("msg", "强化一次衣服，再来就更稳");
  Show(reward, 0);
  Step(30);
  Save("lost");
  EXPECT_TRUE(Shows("强化一次衣服") && Shows("再来就更稳"));
  EXPECT_FALSE(Shows("9960\n"));
  EXPECT_LE(Hurry(), 2);
  // Also where there are no grades.
  for (const int kind : {3, 4, 7, 8}) {
    told = 0;
    Show(reward, kind);
    EXPECT_TRUE(Until([this] { return Shows("9960") || Shows("时间到啦~~~"); }, 0.5)) << kind;
    EXPECT_TRUE(Shows(reward["msg"].toText())) << kind;
    Step(20);
    Save("lost_" + std::to_string(kind));
    Hurry();
  }
}

// Other servers say more, and give something to losers, too.
TEST_F(Result, WhatALoserIsGivenTakesThePlaceOfTheAdvice) {
  Value reward = Reward(0, 7);
  reward.Set(
      "msg",
      "先去强化衣服和技能，再把体力用在前面几关的练习上，等到你的等级够高了，再来挑战这里的首领吧");
  Show(reward, 0);
  Step(40);
  Save("lost_long");
  EXPECT_TRUE(Shows(reward["msg"].toText()));
  // One tap leads from the advice to the prizes, which then stand in its place.
  driver.Tap(Where::kBeside);
  Step(60);
  Save("lost_prizes");
  EXPECT_TRUE(Shows("获得奖励"));
  EXPECT_FALSE(Shows(reward["msg"].toText()));
}

TEST_F(Result, AWinnerReadsAllThatIsSaidToHim) {
  Value reward = Reward(1, 3);
  // Said twice to make a text too long for one short line; its area must still lie between 0 and
  // 1136 across.
  const std::string sentence = "今晚八点在天台有一场只为赢家准备的夜宵聚会，带上你的拳套和好朋友，";
  reward.Set("msg", sentence + sentence + "不见不散");
  Show(reward, 0);
  Step(90);
  Save("won_long");
  const auto found = driver.Find(reward["msg"].toText());
  ASSERT_FALSE(found.empty());
  const auto& area = found.front().area;
  EXPECT_GE(area.x, 0);
  EXPECT_LE(area.x + area.width, 1136);
}

TEST_F(Result, ScoresMayHaveAnyName) {
  Value texts = game.configuration.lanCon();
  if (!texts["fightScore"].isRecord()) texts.Set("fightScore", Value::Record());
  // Writes through a copy of the handle, and counts on copies sharing their record: otherwise the
  // new label would not reach the configuration.
  Value(texts["fightScore"]).Set("score", "main run @ noon");
  Show(Reward(1, 0), 0);
  Step(90);
  EXPECT_TRUE(Shows("main run @ noon\n"));
}

TEST_F(Result, WhoLeftOnPurposeGetsNoAdvice) {
  Value reward = Reward(0, 0);
  reward.Set("msg", "强化一次衣服，再来就更稳");
  // The same reward as for a lost fight but for this mark, which alone must silence the advice.
  reward.Set("pauseQuit", 1);
  Show(reward, 0);
  Step(30);
  EXPECT_FALSE(Shows("强化一次衣服"));
}

TEST_F(Result, ARecordThatIsMissingShowsNothing) {
  // With an empty value the end is not reported, neither after 60 frames nor on Release.
  Show({}, 0);
  Step(60);
  EXPECT_EQ(told, 0);
  shown->Release();
  EXPECT_EQ(told, 0);
}

}  // namespace
