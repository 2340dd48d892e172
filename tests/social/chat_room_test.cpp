// The chat's screen, as a player uses it.
#include "base/codec/codec.h"
#include "localserver/chat/chat_server.h"
#include "platform/draw2d/text/paragraphs/text_flow.h"
#include "protocol/chat.h"
#include "social/parts/typing_field.h"
#include "social/room/user_operate_box.h"
#include "tests/social/social_game.h"

namespace {

using base::Value;
using platform::draw2d::Paragraph;
using social::ChatRoomRecord;

struct ChatGame : SocialGame {
  // The record a new player starts with. Names are in Base64, and "u114" under attention makes
  // player 114, 糖葫芦, one whom he follows from the beginning.
  static constexpr const char* kNamed =
      R"({"0":{"guideRemember":{"first":1},"userMoney":500},"4":{"nickName":"5aSc"},
          "5":{"attention":{"u114":{"nickName":"57OW6JGr6Iqm","headPic":"3"}},"goout":{}}})";

  ChatGame() : SocialGame({.newcomer = kNamed}) {}

  ChatRoomRecord& log() { return social.chat.record; }
  // Puts a line straight into the log as if it had come from somebody else, with no server in
  // between. The player himself is named as its target, which matters for private lines.
  void Say(const std::string& name, const std::string& msg,
           int channel = ChatRoomRecord::MSGTYPE_WORLD, const std::string& uid = "116") {
    log().AppendRecord(protocol::ChatPayload{.msg = msg}.Write(), channel, name, uid,
                       {.time = double(game.clock.GetTime()),
                        .mLevel = 2,
                        .uid = game.session.uid,
                        .uname = "夜"});
  }
  bool OpenChat() {
    return Tap("chatSpr") && Until([this] { return Shows("input"); }, 0.1);
  }
  bool isChatOpen() { return game.facade.curState() == core::STATE_CHARROOM; }
  // The hub hears of fingers again.
  bool HubAnswers() {
    Step(20);
    if (game.facade.curState() != core::STATE_HOUSE) return false;
    const bool opens = OpenFromMenu("EMAIL_BTN") && game.facade.curState() == core::STATE_MAIL;
    Step(20);
    game.SetState(core::STATE_HOUSE);
    Step(5);
    return opens;
  }
  base::Ref<core::CUi> screen() {
    return game.facade.retrieveUi(core::ModuleConfige::chatroom)->ui;
  }
  // A missing field gives a text of its own, so it is not taken for an empty one.
  std::string typed() {
    const auto input = screen()->Find("input").as<social::TypingField>();
    return input ? input->field->text() : "(no field)";
  }

  // A place in game units.
  void TapOnClassic(platform::draw2d::Point at) {
    // Taps are given in units of the surface. With a scale of 1.5 the point 100, 40 becomes 150,
    // 60.
    const auto scale = driver.app.surface.gameScale();
    TapAt({at.x * scale.width, at.y * scale.height});
  }
  std::vector<base::Ref<Paragraph>> Lines() {
    std::vector<base::Ref<Paragraph>> lines;
    const auto view = log().view();
    // Relies on the flow of text being the view's second child.
    const auto flow = view->at(1).as<platform::draw2d::TextFlow>();
    for (const auto& line : flow->children()) lines.push_back(line.as<Paragraph>());
    return lines;
  }
  std::string Log() {
    std::string text;
    for (const auto& line : Lines()) text += line->shownText() + "\n";
    return text;
  }
  // The newest line of somebody, where his name stands.
  bool TapName(const std::string& name) {
    // Goes from the newest line back and feels along the middle of each in steps of 10 until it
    // meets a link with this name. It gives false if no line has one within the first 400 units.
    const auto lines = Lines();
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
      for (double x = 0; x < 400; x += 10) {
        const platform::draw2d::Point at{x, (*line)->textHeight() / 2};
        // The bar belongs to the comparison: without it a name would also be found at the end of a
        // longer one.
        if (!(*line)->HitAt(at).link.ends_with("|" + name)) continue;
        // Five units further than the first hit, so at 45 for a hit at 40, to keep away from the
        // edge of the name.
        TapOnClassic((*line)->ToStage({x + 5, at.y}));
        return true;
      }
    }
    return false;
  }

  // The card's buttons go by their numbers.
  base::Ref<platform::draw2d::Node> Button(int number) {
    // The card lies on top and is therefore the last child. If something else lies there the cast
    // gives nothing, so buttons() is 0 and PressButton is false.
    const auto card = screen()->at(screen()->count() - 1).as<social::UserOperateBox>();
    return card ? card->panel->Find(std::to_string(number)) : nullptr;
  }
  // Each number is a bit of its own, so the sum tells exactly which buttons are there: 19 can only
  // be 1, 2 and 16.
  int buttons() {
    int all = 0;
    for (int button = 1; button <= 64; button *= 2) all += Button(button) ? button : 0;
    return all;
  }
  bool PressButton(int number) {
    const auto button = Button(number);
    if (!button) return false;
    const auto area = button->Bounds();
    TapOnClassic({area.x + area.width / 2, area.y + area.height / 2});
    Step(5);
    return true;
  }
};

