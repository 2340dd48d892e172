// Fights of the AI on a plain, and what it makes of bad characters.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "ai/role/acd_role.h"
#include "base/codec/json.h"
#include "tests/support/errors.h"
#include "tests/support/fight/plain_fight.h"

namespace ai {
namespace {

using base::ParseJson;
using base::Value;

// A character without combos of its own, for tests that care about moving and striking in general.
Value Brave() {
  return ParseJson(R"({"ver":"1.4","charNum":1,"char0":{"reactionRate":0.8,"bravery":0.8,
      "reckless":0.1,"maxEnergy":100,"energyRate":1}})");
}

// Where everybody stands and how much life he has left, as one text.
std::string Fight(std::uint64_t seed, int ticks) {
  // The seed is all that may differ between two calls with the same number of ticks.
  PlainFight fight(seed);
  fight.Add("hero", "master", {0, 0, 0}, Brave()).life = 300;
  for (int i = 0; i < 5; ++i) {
    // They stand in a slanting row, from m0 at x 200, z -80 to m4 at x 440, z 80.
    fight.Add(fmt::format("m{}", i), "monster", {200.0 + 60 * i, 0, 40.0 * i - 80}, Brave());
  }
  // Comes after everybody is added and before the first tick, as in all tests here.
  fight.control.reset();
  for (int i = 0; i < ticks; ++i) fight.Tick();
  std::string text;
  for (const auto& f : fight.fighters) {
    text += fmt::format("{} {:.3f} {:.3f} {}; ", f.tag, f.place.x, f.place.z, f.life);
  }
  return text;
}

TEST(FightAiTest, TheSameSeedGivesTheSameFight) {
  const std::string once = Fight(7, 900);
  // The second run happens in the same process, so anything that one fight leaves behind for the
  // next would show as well.
  EXPECT_EQ(Fight(7, 900), once);
  // Without this a fight that ignores its seed would pass.
  EXPECT_NE(Fight(8, 900), once);
  // The hero begins at x 0; if his entry still began like this, he would not have moved and the
  // comparison would say little.
  EXPECT_EQ(Fight(7, 900).find("hero 0.000"), std::string::npos);
}

TEST(FightAiTest, NobodyIsAnEnemyBeforeTheFirstSecondIsOver) {
  PlainFight fight;
  fight.Add("hero", "master", {0, 0, 0}, {});
  fight.Add("m", "monster", {100, 0, 0}, Brave());
  fight.control.reset();
  // Thirty ticks are one second. The lock has to come exactly with the 31st, neither sooner nor
  // later.
  for (int i = 0; i < 30; ++i) {
    fight.Tick();
    EXPECT_EQ(fight.control.group().getArcadeRole("m")->enemyLockOn, nullptr) << i;
  }
  fight.Tick();
  // The hero is asked for by "master" and not by his tag; both kinds of name lead to a role.
  EXPECT_EQ(fight.control.group().getArcadeRole("m")->enemyLockOn,
            fight.control.group().getArcadeRole("master"));
}

TEST(FightAiTest, OpponentsComeStrikeAndKeepBusy) {
  PlainFight fight(3);
  // The reference is used after six more fighters were added, so the container must not move its
  // elements when it grows.
  auto& hero = fight.Add("hero", "master", {0, 0, 0}, {});
  for (int i = 0; i < 6; ++i) {
    fight.Add(fmt::format("m{}", i), "monster", {300.0 + 50 * i, 0, 30.0 * i - 90}, Brave());
  }
  fight.control.reset();
  // Counts for how many ticks on end each one has just stood. Index 0 is the hero, who was added
  // first; the loops leave him out by starting at 1.
  std::vector<int> idle(fight.fighters.size());
  int longest = 0, crowded = 0;
  for (int tick = 0; tick < 3000; ++tick) {
    // Filled up again on each tick, so that he outlasts the fight and there is somebody to strike
    // all the time.
    hero.life = 1000;
    fight.Tick();
    for (std::size_t i = 1; i < fight.fighters.size(); ++i) {
      idle[i] = fight.fighters[i].action == "readySide" ? idle[i] + 1 : 0;
      longest = std::max(longest, idle[i]);
      for (std::size_t k = 1; k < i; ++k) {
        // Adds 1 for each pair closer than 30. As k stays below i, a pair is counted once.
        crowded += (fight.fighters[i].place - fight.fighters[k].place).length() < 30;
      }
    }
  }
  for (std::size_t i = 1; i < fight.fighters.size(); ++i) {
    EXPECT_GT(fight.fighters[i].blows, 2) << i;
  }
  EXPECT_LT(longest, 300);             // ten seconds
  // Six opponents make 15 pairs, so 3000 ticks give 45000 chances to stand too close; less than a
  // tenth of them, 4500, may be used.
  EXPECT_LT(crowded, 3000 * 15 / 10);  // of all pairs and ticks
}

