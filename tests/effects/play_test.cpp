// Lists of effect records, as fights play them.
#include <gtest/gtest.h>

#include "effects/effect_manager.h"
#include "effects/kinds.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"
#include "world/resources/role_descriptor.h"
#include "writing/role/triggers.h"

namespace {

using base::ParseJson;
using base::Value;

// Members are built in the order they stand, so test, heard and trembled exist before effects,
// which takes its world and random from test and whose callbacks write into the other two. The
// callbacks hold this, so a copied Feel would still write into the first one.
struct Feel {
  Feel() { FailOnErrors(); }
  // Parses the records anew at each call, so two calls with one text still hand over two different
  // Values. ABlowThatMeetsSeveralSoundsOnce needs the same Value and goes round this helper.
  void Play(std::string_view records, base::Host* source = nullptr,
            const world::EffectContext& context = {}) {
    effects.Play(ParseJson(records), context, source);
  }

  TestWorld test;
  std::string heard;
  std::vector<double> trembled;
  effects::EffectManager effects{
      {.world = test.world,
       .random = test.random,
       .PlaySound = [this](const std::string& source,
                           double volume) { heard += source + " " + Value(volume).toText() + ","; },
       .Vibrate = [this](double ms) { trembled.push_back(ms); }}};
};

TEST(Effects, AreKnownByEachNameThatARoleMayWrite) {
  using world::Trigger;
  // Runs over the table that roles are written by, so a kind added there and known neither to the
  // fight nor to the effects fails here under its own id.
  for (const base::FieldTable* kind : writing::TriggerTable().kinds) {
    const std::string_view id = kind->title.name;
    const world::TriggerList read(Value::List({Value::Record({{"id", id}})}));
    // A record that is sorted as anything but Effect belongs to the fight itself, and KindOf need
    // not know it.
    const bool isOfTheFight = read.records[0].kind != Trigger::Kind::Effect;
    EXPECT_TRUE(isOfTheFight || effects::KindOf(id)) << id;
  }
}

TEST(Effects, PlayWhatTheirGatesLetThrough) {
  Feel feel;
  const auto hero = feel.test.Add("hero", "master", {});
  const auto grunt = feel.test.Add("grunt", "monster", {500, 0, 0});
  feel.test.world.master = hero;
  // Two of the seven records are heard. The unknown id makes no sound, rand -1 lets nothing
  // through, the hero does not meet the condition, and the path with ".." is not played. Of b and
  // c only b has a weight, so it is drawn for certain, with the record's 0.5; a names no volume
  // and gets 1.
  feel.Play(R"([{"id":"sound","className":"a"}, {"id":"nobody knows"}, {"id":"vibration"},
                {"id":"sound","className":"never","rand":-1},
                {"id":"sound","className":"held","condition":[{"attri":"direct","op":"==","value":1}]},
                {"id":"sound","className":{"b":1,"c":0},"volume":0.5},
                {"id":"sound","className":"../escape"}])", hero.get());
  EXPECT_EQ(feel.heard, "a 1,b 0.5,");
}

TEST(Effects, OneThatFailsIsReportedAndTheOthersPlay) {
  Feel feel;
  // Gathers the reported texts, so that the expected failure can be compared word for word below.
  const ReportedErrors errors;
  feel.Play(R"([{"id":"stelviIMG","type":"hongxue"}, {"id":"sound","className":"a"}])");
  EXPECT_EQ(errors.texts, std::vector<std::string>{"effect stelviIMG: 参数错误"});
  EXPECT_EQ(feel.heard, "a 1,");
}

