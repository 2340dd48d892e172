// Message boxes: which one shows, in which form, and what the player's answer does.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "core/names.h"
#include "core/server/game_server.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;
using core::Message;

// Starts the whole game for each test and gathers the answers in one string, as button/option and
// item. "1/0more " is button 1 with option 0 chosen and the item "more" pressed last. Button -2
// stands for an item in the box, -1 for a box closed without a button.
struct Messages : testing::Test, WholeGame {
  std::string heard;

  void SetUp() override {
    ASSERT_TRUE(Start());
    Step(40);
  }
  // Notes the button, the option and the item of each answer.
  Message Ask(std::string info) {
    return {.info = std::move(info),
            .callBackFun = [this, text = info](const core::MsgAnswer& answer) {
              heard += std::to_string(answer.button) + "/" + std::to_string(answer.option) +
                       answer.key + " ";
            }};
  }
  // Empties the string as well, so that each check sees only the answers since the last one.
  std::string Heard() { return std::exchange(heard, ""); }
  // The frames let the box finish opening, as it takes no taps before that. A failed ASSERT leaves
  // only this helper; the test itself goes on.
  void Press(const char* item) {
    Step(30);
    ASSERT_TRUE(Tap(item)) << item;
  }
};

TEST_F(Messages, TheNewestIsReadFirst) {
  for (const char* info : {"A", "B", "C"}) game.AddMsg(info);
  std::string read;
  while (!message().empty()) {
    read += message();
    Press("btn_y");
  }
  // A is on the screen already and stays there. Of those that wait, C is newer than B and comes
  // first.
  EXPECT_EQ(read, "ACB");
  EXPECT_FALSE(game.facade.hasBase());
}

TEST_F(Messages, AnswersTellTheButtonTheOptionAndTheItem) {
  Message message = Ask("choose");
  message.btns = {{"yes", "no"}};
  message.options = {{"one", "two", "three"}};
  // Options count from 0, so this is "three". It is reported until optionUp0 chooses "one".
  message.defOption = 2;
  message.otherDisplay = base::ParseJson(
      R"([{"type": "draw", "key": "more", "pureColor": 0, "x": 100, "y": 480, "width": 80, "height": 30, "event": 1}])");
  game.AddMsg(message);
  Press("more");
  Press("optionUp0");
  Press("more");
  // Items leave the box open and answer each time they are pressed. Choosing an option gives no
  // answer by itself; it shows only in the next one.
  EXPECT_EQ(Heard(), "-2/2more -2/0more ");
  Press("btn_r");
  EXPECT_EQ(Heard(), "1/0more ");
}

// A server may add what nobody can build.
TEST_F(Messages, ABrokenItemHidesNoTextAndHoldsNoFinger) {
  const ReportedErrors expected;
  Message message = Ask("read me");
  // The item has no type, so it can't be built. The text and the button beside it must still work.
  message.otherDisplay = base::ParseJson(R"([{"key": "more", "x": 100}])");
  game.AddMsg(message);
  Step(30);
  EXPECT_TRUE(Shows("btn_y"));
  Press("btn_y");
  EXPECT_EQ(Heard(), "0/0 ");
  Step(60);
  EXPECT_FALSE(game.facade.hasBase());
  EXPECT_TRUE(game.ground.device.layers.touchable());

  game.AddMsg(Ask("taken away"));
  Step(30);
  // The box loses its picture while its message is still open. The back key must end the message
  // all the same, or the layers would stay closed to touch.
  maker.ReleaseSLModuleUI("msgBox");  // by a panel of its name
  game.backKey.Exit(true);
  Step(60);
  EXPECT_FALSE(game.facade.hasBase());
  EXPECT_TRUE(game.ground.device.layers.touchable());
}

TEST_F(Messages, ABoxWithoutButtonsClosesByATapBesideIt) {
  Message message = Ask("…");
  // An empty list means no buttons at all. Leaving btns unset is something else and gives the box
  // its usual btn_y.
  message.btns = std::vector<std::string>();
  game.AddMsg(message);
  Step(3);
  TapBeside();
  EXPECT_EQ(Heard(), "") << "it is still opening";
  Step(30);
  TapBeside();
  EXPECT_EQ(Heard(), "-1/0 ");
  game.AddMsg(Ask("buttons"));
  Step(60);
  TapBeside();
  EXPECT_EQ(Heard(), "");
  game.backKey.Exit(true);
  // With a button in the box a tap beside it does nothing, but the back key still closes it, with
  // -1 for both numbers.
  EXPECT_EQ(Heard(), "-1/-1 ");
}