TEST(ChatRoom, IsReadAndWrittenIn) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Say("灯塔看守", "今晚谁去天台夜跑？风不大，月亮圆/mj");
  ASSERT_TRUE(test.OpenChat());
  for (const char* line : {"我去！等我把面吃完/x", "<img src='class_face_smile'>"}) {
    test.Say("小铁锤", line);
  }
  test.Say("糖葫芦", "周五踢馆，谁都别迟到", ChatRoomRecord::MSGTYPE_GROUP, "114");
  test.Say("阿福", "你的绕手带落我这儿了", ChatRoomRecord::MSGTYPE_PERSON, "117");
  test.Step(3);
  test.Save("chat");

  // Faces are written behind the text.
  ASSERT_TRUE(test.Tap("input"));
  test.driver.Type("我带了两双筷子");
  ASSERT_TRUE(test.Tap("face"));
  test.Step(3);
  test.Save("chat_faces");
  const auto& smile = test.log().config().iconFace.at(0);
  ASSERT_TRUE(test.Tap(smile.className));
  // A face is added as its code behind a slash, the same form in which others send it.
  EXPECT_EQ(test.typed(), "我带了两双筷子/" + smile.id);

  // The channel's bubble offers the other one.
  ASSERT_TRUE(test.Tap("selectBack"));
  test.Save("chat_channels");
  ASSERT_TRUE(test.Tap("union_b"));
  EXPECT_EQ(test.log().inputType, ChatRoomRecord::MSGTYPE_GROUP);

  // Enter sends; without a guild the text stays.
  ASSERT_TRUE(test.Tap("input"));
  test.driver.Key(platform::app::key::kEnter);
  EXPECT_EQ(test.typed(), "我带了两双筷子/" + smile.id);

  // The tabs choose what shows, and on which channel one speaks.
  for (const int tab : {1, 2, 3, 0}) {
    ASSERT_TRUE(test.TapItem("channel", tab));
    test.Save("chat_tab" + std::to_string(tab));
    constexpr int kShown[] = {0, 3, 1, 4};
    EXPECT_EQ(test.log().recordType(), kShown[tab]);
    constexpr int kSpeaks[] = {2, 3, 3, 4};
    EXPECT_EQ(test.log().inputType, kSpeaks[tab]);
  }
  ASSERT_TRUE(test.Press("btn_close"));
  EXPECT_TRUE(test.HubAnswers());
  ASSERT_TRUE(test.OpenChat());
  EXPECT_EQ(test.typed(), "我带了两双筷子/" + smile.id) << "it was never sent";
}

