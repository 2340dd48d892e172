/*
 * Moves the properties of a quad, or the numbers of a record, by tweens and checks the values and
 * callbacks frame by frame. A tween does nothing until it is added to an animation clock; the
 * tests then advance that clock by hand in thirtieths of a second. Callbacks write single letters
 * into one string, so their order and number are compared at once. The last test checks the curves
 * by themselves.
 */
#include "platform/draw2d/motion/tween.h"

#include <gtest/gtest.h>

#include "platform/draw2d/tree/quad.h"

namespace platform::draw2d {
namespace {

constexpr double kFrame = 1.0 / 30;

struct TweenTest : testing::Test {
  AnimationClock clock;
  Ref<Quad> quad = MakeRef<Quad>(10, 10);
  std::string log;

  void Step(int frames) {
    for (int i = 0; i < frames; ++i) clock.Advance(kFrame);
  }
  base::Callback<> Note(char what) {
    return [this, what] { log += what; };
  }
};

TEST_F(TweenTest, EndsExactlyAndTellsInOrder) {
  // 0.3 s are nine frames. The names that are no numbers of a quad do not keep x and alpha from
  // arriving.
  const auto tween = MakeRef<Tween>(quad, 0.3, Transition::Linear);
  tween->Lead("x", 30).Lead("alpha", 0).Lead("name", 5).Lead("nonsense", 5);
  tween->onStart = Note('s');
  tween->onUpdate = Note('.');
  // The tween has left the clock before this is called, so it can be set up and added again from
  // here. Reset happens only at the first end, when x is 30.
  tween->onComplete = [&] {
    log += clock.Contains(tween) ? '!' : 'c';
    if (quad->x() == 30) tween->Reset(quad, 0);
    tween->Lead("x", 0);
    clock.Add(tween);
  };
  tween->delay = kFrame;
  clock.Add(tween);
  // Adding it twice counts once: the log below has a single 's'.
  clock.Add(tween);
  quad->SetX(10);
  Step(1);
  EXPECT_EQ(log, "");
  quad->SetX(12);  // where it starts is read after the delay
  Step(8);
  // One of the nine frames went into the delay, and eight of the tween's own nine have passed: 12
  // + 18 * 8 / 9 = 28.
  EXPECT_NEAR(quad->x(), 12 + 18 * 8 / 9.0, 1e-9);
  Step(1);
  EXPECT_EQ(log, "s.........c");
  EXPECT_EQ(quad->x(), 30);
  EXPECT_EQ(quad->alpha(), 0);
  Step(1);
  EXPECT_EQ(quad->x(), 0);  // started again from inside
}

TEST_F(TweenTest, StoppingLeavesWhatIsReached) {
  const auto tween = MakeRef<Tween>(quad, 1, Transition::Linear);
  tween->Lead("x", 30);
  tween->onComplete = Note('c');
  tween->onEnd = [this](bool finished) { log += finished ? 'f' : 'k'; };
  base::Scope scope;
  // The scope holds the handle of the running tween, so clearing the scope stops it.
  scope.Own(tween->Start(clock));
  Step(10);
  scope.Clear();
  EXPECT_EQ(log, "k");
  clock.Add(tween);
  Tween::KillTweensOf(quad);
  EXPECT_EQ(log, "kk");
  clock.Add(tween);
  // The tween does not keep its target alive. The next frame finds it gone, and the tween ends as
  // stopped, not as finished.
  quad.reset();
  Step(1);
  EXPECT_EQ(log, "kkk");
  EXPECT_FALSE(clock.Contains(tween));
}

TEST_F(TweenTest, TheLaterOneWins) {
  const auto slow = MakeRef<Tween>(quad, 1, Transition::Linear);
  const auto quick = MakeRef<Tween>(quad, 0.1);
  slow->Lead("x", 100).Lead("y", 100);
  quick->Lead("x", -5);
  clock.Add(slow);
  Step(3);
  // Takes x away from the slow tween, which goes on leading y alone.
  clock.Add(quick);
  Step(27);
  EXPECT_EQ(quad->x(), -5);
  EXPECT_EQ(quad->y(), 100);
  clock.Add(slow);
  Step(30);
  EXPECT_EQ(quad->x(), 100) << "started again it leads all that it led";
}

TEST_F(TweenTest, LeadsRecordsAndTheApplicationsClock) {
  const auto numbers = base::Value::Record({{"shake", 4}, {"name", "a"}});
  Tween::To(numbers, 0, {{"shake", 8}}, {}, Note('c'));
  EXPECT_EQ(numbers["shake"].toNumber(), 4);  // never inside the call
  AnimationClock::OfApplication().Advance(kFrame);
  EXPECT_EQ(numbers["shake"].toNumber(), 8);
  EXPECT_EQ(log, "c");
}

TEST(Transition, CurvesBeginAndEndWhereTheyShould) {
  struct Case {
    const char* name;
    double quarter;
  };
  // The cubic curves can be checked by hand at a quarter: 0.25³ = 0.015625 and 1 - 0.75³ =
  // 0.578125. easeInBack first goes the other way, hence its negative value.
  const Case cases[] = {{"linear", 0.25},
                        {"easeIn", 0.015625},
                        {"easeOut", 0.578125},
                        {"", 0.578125},
                        {"easeInOut", 0.0625},
                        {"easeOutBack", 0.8174096875},
                        {"easeInBack", -0.06413656250000001}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const Transition transition = TransitionNamed(c.name);
    EXPECT_NEAR(Ease(transition, 0), 0, 1e-12);
    EXPECT_NEAR(Ease(transition, 0.25), c.quarter, 1e-9);
    EXPECT_NEAR(Ease(transition, 1), 1, 1e-12);
  }
}

}  // namespace
}  // namespace platform::draw2d