TEST(Effects, SoundsAreDrawnByTheirWeights) {
  Feel feel;
  for (int i = 0; i < 400; ++i) {
    // A plain number is a weight and leaves the volume to the record, 0.8; the long form brings
    // its own, 0.5.
    feel.Play(R"([{"id":"sound","className":{"often":3,"seldom":{"weight":1,"volume":0.5}},
                   "volume":0.8}])");
  }
  int often = 0;
  // The step past each hit keeps the search from finding the same one for ever; npos ends it.
  for (std::size_t at = 0; (at = feel.heard.find("often 0.8", at)) != feel.heard.npos; ++at) ++often;
  // Weights 3 and 1 make 400 * 3/4 = 300. The standard deviation is the root of 400 * 0.75 * 0.25,
  // about 8.7, so 40 leaves more than four of them to chance.
  EXPECT_NEAR(often, 300, 40);
  EXPECT_NE(feel.heard.find("seldom 0.5"), feel.heard.npos);
}

TEST(Effects, ABlowThatMeetsSeveralSoundsOnce) {
  Feel feel;
  // One Value for the whole test. What is held back is a repetition of these records within a
  // tick, not of a sound's name: the 400 draws of the test before, each parsed anew, sound without
  // a tick between them.
  const Value blow = ParseJson(R"([{"id":"sound","className":"a"},{"id":"sound","className":"b"}])");
  for (int tick = 0; tick < 2; ++tick) {
    for (int enemy = 0; enemy < 3; ++enemy) feel.effects.Play(blow, {}, nullptr);
    feel.test.Tick();
  }
  // Three enemies in each of two ticks give six calls, but each tick is heard once: a and b, then
  // a and b again.
  EXPECT_EQ(feel.heard, "a 1,b 1,a 1,b 1,");
}

TEST(Effects, AStopLeavesOutItsTicksAndNothingElse) {
  Feel feel;
  auto& scene = feel.test.world.scene;
  // Tells how many of the asked ticks the scene really counted; those of a stop or a pause are
  // missing from the difference.
  const auto ticksOf = [&](int frames) {
    const int before = scene.currentFrame;
    feel.test.Tick(frames);
    return scene.currentFrame - before;
  };
  bool isStruck = false;
  const auto strike = scene.Listen(world::WorldEvent::ENTER_FRAME, [&](base::Event&) {
    // The exchange lets only the first frame strike. Without it each later frame that runs would
    // begin another stop.
    if (!std::exchange(isStruck, true)) feel.Play(R"([{"id":"time","duration":3}])");
  });
  // The first frame runs and strikes, the next three are left out and six more follow: 10 - 3 = 7.
  EXPECT_EQ(ticksOf(10), 7);
  feel.Play(R"([{"id":"time","duration":2}])");
  scene.Pause();
  // The stop of 2 is over well within these ten ticks, yet the scene stands until Restore.
  EXPECT_EQ(ticksOf(10), 0) << "its end does not end a pause";
  scene.Restore();
  feel.Play(R"([{"id":"time","duration":100}])");
  // The stop of 100 would swallow the three ticks below if Release did not end it.
  feel.effects.Release();
  EXPECT_EQ(ticksOf(3), 3) << "it ends with the stage";
}

TEST(Effects, SlowMotionGivesWayToTheSpecialMode) {
  Feel feel;
  // A reference, so that each check reads the rate as it is then.
  const double& rate = feel.test.world.globalFrameRate;
  feel.Play(R"([{"id":"motion","frameRate":15,"duration":30}])");
  EXPECT_EQ(rate, 0.5);
  // The duration of 30 passes at half speed: after 59 ticks the motion still holds, and the 60th
  // ends it.
  feel.test.Tick(59);
  EXPECT_EQ(rate, 0.5);
  feel.test.Tick();
  EXPECT_EQ(rate, 1);
  // A frame rate of 0 would bring the world to a stand, so it must leave the rate alone.
  feel.Play(R"([{"id":"motion","frameRate":0,"duration":30}])");
  EXPECT_EQ(rate, 1);
  feel.Play(R"([{"id":"motion","frameRate":15,"duration":30}])");
  // Ends the motion that is running and also keeps out the one that is played next.
  feel.effects.IgnoreSlowMotion(true);
  EXPECT_EQ(rate, 1);
  feel.Play(R"([{"id":"motion","frameRate":15,"duration":30}])");
  EXPECT_EQ(rate, 1);
}