TEST(ChatRoom, ANameOpensTheCard) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome() && test.OpenChat());
  // Calls the link directly, so these checks do not depend on where a name stands in the log.
  const auto open = [&](const char* uid, const char* name) {
    test.log().OnLink("event:" + std::string(uid) + "|" + name, {});
    test.Step(5);
  };
  open("116", "小铁锤");
  test.Save("player_card");
  // As the presses below show, 1 writes a letter, 2 speaks in private, 4 follows and 8 blocks.
  EXPECT_EQ(test.buttons(), 1 + 2 + 4 + 8);
  test.TapBeside();
  EXPECT_EQ(test.buttons(), 0);
  open("114", "糖葫芦");  // followed
  test.Save("player_card_followed");
  // For somebody who is followed 16 stands in place of 4 and 8. He has to be let go before he can
  // be blocked.
  EXPECT_EQ(test.buttons(), 1 + 2 + 16);
  open(test.game.session.uid.c_str(), "夜");
  EXPECT_EQ(test.buttons(), 64);
  test.TapBeside();

  open("116", "小铁锤");
  ASSERT_TRUE(test.PressButton(2));
  EXPECT_EQ(test.buttons(), 0);
  EXPECT_EQ(test.log().inputType, ChatRoomRecord::MSGTYPE_PERSON);
  EXPECT_TRUE(test.Shows("[小铁锤]"));
  test.driver.Type("在吗");
  EXPECT_EQ(test.typed(), "在吗") << "the cursor waits there";
  test.Save("chat_private");
  ASSERT_TRUE(test.Tap("selectBack"));
  test.Save("chat_channels_two");
  // Back on the world channel the name of the private partner has to go.
  ASSERT_TRUE(test.Tap("world_b"));
  EXPECT_FALSE(test.Shows("[小铁锤]"));

  // Followed, blocked, and free again.
  const auto press = [&](int button) {
    open("116", "小铁锤");
    return test.PressButton(button);
  };
  ASSERT_TRUE(press(1));
  test.driver.Type("来碗面");
  EXPECT_TRUE(test.Shows("来碗面")) << "in the letter, too";
  test.game.backKey.Exit(true);
  ASSERT_TRUE(press(4));
  EXPECT_TRUE(test.social.chat.users.IsAttention("116"));
  // Ends the following again, since the card would otherwise lack the button 8 that the loop
  // needs.
  ASSERT_TRUE(press(16));
  // Both ways out of the question, the back key and a tap beside it, must block nobody and leave
  // the chat open.
  for (const bool byKey : {true, false}) {  // who is not sure
    ASSERT_TRUE(press(8));
    EXPECT_NE(test.message(), "");
    test.Save("chat_block");
    byKey ? test.game.backKey.Exit(true) : test.TapBeside();
    test.Step(10);
    EXPECT_EQ(test.message(), "");
    EXPECT_FALSE(test.social.chat.users.IsBlack("116")) << byKey;
    EXPECT_TRUE(test.isChatOpen());
  }
}

// Half a line must not go out to everybody.
TEST(ChatRoom, EnterIsForWhatLiesOnTop) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome() && test.OpenChat());
  // Presses Enter and gives what the input then holds. A text that is still there was not sent.
  const auto enter = [&] {
    test.driver.Key(platform::app::key::kEnter);
    test.Step(5);
    return test.typed();
  };
  ASSERT_TRUE(test.Tap("input"));
  test.driver.Type("半句");
  test.log().OnLink("event:116|小铁锤", {});
  test.Step(5);
  EXPECT_EQ(enter(), "半句");
  ASSERT_TRUE(test.PressButton(8));
  EXPECT_EQ(enter(), "半句");
  EXPECT_NE(test.message(), "") << "a question waits for its answer";
  // Answers the question with no, so that nothing but the news lies above the chat next.
  ASSERT_TRUE(test.Press("btn_r"));
  test.game.AddMsg("news");
  EXPECT_EQ(enter(), "半句");
  EXPECT_EQ(test.message(), "") << "news goes";
  // With nothing above it and the field in use again, the same key sends at last and the field is
  // empty.
  ASSERT_TRUE(test.Tap("input"));
  EXPECT_EQ(enter(), "");
}

// The answer with both lists got lost at the sign-in.
TEST(ChatRoom, WhoIsBlockedStaysSoOnABadLine) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome() && test.OpenChat());
  test.log().OnLink("event:116|小铁锤", {});
  ASSERT_TRUE(test.PressButton(8) && test.Press("btn_y"));
  const auto& users = test.social.chat.users;
  // The block counts only once the server has answered, so it is waited for.
  ASSERT_TRUE(test.Until([&] { return users.IsBlack("116"); }, 0.1));
  // Two occasions on which the missing lists are asked for again: the heartbeat and the next
  // opening of the chat.
  const std::function<void()> ways[] = {[&] { test.Heartbeat(); },
                                        [&] {
                                          ASSERT_TRUE(test.Press("btn_close"));
                                          ASSERT_TRUE(test.OpenChat());
                                        }};
  for (const auto& makeUp : ways) {
    // The Value is a handle on the player's own record, so this takes away the part "5" with both
    // lists from the game itself. The check below confirms it.
    Value(test.game.player.record()).Remove("5");
    EXPECT_FALSE(users.IsBlack("116"));
    makeUp();
    EXPECT_TRUE(test.Until([&] { return users.IsBlack("116"); }, 0.1));
  }
}

TEST(ChatRoom, TheFollowedStandInAList) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome() && test.OpenChat());
  ASSERT_TRUE(test.Tap("attention"));
  test.Step(3);
  test.Save("chat_names");
  ASSERT_TRUE(test.Tap("糖葫芦"));
  EXPECT_EQ(test.buttons(), 1 + 2 + 16);  // his card
  test.TapBeside();
  ASSERT_TRUE(test.Tap("blackList"));
  test.Step(5);
  // An empty list is not opened; a message says so instead.
  EXPECT_EQ(test.message(), "没有屏蔽任何玩家！");
  test.Save("chat_message");
  test.game.backKey.Exit(true);
  test.Step(20);
  // Taps reach the chat again, so nothing invisible was left above it.
  EXPECT_TRUE(test.Tap("face") && test.Shows("face_smile"));
}

