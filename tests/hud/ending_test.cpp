// From the last blow to the way home, and stages that end in their own ways.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "tests/hud/hud_game.h"
#include "tests/support/errors.h"

namespace {

using base::Value;

// Follows a fight from its outcome to the way home. A test enters a stage, ends it through
// GameOver or lets its events do so, hands over the reward with GiveBackData in the server's
// place, and taps until result says "quit". EnterWith makes variants of the practice stage, Scene
// and Prizes build the data for them. Where one test plays several fights, the world is emptied
// before the next begins.
struct Ending : testing::Test, HudGame {
  void SetUp() override { ASSERT_TRUE(SignIn()); }

  // The practice street with some of its keys changed.
  bool EnterWith(const Value& changes, const Value& more = {}) {
    // Each change replaces a whole top-level key of the practice data; nothing is merged below
    // that. The result is written as a stage named "changed", so practice itself stays as it is.
    const std::string folder = "res/world/gamelevel/";
    Value level = base::ParseJson(ground.files.Read(folder + "practice/data")->view());
    for (const auto& [key, value] : changes.entries()) level.Set(key, value);
    ground.files.storage().Write(folder + "changed/data", *base::WriteJson(level));
    return Enter("changed", more);
  }
  static Value Scene(const Value& strong, const Value& events = Value::List()) {
    return Value::Record({{"scene", Value::Record({{"id", "arena1"}, {"strong", strong}})},
                          {"event", events}});
  }
  static Value Prizes() {
    return Value::Record({{"win", 1}, {"prop", Value::Record({{"jinbi", 110}})}});
  }
  // Taps until the fight is left.
  bool GoHome() {
    // At most 30 rounds of 30 steps, so a result that never closes fails the test and does not
    // hang it.
    for (int taps = 0; taps < 30 && result != "quit"; ++taps) {
      Step(30);
      driver.Tap(Where::kBeside);
    }
    return result == "quit";
  }
};

const Value kPrizesAlone = Value::Record({{"insObj", Value::Record({{"fightType", 1}})}});

TEST_F(Ending, TheResultWaitsForTheRewardAndForTheHerosPose) {
  // The reward comes at once, after 20 steps, or after 300. In the first two cases the hero's pose
  // is still running 15 steps later and the result must wait; in the last only the reward was
  // missing, so it shows by then.
  for (const int wait : {0, 20, 300}) {
    ASSERT_TRUE(Enter("practice", kPrizesAlone));
    fights.currentGame()->GameOver(true);
    Step(wait);
    fights.GiveBackData(Prizes());
    Step(15);
    EXPECT_EQ(Shows("获得奖励"), wait == 300) << wait;
    EXPECT_TRUE(Until([this] { return Shows("获得奖励"); }, 0.1)) << wait;
    EXPECT_TRUE(GoHome()) << wait;
    fights.world.Empty();
  }
}

TEST_F(Ending, WithoutARewardThePlayerGoesHomeAtOnce) {
  ASSERT_TRUE(Enter("practice"));
  fights.currentGame()->GameOver(false);
  // A lost fight is shown through a filter on the view. It belongs to the world's view, so
  // emptying the world has to take it off again.
  EXPECT_FALSE(fights.world.view->filters.empty());  // grey
  fights.GiveBackData({});
  EXPECT_EQ(result, "quit");
  fights.world.Empty();
  EXPECT_TRUE(fights.world.view->filters.empty());
}

TEST_F(Ending, WhoRunsOutOfTimeSeesTheClock) {
  const Value over = Value::Record({{"type", "failed"}, {"overType", 1}});
  const Value timer = Value::Record({{"type", "timer"}, {"id", "last"}, {"interval", 90},
                                     {"timeType", 1}, {"repeat", 1}, {"showTimer", 1},
                                     {"action", Value::List({over})}});
  // The timer is added by an event at the start of the stage. It runs once and then fails the
  // fight with overType 1, which the result reports as timeOut.
  const Value begins = Value::Record(
      {{"type", "gameInit"},
       {"action", Value::List({Value::Record({{"type", "addEvent"}, {"event", Value::List({timer})}})})}});
  const Value master = Value::Record({{"master", Value::Record({{"showType", "now"}})}});
  ASSERT_TRUE(EnterWith(Value::Record({{"gameLevel", Scene(master, Value::List({begins}))}})));
  Step(2);
  EXPECT_EQ(result, "enter");
  ASSERT_TRUE(Until([this] { return result == "faled"; }, 0.1));
  Value reward = fights.GetFightResult();
  EXPECT_EQ(reward["timeOut"].toInt(), 1);
  fights.GiveBackData(reward);
  Step(60);
  Save("time_out");
  EXPECT_TRUE(GoHome());
}

TEST_F(Ending, AStageWithoutAHeroEndsWithZeros) {
  // The hero's entry stays in the scene but he never appears, so the result has to be put together
  // without him.
  const Value nobody = Value::Record({{"master", Value::Record({{"showType", "never"}})}});
  ASSERT_TRUE(EnterWith(Value::Record({{"gameLevel", Scene(nobody)}}), kPrizesAlone));
  Step(5);
  fights.currentGame()->GameOver(false);
  const Value record = fights.GetFightResult();
  EXPECT_EQ(record["dieTime"].toInt(), 0);
  EXPECT_EQ(record["masterLife"].toInt(), 0);
  fights.GiveBackData(Prizes());
  EXPECT_TRUE(GoHome());
}

constexpr char kRocket[] = R"({"rocket":{"url":"rocket","preload":0,"speed":50,"attack":9}})";

TEST_F(Ending, AShooterStageCountsNoBlowsAndLeavesItsCameraAlone) {
  const Value strong = Value::Record({{"master", Value::Record({{"showType", "now"}})},
                                      {"camera", Value::Record({{"class", "CameraShoot"}})}});
  ASSERT_TRUE(EnterWith(Value::Record({{"gameClass", "GameCopyShoot"},
                                       {"userInput", "GameUserInputDeviceShoot"},
                                       {"isOverHuan", 1},
                                       {"monsters", base::ParseJson(kRocket)},
                                       {"gameLevel", Scene(strong)}})));
  const auto act = [this](const char* action) {
    fights.currentGame()->events.DoActionArr(Value::List({base::ParseJson(action)}), {});
    Step(3);
  };
  // How far the hero gets along z in 20 steps: more than 0 while the stage carries him on, exactly
  // 0 once it has stopped.
  const auto ahead = [this] {
    const double before = hero().z();
    Step(20);
    return hero().z() - before;
  };
  Step(30);
  Save("shooter");
  EXPECT_GT(ahead(), 0);
  // Actions with a missing or unknown name, or without parameters. The stage has to go on after
  // each of them.
  for (const char* harmless : {R"({"type":"changezidan"})", R"({"type":"changezidan","zidan":"nobody"})",
                               R"({"type":"camerashootparam"})"}) {
    act(harmless);
  }
  {
    // A shell is looked for where the stage has preloaded it. One without a model is gone.
    const ReportedErrors errors;
    // The rocket is listed among the monsters, but the changed stage has no model for it. The shot
    // must end in one reported error and leave no bullet in the scene.
    act(R"({"type":"changezidan","zidan":"rocket"})");
    Tap("attack");
    Step(5);
    EXPECT_FALSE(fights.world.scene.GetObject("bullet_0"));
    EXPECT_EQ(errors.texts, std::vector<std::string>{
                                "model: res/world/gamelevel/changed/rocket: no description"});
  }
  act(R"({"type":"camerashootparam","param":{"minDistance":200}})");
  act(R"({"type":"cameraShootStop"})");
  EXPECT_EQ(ahead(), 0);
  // Sent by hand, a combo of 12 would be shown and recorded in a stage that counts blows; here it
  // must do neither.
  hero().Dispatch(world::WorldEvent::COMBOHIT, 12);
  Step(10);
  EXPECT_FALSE(Shows("12"));
  EXPECT_EQ(fights.GetFightResult()["maxComboHit"].toInt(), 0);
  fights.currentGame()->GameOver(true);
  EXPECT_EQ(fights.GetFightResult()["win"].toInt(), 1);
}

}  // namespace