TEST(FightAiTest, WhoIsOutsideOfHisAreaFindsBack) {
  // Many seeds, because a way back that depends on luck could work with a single one.
  for (int seed = 1; seed <= 20; ++seed) {
    PlainFight fight(seed);
    auto& walker = fight.Add("m", "monster", {-380, 0, -200}, Brave());
    // It reaches from x 250 to 330 and from z -40 to 40, so its middle is the point 290, 0, 0 that
    // is measured against below. He starts about 700 away from there.
    walker.areas = {{250, -40, 80, 80}};
    fight.control.reset();
    for (int i = 0; i < 1500; ++i) fight.Tick();
    EXPECT_LT((walker.place - ai::Point{290, 0, 0}).length(), 150) << seed;
  }
}

TEST(FightAiTest, ACombosStepsPlayOnTheirTicksAndAnnounceTheBlow) {
  PlainFight fight;
  fight.Add("hero", "master", {0, 0, 0}, {});
  // The combo costs all the energy there is, 50 of 50, so it can be played once. Its steps: the
  // mark at 0, the key "c" at 5, the end at 6.
  fight.Add("m", "monster", {100, 0, 0}, ParseJson(R"({"ver":"1.4","charNum":1,"char0":{
      "maxEnergy":50,"actCombineGroup":{"actCombineNum":1,"actCombine0":{"costEnergy":50,"ctrlNum":3,
      "term":{"termNum":1,"term0":{"type":"enemyExist"}},
      "ctrl0":{"delay":0,"mark":{"type":"skillType1","action":"K1"}},
      "ctrl1":{"delay":5,"c":1},"ctrl2":{"delay":6,"end":1}}}}})"));
  fight.control.reset();
  int announced = 0, pressed = 0;
  // Ends with the first press, so pressed keeps the tick of that one.
  for (int tick = 1; tick < 200 && pressed == 0; ++tick) {
    fight.Tick();
    if (fight.marks.size() == 1 && announced == 0) announced = tick;
    for (const auto& button : fight.fighters[1].keys.buttons) {
      if (button.name == "c" && button.key.isPressed) pressed = tick;
    }
  }
  // The combo asks for an enemy, and there is none during the first 30 ticks.
  EXPECT_GT(announced, 30);
  // Delays count from the start of the combo: a mark on tick 40 means a press on tick 45.
  EXPECT_EQ(pressed, announced + 5);
  for (int i = 0; i < 200; ++i) fight.Tick();
  EXPECT_EQ(fight.marks.size(), 1u);  // there is no energy for another one
}

// Who is struck out of his combo threatens nobody any more.
TEST(FightAiTest, ABlowThatIsDroppedTakesItsMarkBack) {
  PlainFight fight;
  fight.Add("hero", "master", {0, 0, 0}, {});
  // The combo would take back its mark by itself, but only at step 50. The test looks long before
  // that, so a second mark can only come from the dropped blow.
  auto& m = fight.Add("m", "monster", {100, 0, 0}, ParseJson(R"({"ver":"1.4","charNum":1,"char0":{
      "maxEnergy":50,"actCombineGroup":{"actCombineNum":1,"actCombine0":{"costEnergy":50,"ctrlNum":3,
      "term":{"termNum":1,"term0":{"type":"enemyExist"}},
      "ctrl0":{"delay":0,"mark":{"type":"skillType1","action":"K1"}},
      "ctrl1":{"delay":50,"mark":{"type":"over","hide":1}},"ctrl2":{"delay":60,"end":1}}}}})"));
  fight.control.reset();
  for (int tick = 0; tick < 200 && fight.marks.empty(); ++tick) fight.Tick();
  ASSERT_EQ(fight.marks.size(), 1u);
  // Puts him into the clip of somebody who is hit, from its beginning, without a real blow.
  m.action = "hit";
  m.clock = 0;
  for (int tick = 0; tick < 3; ++tick) fight.Tick();
  // An assertion that stops the test, since the next line reads the second mark.
  ASSERT_EQ(fight.marks.size(), 2u);
  EXPECT_EQ(fight.marks[1]["hide"].toInt(), 1);
}