TEST(ChatRoom, TalksWithTheNeighbours) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome());
  // Until the stream has signed in, nothing can be said or heard.
  ASSERT_TRUE(test.Await([&] { return test.social.chat.stream.IsActive(); }));
  auto& server = test.server.chat();
  ASSERT_TRUE(test.OpenChat());
  // Whether somebody's line stands in the log.
  const auto reads = [&](const std::string& text) {
    return test.Await([&] { return test.Log().find(text) != std::string::npos; });
  };
  const auto type = [&](const char* text) {
    test.Tap("input");
    test.driver.Type(text);
    test.driver.Key(platform::app::key::kEnter);
    test.Step(2);
  };
  server.Speak("今天红帽子特别多/wx");
  // The search stops before the "/wx", which has become a picture by then.
  ASSERT_TRUE(reads("阿杰: 今天红帽子特别多"));
  type("谁一起去？笨蛋别来");
  // The listed word has become two stars, and the name shows that the line has come back as his
  // own.
  ASSERT_TRUE(reads("夜: 谁一起去？**别来"));
  EXPECT_EQ(test.typed(), "");
  // Comes too soon after the last line, so it is refused and stays in the field. The 200 frames
  // below outlast the six seconds, and the same text then goes out.
  type("我先走了");
  EXPECT_TRUE(reads("说得太快啦，每6秒只能说一句。"));
  EXPECT_EQ(test.typed(), "我先走了");
  test.Step(200);
  ASSERT_TRUE(test.Tap("send"));
  ASSERT_TRUE(reads("夜: 我先走了"));

  // Under the private tab words go to one player, or to nobody.
  const auto tab = [&](int index) { test.TapItem("channel", index); };
  tab(3);
  test.Step(200);
  type("有个秘密");
  EXPECT_TRUE(reads("先点一下谁的名字"));
  EXPECT_EQ(test.typed(), "有个秘密");
  test.Tap("input");
  // The refused text would otherwise stand in front of the next one, so all of it is marked and
  // deleted.
  test.driver.Key('A', true);
  test.driver.Key(platform::app::key::kBackspace);
  tab(0);

  // His name opens his card, and he answers.
  ASSERT_TRUE(test.TapName("阿杰"));
  test.Step(5);
  test.Save("player_card_neighbour");
  ASSERT_TRUE(test.PressButton(2));
  test.Step(200);
  type("在吗");
  ASSERT_TRUE(reads("你 对 阿杰: 在吗"));
  ASSERT_TRUE(reads("阿杰 对 你: "));
  // Away from the private tab and back: the partner has to be remembered, and the next words go to
  // him again.
  tab(0);
  tab(3);
  test.Step(200);
  type("别告诉别人");
  ASSERT_TRUE(reads("你 对 阿杰: 别告诉别人"));
  // Looks at the list itself and not at the view, since the secret must not be on the world
  // channel even while another tab shows.
  for (const auto& line : test.log().lines(ChatRoomRecord::MSGTYPE_WORLD)) {
    EXPECT_EQ(line->markup.find("别告诉别人"), std::string::npos);
  }
  tab(0);

  // Blocked, he is not heard any more.
  ASSERT_TRUE(test.TapName("阿杰"));
  ASSERT_TRUE(test.PressButton(8));
  test.Step(10);
  test.Save("chat_block");
  ASSERT_TRUE(test.Press("btn_y"));
  ASSERT_TRUE(test.Await([&] { return test.social.chat.users.IsBlack("101"); }));
  server.Speak("听得到吗");
  test.Step(200);
  // His own line is the proof that the stream still delivers. Once it is there, the neighbour's
  // earlier words would have been there as well.
  type("安静多了");
  ASSERT_TRUE(reads("夜: 安静多了"));
  test.Save("chat_quiet");
  EXPECT_EQ(test.Log().find("听得到吗"), std::string::npos);
}