TEST(Effects, BothSidesOfABlowStandStill) {
  Feel feel;
  const auto hero = feel.test.Add("hero", "master", {});
  const auto grunt = feel.test.Add("grunt", "monster", {500, 0, 0});
  // "self" is the source of the call and "enemy" comes from the context. The third target is
  // neither, and must pass without a report or a pause. Each side counts its own duration: the
  // hero is free after 2 ticks, the grunt after 4.
  feel.Play(R"([{"id":"playerPause","target":"self","duration":2},
                {"id":"playerPause","target":"enemy","duration":4},
                {"id":"playerPause","target":"nobody","duration":4}])",
            hero.get(), {.enemy = grunt.get()});
  EXPECT_TRUE(hero->pause && grunt->pause);
  feel.test.Tick(2);
  EXPECT_TRUE(!hero->pause && grunt->pause);
  feel.test.Tick(2);
  EXPECT_FALSE(grunt->pause);
}

TEST(Effects, VibrationsFollowTheirRhythm) {
  Feel feel;
  feel.Play(R"([{"id":"vibration","duration":6,"times":3,"interval":10}])");
  std::vector<int> ticks;
  for (int tick = 1; tick <= 30; ++tick) {
    feel.test.Tick();
    // Notes the tick in which the list of vibrations has grown, taking it that no tick brings two.
    if (feel.trembled.size() > ticks.size()) ticks.push_back(tick);
  }
  // The interval runs from start to start: 1, 1 + 10, 1 + 20.
  EXPECT_EQ(ticks, (std::vector{1, 11, 21}));
  // A duration of 6 arrives as 200 ms, which is six frames at thirty a second.
  EXPECT_EQ(feel.trembled, std::vector<double>(3, 200));
}

TEST(Effects, NumbersAreLedToTheirGoalAndBack) {
  struct Case {
    const char* change;
    std::vector<double> seen;
    int ends;
  };
  // The goal decides the direction, so a speed of -3 still climbs to 10, and the last step is cut
  // from 3 to 1. With repeatNum 0 the number goes there and back once and then ends; without
  // repeatNum it keeps swinging and no end is told. Without a max it falls by the speed in each
  // tick.
  const Case cases[] = {
      {R"({"max":10,"speed":-3})", {3, 6, 9, 10, 10}, 1},
      {R"({"max":10,"speed":3,"repeat":true,"repeatNum":0})", {3, 6, 9, 10, 7, 4, 1, 0, 0}, 1},
      {R"({"max":10,"speed":5,"repeat":true})", {5, 10, 5, 0, 5, 10}, 0},
      {R"({"speed":5})", {-5, -10, -15}, 0},
  };
  for (const Case& each : cases) {
    Feel feel;
    const auto hero = feel.test.Add("hero", "master", {});
    hero->attack = 0;
    Value change = ParseJson(each.change);
    change.Set("attri", "attack");
    int ends = 0;
    feel.effects.ChangeAttri(hero, base::Read<writing::ObjectAttri>(change), [&] { ++ends; });
    std::vector<double> seen;
    // Ticks as often as the case has numbers; those after the goal show that the value rests there
    // and that its end is told once.
    for (std::size_t i = 0; i < each.seen.size(); ++i) {
      feel.test.Tick();
      seen.push_back(hero->attack);
    }
    EXPECT_EQ(seen, each.seen) << each.change;
    EXPECT_EQ(ends, each.ends) << each.change;
  }
}

TEST(Effects, WholeNumbersAndSwitchesAreLedAsWellButNoTexts) {
  struct Case {
    const char* attri;
    Value from, to;
  };
  // The goal and the step are both 3, so one tick is enough: 0 becomes 3 and false becomes true,
  // while the text "0" stays as it is though it looks like a number.
  const Case cases[] = {{"isBeAttacked", 0, 3}, {"visible", false, true}, {"name", "0", "0"}};
  for (const Case& each : cases) {
    Feel feel;
    const auto hero = feel.test.Add("hero", "master", {});
    hero->SetProperty(each.attri, each.from);
    writing::ObjectAttri change;
    change.attri = each.attri;
    change.max = change.speed = 3;
    feel.effects.ChangeAttri(hero, change, {});
    feel.test.Tick();
    EXPECT_EQ(hero->GetProperty(each.attri).toText(), each.to.toText()) << each.attri;
  }
}