TEST(FightAiTest, WhatCannotBeReadIsToldOnceAndCostsOnlyItsFighter) {
  // No characters at all, a version that is a number and not a text, far too many characters, and
  // a script that never returns. The last one would hang the test if nothing cut it off.
  const struct {
    const char* character;
    const char* fault;
  } cases[] = {
      {R"({"ver":"1.4"})", "性格数量为0"},
      {R"({"ver":1.4,"charNum":1})", "版本出错啦"},
      {R"({"ver":"1.4","charNum":100000})", "charNum is 100000"},
      {R"({"ver":"1.4","charNum":1,"char0":{"ctrlMode":"customScript","custScriptCName":"A",
          "custScriptFName":"run","custScriptStr":"class A {function run(tag) {while(true){}}}"}})",
       "A is not called again"},
  };
  for (const auto& [character, fault] : cases) {
    PlainFight fight;
    fight.Add("hero", "master", {0, 0, 0}, {});
    fight.Add("bad", "monster", {100, 0, 0}, ParseJson(character));
    // Added behind the bad one, so that a fault which ends the whole round would keep him from
    // acting.
    auto& good = fight.Add("good", "monster", {120, 0, 60}, Brave());
    fight.control.reset();
    // Stands before the first tick, as that is when the faults come up.
    ReportedErrors errors;
    for (int i = 0; i < 600; ++i) fight.Tick();
    // One report in 600 ticks: the fault must not be told again on every tick.
    ASSERT_EQ(errors.texts.size(), 1u) << character;
    EXPECT_NE(errors.texts[0].find(fault), std::string::npos) << errors.texts[0];
    EXPECT_GT(good.blows, 0);
  }
}

TEST(FightAiTest, AScriptKeepsNothingInTheRecordsThatAllOfItsCharacterShare) {
  // The script counts up a field of its parameter, which comes from this very record.
  const Value character = ParseJson(R"({"ver":"1.4","charNum":1,"char0":{
      "ctrlMode":"customScript","custScriptCName":"A","custScriptFName":"run",
      "custScriptPList":[{"runs":0}],"custScriptStr":"class A {function run(tag,p) {p.runs++;}}"}})");
  PlainFight fight;
  fight.Add("m", "monster", {0, 0, 0}, character);
  fight.control.reset();
  for (int i = 0; i < 5; ++i) fight.Tick();
  // Still 0 after five ticks, so the script was given a copy. Otherwise all fighters with this
  // character would share one counter.
  EXPECT_EQ(character["char0"]["custScriptPList"][0]["runs"].toInt(), 0);
}

TEST(FightAiTest, FightersMayVanishAndStagesBeginAnew) {
  PlainFight fight(5);
  fight.Add("hero", "master", {0, 0, 0}, Brave());
  for (int i = 0; i < 4; ++i)
    fight.Add(fmt::format("m{}", i), "monster", {150, 0, 40.0 * i}, Brave());
  for (int stage = 0; stage < 3; ++stage) {
    fight.control.reset();
    for (int i = 0; i < 300; ++i) {
      // Takes away the eldest on ticks 49, 99 and so on, as long as more than two are left. The
      // first stage goes from five to two; the later ones start with three and lose one.
      if (i % 50 == 49 && fight.fighters.size() > 2) fight.fighters.erase(fight.fighters.begin());
      fight.Tick();
    }
    // Added when the stage is over, so he takes part from the next reset on.
    fight.Add(fmt::format("n{}", stage), "master", {0, 0, 0}, Brave());
  }
  // The one added after the last stage has seen neither a reset nor a tick: there are three
  // fighters, and the group knows two.
  EXPECT_EQ(fight.control.group().getArcadeRoleGroup().size(), fight.fighters.size() - 1);
}

}  // namespace
}  // namespace ai
