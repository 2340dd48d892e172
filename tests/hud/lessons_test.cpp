// What a newcomer is taught while he fights, by the hand that he uses.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "control/game_user_input_device.h"
#include "tests/hud/hud_game.h"

namespace {

using base::Value;

// Plays the opening level with simulated keys and taps and checks the lessons by the texts on
// screen, the hand's current tip and what the fighters do. SetUp enters with everIn 0, and the
// joystick lesson is then already up, so tests about other lessons hide it first. Key and Touch
// step some frames after their input, because the checks read what the game has made of it.
struct LessonsTest : testing::Test, HudGame {
  void SetUp() override {
    ASSERT_TRUE(SignIn() && Enter("gamelevel1-1", Value::Record({{"everIn", 0}})));
    Step(10);
  }
  control::GameUserInputDevice& hand() {
    return *hero().input().as<control::GameUserInputDevice>();
  }
  // Down and up go out with no frame between them, so the key is not held while the game runs.
  void Key(int code) {
    for (const bool down : {true, false}) {
      platform::app::KeyEvent event(code, down);
      driver.app.keys.Send(event);
    }
    Step(10);
  }
  void Touch(const char* what) {
    const auto middle = hand().AreaOf(what).center();
    driver.Tap({std::floor(middle.x), std::floor(middle.y)});
    Step(3);
  }
};

TEST_F(LessonsTest, NameKeysToWhoeverPressesThem) {
  EXPECT_FALSE(Shows("走过去！")) << "two thumbs show it";
  Key('X');
  EXPECT_TRUE(Shows("走过去！"));
  driver.Tap({568, 300});  // where no button is
  EXPECT_FALSE(Shows("走过去！")) << "here is a finger";
  EXPECT_EQ(hand().tip(), "joystick");
}

// The same tap on jump is tried twice: during the joystick lesson the hero stays in readySide, and
// once D has ended the lesson he jumps.
TEST_F(LessonsTest, LetFingersThroughWhereTheyPointAlone) {
  Touch("jump");
  EXPECT_EQ(hero().action(), "readySide");
  Key('D');
  EXPECT_EQ(hand().tip(), "");
  Step(20);
  Touch("jump");
  EXPECT_EQ(hero().action(), "jump");
}

// Nobody is locked in between a veil and what he is to answer, or can't do.
TEST_F(LessonsTest, GoWhileSomethingElseIsAskedAndAreOnlyNamedWhileTheyCannotBeDone) {
  const auto isVeiled = [this] { return Shows("veil"); };
  EXPECT_TRUE(isVeiled());
  game.AddMsg("明天有风。");
  Step(20);
  EXPECT_FALSE(isVeiled());
  driver.Tap({568, 620});
  Step(40);
  EXPECT_TRUE(isVeiled());

  // The gauge is not full yet, so this lesson must come without a veil and leave the hero his
  // input; filling it brings the veil.
  hand().HideJoystickTip();
  hand().ShowButtonTip("wushuang");
  Step(3);
  EXPECT_FALSE(isVeiled());
  EXPECT_TRUE(hero().input()->isActive());
  hero().AddWuShuangValue(hero().wushuangMax);
  Step(3);
  EXPECT_TRUE(isVeiled());
  Save("lesson_special");
  ASSERT_TRUE(Tap("pause"));
  EXPECT_TRUE(Until([this] { return Shows("goon"); }));
}

TEST_F(LessonsTest, KeepOpponentsWaiting) {
  hand().HideJoystickTip();
  const std::string id = fights.currentGame()->placements.ShowObject("b1");
  Step(30);
  const auto opponent = fights.world.scene.GetObject<world::SceneObject>(id);
  ASSERT_TRUE(opponent && opponent->input()->isActive());
  hand().ShowButtonTip("attack");
  EXPECT_FALSE(opponent->input()->isActive());
  hand().HideButtonTip();
  EXPECT_TRUE(opponent->input()->isActive());

  // With other controls there are other lessons, for the same keys.
  Key('X');
  // This tip is up when the controls change, and must not leave a veil or idle fighters behind.
  hand().ShowButtonTip("attack");
  fights.currentGame()->DoAction(
      base::ParseJson(R"({"type": "setUserInput", "input": "GameUserInputDeviceFight2D"})"), {});
  Step(3);
  EXPECT_FALSE(Shows("veil"));
  EXPECT_TRUE(opponent->input()->isActive() && hero().input()->isActive());
  hand().ShowButtonTip("attack");
  EXPECT_TRUE(Shows("挥拳！"));
  hand().ShowButtonTip("help");
  Step(10);
  Save("lesson_help");
  EXPECT_TRUE(Shows("veil") && Shows("喊街坊帮忙！"));
  Key('O');
  EXPECT_EQ(hand().tip(), "");
}

}  // namespace