// A tap beside the message was meant for it, not for the window below.
TEST_F(Messages, KeepEveryWindowBelowThemOpen) {
  // The type goes into the shared state before the screen is opened: 1 leads to the one with
  // Btn_email, 0 to the one with kuang_music.
  const auto open = [this](int type, const char* item) {
    auto& state = game.facade.GetStateItem<core::StateSet>();
    state.type = type;
    game.SetState(core::STATE_GAMESET);
    ASSERT_TRUE(Until([&] { return Shows(item); }, 1)) << item;
    Press(item);
  };
  // Puts two messages over an open window, one with a button and one without, and taps beside each
  // of them twice. The first tap falls while the box opens. The second closes only the box without
  // a button, and the window must outlast both.
  const auto stays = [this](const char* item) {
    ASSERT_TRUE(Until([&] { return Shows(item); }, 1)) << item;
    Step(20);
    for (const bool asks : {true, false}) {
      Message message = Ask("?");
      message.btns = asks ? std::vector<std::string>{"yes"} : std::vector<std::string>{};
      game.AddMsg(message);
      Step(3);
      TapBeside();  // while it still opens
      Step(40);
      TapBeside();
      Step(30);
      EXPECT_TRUE(Shows(item)) << item;
      EXPECT_EQ(Heard(), asks ? "" : "-1/0 ") << item;
      if (asks) Press("btn_y");
      // Drops the answer of btn_y, so that the second round starts with an empty string.
      Heard();
      Step(30);
    }
    // With no message above it the same tap does close the window. So it stayed open before
    // because the message took the tap, not because it ignores taps.
    TapBeside();
    Step(20);
    EXPECT_FALSE(Shows(item)) << item;
  };
  Press(kMyAccount);
  stays("denglu");
  ASSERT_TRUE(Tap(kQuickStart));
  ASSERT_TRUE(Until([this] { return game.facade.curState() == core::STATE_HOUSE; }));
  open(1, "Btn_email");
  stays("queding");
  // Leaves the settings first, so that the next open enters them anew with the other type.
  game.SetState(core::STATE_HOUSE);
  open(0, "kuang_music");
  stays("line");
}

// News: nobody has to aim at a button.
TEST_F(Messages, WhatIsOnlyToldGoesByATapAnywhereOrEnter) {
  const std::function<void()> ways[] = {
      [this] { TapBeside(); },
      [this] { Tap("msgbox"); },
      [this] {
        TapAt({800, 150});
      },  // over the board, beside the speaker's name
      [this] { driver.Key(platform::app::key::kEnter); },
      [this] { game.backKey.Exit(true); },
  };
  // Each way gets a message of its own, without a callback and therefore without an answer to wait
  // for.
  for (const auto& go : ways) {
    game.AddMsg("news");
    Step(40);
    Save("news");
    EXPECT_EQ(message(), "news");
    go();
    Step(30);
    EXPECT_EQ(message(), "");
  }
  // Who waits for an answer has his button.
  game.AddMsg(Ask("?"));
  Step(40);
  // The same tap and key that close plain news must do nothing here, because a callback waits for
  // the answer.
  Tap("msgbox");
  driver.Key(platform::app::key::kEnter);
  EXPECT_EQ(Heard(), "");
  Press("btn_y");
  EXPECT_EQ(Heard(), "0/0 ");
}

TEST_F(Messages, AnotherScreenMeansAnotherBox) {
  game.AddMsg(Ask("first"));
  game.AddMsg(Ask("second"));
  Step(30);
  game.SetState(core::STATE_IDLE);
  Press("btn_y");
  Step(30);
  EXPECT_FALSE(Shows("msgbox"));
  Press("btn_y");
  // The first box was built before the change of screen and keeps its form, with option 0. The
  // second is built on the new screen, whose box reports -1 when there are no options.
  EXPECT_EQ(Heard(), "0/0 0/-1 ");

  // Two buttons: a tap beside the box must not say yes.
  Message leave = Ask("leave?");
  leave.btns = {{"yes", "no"}};
  game.AddMsg(leave);
  TapBeside();
  // Button 1 is "no", the second of the two.
  EXPECT_EQ(Heard(), "1/-1 ");
}