TEST(ChatRoom, StandsOnEveryScreen) {
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    SCOPED_TRACE(size.width);
    ChatGame test;
    test.driver.Resize(size);
    ASSERT_TRUE(test.ComeHome() && test.OpenChat());
    test.Say("小铁锤", "我去！等我把面吃完/mj");
    // A true tap on the name, so the conversion from game units is tried at both sizes.
    ASSERT_TRUE(test.TapName("小铁锤"));
    test.Step(5);
    test.Save("player_card" + std::to_string(int(size.width)));
    ASSERT_TRUE(test.PressButton(2));
    ASSERT_TRUE(test.Tap("face"));
    test.Save("chat" + std::to_string(int(size.width)));
    ASSERT_TRUE(test.Tap("face_shy"));
    // The code of the face that was tapped, in a field that held nothing before.
    EXPECT_EQ(test.typed(), "/hx");
    ASSERT_TRUE(test.Tap("attention"));
    test.Save("chat_names" + std::to_string(int(size.width)));
    ASSERT_TRUE(test.Tap("糖葫芦"));
    EXPECT_EQ(test.buttons(), 1 + 2 + 16);
  }
}

// Weak devices show no tweens: the panel is in sight before the call that builds it has ended. On
// phones one types in the device's editor.
TEST(ChatRoom, ServesWeakDevicesAndPhones) {
  ChatGame test;
  test.driver.app.device.facts.platform = "ios";
  ASSERT_TRUE(test.ComeHome());
  // Set only after the hub has been built, so just the chat is opened in the manner of a weak
  // device.
  test.ground.device.equipment.SetPerformance(device::DEVICE_LOW);
  ASSERT_TRUE(test.OpenChat());
  ASSERT_TRUE(test.Tap("input"));
  test.Step(5);
  test.Save("chat_editor");
  test.driver.Type("在路上");
  test.driver.Key(platform::app::key::kEnter);
  test.Step(5);
  // In the device's editor Enter only ends the typing. The text goes back to the field and is not
  // sent.
  EXPECT_EQ(test.typed(), "在路上");
  test.log().OnLink("event:116|小铁锤", {});
  ASSERT_TRUE(test.PressButton(2));
  EXPECT_FALSE(test.driver.app.textEntry.focused()) << "no keyboard comes up by itself";
  ASSERT_TRUE(test.Press("btn_close"));
  EXPECT_TRUE(test.HubAnswers());
}

// Whatever is open, and however the player leaves it.
TEST(ChatRoom, CanBeLeftAtEachMoment) {
  ChatGame test;
  ASSERT_TRUE(test.ComeHome());
  const auto card = [&] { test.log().OnLink("event:116|小铁锤", {}); };
  // Each moment has the name of something that shows only while it is open, and the way to open
  // it.
  const std::pair<const char*, std::function<void()>> moments[] = {
      {"face_smile", [&] { test.Tap("face"); }},
      {"union_b", [&] { test.Tap("selectBack"); }},
      {"糖葫芦", [&] { test.Tap("attention"); }},
      {"ID：116", card},
      {"text",
       [&] {
         // The letter is reached by the card, which needs a few frames before its button can be
         // pressed.
         card();
         test.Step(2);
         test.PressButton(1);
       }},
  };
  for (const auto& [shown, open] : moments) {
    SCOPED_TRACE(shown);
    ASSERT_TRUE(test.OpenChat());
    open();
    test.Step(3);
    EXPECT_TRUE(test.Shows(shown));
    // Everything is opened twice, to be closed once by a tap beside it and once by the back key.
    test.TapBeside();
    EXPECT_FALSE(test.Shows(shown));
    EXPECT_TRUE(test.isChatOpen());
    open();
    test.Step(3);
    EXPECT_TRUE(test.Shows(shown));
    test.game.backKey.Exit(true);
    EXPECT_FALSE(test.Shows(shown));
    EXPECT_TRUE(test.isChatOpen()) << "only what lies on top closes";
    // With nothing on top any more the same key leaves the chat, and the next round begins in the
    // hub.
    test.game.backKey.Exit(true);
    EXPECT_TRUE(test.HubAnswers());
  }
  // Before it has come into sight.
  ASSERT_TRUE(test.Tap("chatSpr"));
  test.game.backKey.Exit(true);
  EXPECT_TRUE(test.HubAnswers());

  // A sign-out with a card open: the next player finds an empty chat.
  ASSERT_TRUE(test.OpenChat());
  test.Say("小铁锤", "还在吗");
  card();
  test.Step(3);
  test.game.RestartGame();
  ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); }));
  ASSERT_TRUE(test.Tap(WholeGame::kQuickStart));
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
  // Time for anything left over from the first sign-in to show itself before the hub is tried.
  test.Step(60);
  EXPECT_TRUE(test.HubAnswers());
}

}  // namespace