TEST(Effects, ThingsOrbitAndGrow) {
  Feel feel;
  const auto hero = feel.test.Add("hero", "master", {100, 0, 0});
  feel.Play(R"([{"id":"objectRotation","pointX":0,"pointZ":0,"speed":10,"max":90},
                {"id":"objectScale","max":1.5,"speed":0.1}])", hero.get());
  // The quarter turn takes 90 / 10 = 9 ticks. The three left over show that both changes stop at
  // their max.
  feel.test.Tick(12);
  EXPECT_NEAR(hero->x(), 0, 0.01);
  EXPECT_NEAR(hero->z(), -100, 0.01);
  // Compared exactly, unlike the place on the circle: the scale has to end on its goal and not on
  // a sum of tenths.
  EXPECT_EQ(hero->scaleY(), 1.5);
}

TEST(Effects, FiltersAreOneOfAKindAndFadeByThemselves) {
  Feel feel;
  const auto& filters = feel.test.world.view->filters;
  const char* const kBlur = R"([{"id":"filter3d","className":"RadialBlurFilter3D","duration":8,
      "blurWidth":-0.12,"blurWidth_dest":0,"blurWidth_speed":0.03},
      {"id":"filter3d","className":"BloomFilter3D","filter3DID":"glow"}])";
  feel.Play(kBlur);
  feel.Play(kBlur);
  // Two and not four: the second playing takes the place of the first.
  ASSERT_EQ(filters.size(), 2u);
  const auto blur = filters[0].as<platform::draw3d::RadialBlurFilter>();
  EXPECT_FLOAT_EQ(blur->blurWidth, -0.12f);
  feel.test.Tick(2);
  // Two steps of 0.03 lead from -0.12 to -0.06.
  EXPECT_NEAR(blur->blurWidth, -0.06, 1e-6);
  feel.test.Tick(6);
  // After 8 ticks the blur is gone by its duration; the bloom has none and stays until it is
  // deleted by its id.
  ASSERT_EQ(filters.size(), 1u);
  feel.effects.DeleteFilter("glow");
  EXPECT_TRUE(filters.empty());
  feel.Play(kBlur);
  feel.test.world.view->filters.clear();  // as the HUD does at its end
  // The list was emptied without the manager's knowledge, so it must look there again and not rely
  // on what it once added.
  feel.Play(kBlur);
  EXPECT_EQ(filters.size(), 2u);
}

TEST(Effects, OfTwoFiltersWithOneNameTheRightOneFades) {
  Feel feel;
  const auto& filters = feel.test.world.view->filters;
  feel.Play(R"([{"id":"filter3d","className":"BloomFilter3D","filter3DID":"dusk"},
                {"id":"filter3d","className":"HueSaturationFilter3D","filter3DID":"dusk","duration":3}])");
  // Only the second filter has a duration. Taking it away by the shared name alone could remove
  // the bloom in its place.
  feel.test.Tick(4);
  ASSERT_EQ(filters.size(), 1u);
  EXPECT_TRUE(filters[0].as<platform::draw3d::BloomFilter>());
}

TEST(Effects, AFallenBodyBlinksBeforeItGoes) {
  Feel feel;
  const auto grunt = feel.test.Add("grunt", "monster", {});
  int gone = 0;
  feel.effects.Blink(*grunt, 16, [&] { ++gone; });
  std::string seen;
  for (int tick = 0; tick < 17; ++tick) {
    feel.test.Tick();
    seen += grunt->visible() ? '#' : '.';
  }
  // Hidden in the ticks 1, 8 and 9 and visible at the end. The 17th tick lies past the 16 asked
  // for and shows that the end is not told twice.
  EXPECT_EQ(seen, ".######..########");
  EXPECT_EQ(gone, 1);
}

}  // namespace