// Who rests a thumb on the glass when he presses, and lifts it first, has pressed all the same; and
// so has he whose palm comes down meanwhile.
TEST_F(Messages, AButtonBelongsToItsFinger) {
  game.SetState(core::STATE_IDLE);
  game.AddMsg(Ask("?"));
  Step(40);
  const auto button = where.Is("btn_y");
  ASSERT_TRUE(button);
  // Finger 1 rests beside the box, the other presses the button. Neither lifting finger 1 nor
  // putting it down again may answer or spoil the press; only lifting the finger on the button
  // answers, and just once.
  driver.Press(Where::kBeside, 1);
  Step(40);
  driver.Press(*button);
  driver.Release(Where::kBeside, 1);
  EXPECT_EQ(Heard(), "");
  driver.Press(Where::kBeside, 1);
  driver.Release(*button);
  EXPECT_EQ(Heard(), "0/-1 ");
}

TEST_F(Messages, AResetAnswersNobody) {
  for (int i = 0; i < 3; ++i) game.AddMsg(Ask("x"));
  Step(5);
  // Clears the box on the screen and the two that wait, without calling their callbacks. The
  // answer at the end therefore belongs to "next" alone.
  game.facade.DispatchEvent(core::ModuleConfige::msgbox, core::ConstMsgBox::cmdMsg,
                            Value::Record({{"type", core::ConstMsgBox::cmdReset}}));
  game.AddMsg(Ask("next"));
  Step(60);
  EXPECT_EQ(message(), "next");
  EXPECT_TRUE(game.ground.device.layers.touchable());
  Press("btn_y");
  EXPECT_EQ(Heard(), "0/0 ");
}

TEST_F(Messages, WeakDevicesSeeNoMotionAndTheSameBoxes) {
  // Set before the first message, so that both boxes open without motion. Two frames after the
  // last press are then enough for everything to be gone.
  ground.device.equipment.SetPerformance(device::DEVICE_LOW);
  game.AddMsg(Ask("A"));
  game.AddMsg(Ask("B"));
  Press("btn_y");
  Press("btn_y");
  Step(2);
  EXPECT_EQ(Heard(), "0/0 0/0 ");
  EXPECT_FALSE(game.facade.hasBase());
  EXPECT_TRUE(ground.device.layers.touchable());
}

// ---- What the server wants done

TEST_F(Messages, ComeFromTheServerToo) {
  const auto act = [this](std::initializer_list<Value> acts) {
    game.server.ReturnAct(Value::List(acts));
  };
  // Entries that can't be read or have no text are passed over and don't stop the rest. The A that
  // is sent twice is read once, after B, and the title isn't part of the message.
  act({"msg|A", "msg|B|title", "nonsense", "msgex|{", "msg|", "msg|A"});
  std::string read;
  while (!message().empty()) {
    read += message();
    Press("btn_y");
  }
  EXPECT_EQ(read, "BA");

  // Those with acts wait for each other, the oldest first.
  const auto nothing = R"(msgex|{"btns": [{"name": "x"}]})";
  // The entry in the middle has neither a text nor an act and shows nothing, so "2" follows "1" at
  // once. An act that is empty doesn't keep "2" from being shown.
  act({R"(msgex|{"info": "1", "btns": [{"name": "ok"}]})", nothing,
       R"(msgex|{"info": "2", "btns": [{"act": {}}, {"name": "ok"}]})"});
  EXPECT_EQ(message(), "1");
  Press("btn_y");
  EXPECT_EQ(message(), "2");
}

TEST_F(Messages, AButtonOfTheServerMayLeadSomewhere) {
  // Pressing the button calls ShowExpound on the GameManager with the two params. The second of
  // them, "it is", is the text of the box that follows.
  game.server.ReturnAct(Value::List({R"(msgex|{"info": "?", "btns": [{"name": "去看看", "act": {
      "type": "callFun", "handlerClass": "GameManager", "handlerGetFun": "getInstance",
      "fun": "ShowExpound", "param": ["there", "it is"]}}]})"}));
  EXPECT_EQ(message(), "?");
  Press("btn_y");
  EXPECT_EQ(message(), "it is");
}

}  // namespace
