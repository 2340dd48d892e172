// What the chat keeps, shows and lets through: rules without a server.
#include <gtest/gtest.h>

#include "base/time/dates.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/server_clock.h"
#include "social/chat/chat_markup.h"
#include "social/chat/chat_speech.h"
#include "social/chat/chatroom_stream.h"
#include "social/chat/stream.h"
#include "social/chat/user_data.h"
#include "social/parts/pictures.h"
#include "tests/support/game.h"

namespace social {
namespace {

using base::Value;

// Shows a log as text, a line each.
struct PlainView : ChatLogView {
  // Keeps the markup untouched, so that a test sees how signs were escaped. Append adds a line,
  // while Show starts over with the whole list.
  void Append(ChatLine& line) override { text += line.markup + "\n"; }
  void Show(const std::deque<base::Ref<ChatLine>>& lines) override {
    text.clear();
    for (const auto& line : lines) text += line->markup + "\n";
  }
  std::string text;
};

struct ChatLog : testing::Test {
  // Each member is built from those above it, so their order must stay. The fixed seed gives every
  // run the same random numbers.
  TestGame test;
  Stream stream{test.driver.time, *test.http, base::Random(1)};
  UserData users{test.game};
  ChatRoomRecord record{test.game, stream, users};
  ChatroomStream adapter{stream, record};
  ChatSpeech speech{test.driver.time.clock, stream, record, adapter};
  const base::Ref<PlainView> view = base::MakeRef<PlainView>();
  std::string hub;  // what its ticker was told

  ChatLog() {
    // Makes "1" the player himself. Lines from World come from "7", who is somebody else.
    test.game.session.uid = "1";
    test.game.facade.AddEventListener(
        core::ModuleConfige::safehouse, core::ConstSafeHouse::cmdTypeChatroomMsgUpdate,
        [this](core::NoticeEvent& event) { hub += event.body["text"].textOr("?") + "\n"; });
    adapter.Init();
    // Bars between the parts let a test see which placeholder became what. "V57|a|a: hi" is V5,
    // the uid 7, the name within the link, the name as shown and the text.
    record.MSGCHANNEL[ChatRoomRecord::MSGTYPE_WORLD].msgStr =
        "[世界][mvip][uid]|[evtname]|[name]: [msg]";
    record.MSGCHANNEL[ChatRoomRecord::MSGTYPE_GROUP].msgStr = "G [name]: [msg]";
    record.MSGCHANNEL[ChatRoomRecord::MSGTYPE_PERSON].msgStr =
        "[mvip][name]>[ovip][tarname]|[taruid]|[tarevtname]: [msg]";
  }
  // Until this runs the log counts as closed. Tests that leave it out, or call it late, are about
  // what happens then.
  void Open() {
    record.Build(view);
    record.Init();
    record.CheckRefresh(true);
  }
  bool World(const std::string& msg, const std::string& name = "a", int vip = 0) {
    return record.AppendRecord(msg, ChatRoomRecord::MSGTYPE_WORLD, name, "7", {.mLevel = vip});
  }
};

TEST_F(ChatLog, WritesWhoSaysWhat) {
  Open();
  // Each row holds the message, the name, the level and the line it becomes. A level of 99 is
  // written as VIP, and 750 milliseconds as 0.75. A name such as "[msg]" is not filled in again,
  // and a sign that was already escaped is not escaped twice.
  const std::tuple<std::string, std::string, int, std::string> said[] = {
      {"hi", "a", 5, "[世界]V57|a|a: hi"},
      {R"({"type":"text","msg":"hi"})", "a", 99, "[世界]VIP7|a|a: hi"},
      {"hi", "", 5, "7||hi"},  // nobody says it
      {"<img src=\"x\"> &lt;", "[msg]", 0,
       "[世界]7|[msg]|[msg]: &lt;img src=&quot;x&quot;&gt; &lt;"},
      {R"({"type":"sound","id":"a-1","time":750})", "a", 0,
       "[世界]7|a|a: <a href=\"event:chatsoundPlay&a-1\"><img "
       "src=\"class_soundPlayMv\"></img></a>0.75秒"},
  };
  for (const auto& [msg, name, vip, shown] : said) {
    view->text.clear();
    EXPECT_TRUE(World(msg, name, vip));
    EXPECT_EQ(view->text, shown + "\n");
  }
  view->text.clear();
  // Refused lines answer false: an empty text, a sound whose id contains a path, and somebody who
  // speaks on the game's own channel.
  EXPECT_FALSE(World(""));
  EXPECT_FALSE(World(R"({"type":"sound","id":"../x"})"));
  EXPECT_FALSE(record.AppendRecord("hi", ChatRoomRecord::MSGTYPE_GAME, "a", "7", {}));

  // Shows one private line as seen by the player "1". Whichever end is himself is shown as 你,
  // while the name that goes into the link stays n1.
  const auto whisper = [&](const char* from, const char* to) {
    view->text.clear();
    record.AppendRecord("hi", ChatRoomRecord::MSGTYPE_PERSON, std::string("n") + from, from,
                        {.mLevel = 10, .oLevel = 3, .uid = to, .uname = std::string("n") + to});
    return view->text;
  };
  EXPECT_EQ(whisper("1", "7"), "V10你>V3n7|7|n7: hi\n");
  EXPECT_EQ(whisper("7", "1"), "V10n7>V3你|1|n1: hi\n");
}

TEST_F(ChatLog, FacesAreFoundByTheirCodes) {
  ChatroomConfig config;
  // At most two faces a line, so the third "/wx" below stays text.
  config.iconLimit = 2;
  config.iconFace = {{"wx", "face_smile", "[微笑]"}, {"笑😀", "face_laugh", ""}};
  const std::string smile = "<img src=\"class_face_smile\"></img>";
  const std::pair<std::string, std::string> texts[] = {
      {"a/wxb", "a" + smile + "b"},
      {"/wx/wx/wx", smile + smile + "/wx"},
      {"/w/wx", "/w" + smile},
      {"/abcdefghwx 1/2", "/abcdefghwx 1/2"},
      {"/笑😀", "<img src=\"class_face_laugh\"></img>"},
  };
  // A code counts only right behind its slash: "/w/wx" keeps its first piece and finds the face at
  // the second slash, and "wx" at the end of a longer word is no face. Codes may hold signs of
  // several bytes.
  for (const auto& [text, markup] : texts) EXPECT_EQ(WithFaces(text, config), markup);
  // The record answers from its own configuration, not from the one made above.
  EXPECT_EQ(record.GetIconDesc("face_smile"), "[微笑]");
  EXPECT_EQ(record.GetIconDesc("soundPlayMv"), "[语音]");
}

TEST_F(ChatLog, EachChannelHasItsLines) {
  // Written before the log is open, yet it still counts among the lines shown later.
  World("w1");
  Open();
  World("w2");
  record.AppendRecord("g", ChatRoomRecord::MSGTYPE_GROUP, "a", "7", {});
  EXPECT_TRUE(record.AppendText("system"));
  const auto shown = [&](int channel) {
    record.SetRecordChannel(channel);
    return std::count(view->text.begin(), view->text.end(), '\n');
  };
  // World shows w1, w2, the guild's g and the system's line, whereas the guild's tab has only the
  // last two of these.
  EXPECT_EQ(shown(ChatRoomRecord::MSGTYPE_WORLD), 4);
  EXPECT_EQ(shown(ChatRoomRecord::MSGTYPE_GAME), 1);
  EXPECT_EQ(shown(ChatRoomRecord::MSGTYPE_PERSON), 1) << "what the log itself says is for all";
  EXPECT_EQ(shown(ChatRoomRecord::MSGTYPE_GROUP), 2);
  // An unknown channel changes nothing: the guild's two lines stay in view, as the next check
  // needs.
  EXPECT_EQ(shown(-1), 2);
  World("w3");
  EXPECT_EQ(view->text, "G a: g\nsystem\n") << "a tab shows its own lines";

  // A full list keeps its newest lines.
  for (int i = 0; i < 99; ++i) World(std::to_string(i));
  // Of the 102 world lines written by now most have gone. The last one shown has to be 98, the
  // newest.
  EXPECT_EQ(shown(ChatRoomRecord::MSGTYPE_WORLD), 25 + 3);
  EXPECT_TRUE(view->text.ends_with("98\n"));
  record.ClearScreen();
  EXPECT_EQ(view->text, "");

  // Afterwards the log takes nothing more, and a line that comes late is refused.
  record.ReleaseData();
  record.dispose();
  EXPECT_FALSE(World("late"));
  EXPECT_FALSE(record.AppendText("late"));
}

TEST_F(ChatLog, WhileItIsClosedTheHubHearsWhatIsFresh) {
  constexpr double kHour = 3'600'000;
  const double now = double(test.game.clock.GetTime());
  // Two hours and one minute, in milliseconds. Each line has its age as its text, so the hub's
  // 60000 shows that only the younger one was passed on.
  for (const double age : {2 * kHour, 60'000.0}) {
    record.AppendRecord(std::to_string(int(age)), ChatRoomRecord::MSGTYPE_GROUP, "a", "7",
                        {.time = now - age});
  }
  EXPECT_EQ(hub, "G a: 60000\n");
  Open();
  // With the log open the line goes to the view, and the hub hears nothing more.
  World("w");
  EXPECT_EQ(hub, "G a: 60000\n");
}

// Whoever never opens the chat hears it for days.
TEST_F(ChatLog, AClosedLogStaysShortAndSoDoNames) {
  for (int i = 0; i < 1000; ++i) World("w");
  for (int channel = 0; channel < ChatRoomRecord::kChannels; ++channel) {
    EXPECT_LE(record.lines(channel).size(), 100u) << channel;
  }
  StreamEvent said(
      StreamEvent::WORLDCHANNEL, 0, 0, protocol::PACKAGECODE_WORLDC,
      Value::Record({{"uid", "7"}, {"name", std::string(60'000, 'W')}, {"msg", "hi"}}));
  // A name of 60,000 letters that comes in from the stream is cut before it reaches the markup,
  // and LineOf keeps within the width it is given.
  stream.Dispatch(said);
  EXPECT_LT(record.lines(ChatRoomRecord::MSGTYPE_WORLD).back()->markup.size(), 300u);
  EXPECT_LT(LineOf(std::string(60'000, 'W'), 20, 0, false, 200)->width(), 200);
}

TEST_F(ChatLog, ATappedLinkNamesSomebodyOrPlaysAVoice) {
  std::string told;
  record.Listen(ChatroomEvent::CLICKONE, [&](base::Event& event) {
    const auto& click = static_cast<const ChatroomEvent&>(event);
    told += click.uid + "=" + click.nickName + " ";
  });
  record.playSound = [&](const std::string& id, const auto&) { told += "voice " + id + " "; };
  // The first bar alone divides uid and name, so "7|a|b" gives 7 and "a|b". A uid without a name
  // still counts; a name without a uid, or an empty link, does nothing.
  for (const char* target :
       {"event:7|a|b", "event:7", "event:|a", "event:chatsoundPlay&x1.2", ""}) {
    record.OnLink(target, {});
  }
  EXPECT_EQ(told, "7=a|b 7= voice x1.2 ");
}

// ---- What the player says

TEST_F(ChatLog, WhatCannotBeSentStaysInTheInput) {
  Open();
  // Tries to send on a channel and checks that it was refused. The result is what the input should
  // hold now, with a text of its own for the case that nothing was said about it.
  const auto say = [&](const std::string& text, int channel) {
    record.inputType = channel;
    view->text.clear();
    const auto said = speech.SendMessage(text);
    EXPECT_FALSE(said.sent);
    return said.input.value_or("(as it was)");
  };
  // Blanks alone are the one case here that empties the input; the others give the text back.
  EXPECT_EQ(say("  ", ChatRoomRecord::MSGTYPE_WORLD), "");
  EXPECT_EQ(view->text, "<font size=\"20\" color=\"#ff0000\">不能发送空消息</font>\n");
  EXPECT_EQ(say("hi", ChatRoomRecord::MSGTYPE_PERSON), "hi");
  EXPECT_EQ(say("hi", ChatRoomRecord::MSGTYPE_GROUP), "hi");
  EXPECT_EQ(view->text, record.config().noGuild + "\n");
  // No connection: no waiting time begins, and the same text may be tried again.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(say("hi", ChatRoomRecord::MSGTYPE_WORLD), "hi");
    EXPECT_EQ(view->text, record.config().notConnected + "\n");
  }
  EXPECT_FALSE(speech.MaySpeak(ChatRoomRecord::MSGTYPE_WORLD, ""));
}

TEST_F(ChatLog, ListedWordsBecomeStars) {
  const auto filter = [&](const char* keys, const char* text, int length = 0, bool recurse = true) {
    speech.SetFilterKeys(base::ParseJson(keys));
    return speech.StringFilter(text, length, recurse);
  };
  // The place in the list is the length of its words in letters: none at 0, "c" at 1, "ab" and
  // "笨蛋" at 2.
  const char* keys = R"([null,{"c":true},{"ab":true,"笨蛋":true}])";
  EXPECT_EQ(filter(keys, "abcab"), "*****");
  // Without going on to other lengths only words of two letters are starred, so the c stays.
  EXPECT_EQ(filter(keys, "abcab", 2, false), "**c**");
  // One star for each letter, not for each byte.
  EXPECT_EQ(filter(keys, "大笨蛋!a"), "大**!a");
  // Begins at length 3, where nothing is listed, and does not go back to the shorter "ab" and "c".
  EXPECT_EQ(filter(keys, "abc", 3), "abc");
  // No list, an empty one or an empty word leave the text alone. An empty word would otherwise
  // match everywhere.
  for (const char* none : {"null", "[]", "[null]", R"([{"":true}])"}) {
    EXPECT_EQ(filter(none, "abc"), "abc");
  }
}

TEST_F(ChatLog, AMessageFromTheServerFindsItsPlace) {
  Open();
  const auto tell = [&](StreamEvent event) {
    view->text.clear();
    stream.Dispatch(event);
    return view->text;
  };
  const Value world = Value::Record({{"uid", "7"}, {"name", "a"}, {"msg", "hi"}, {"vip", 5}});
  EXPECT_EQ(tell({StreamEvent::WORLDCHANNEL, 0, 0x05000000, protocol::PACKAGECODE_WORLDC, world}),
            "[世界]V57|a|a: hi\n");
  EXPECT_EQ(tell({StreamEvent::GROUPCHANNEL, 0, 0x05000000, protocol::PACKAGECODE_GROUPC, world}),
            "G a: hi\n");
  // Code 0 is a sign-in that worked and brings a welcome, but only the first time. Any line for
  // code 1 would be wrong here.
  EXPECT_NE(tell({StreamEvent::LOGINRESPONSE, 0, 0, protocol::PACKAGECODE_LOGINR, 0}), "");
  EXPECT_EQ(tell({StreamEvent::LOGINRESPONSE, 0, 0, protocol::PACKAGECODE_LOGINR, 0}), "")
      << "one welcome is enough";
  EXPECT_EQ(tell({StreamEvent::LOGINRESPONSE, 0, 0, protocol::PACKAGECODE_LOGINR, 1}), "");
  // The answer does not say whom it is about, so the adapter takes the name noted here and escapes
  // it for the markup.
  adapter.personTargetName = "<Tom>";
  const std::string offline =
      tell({StreamEvent::PERSONRESPONSE, 0, 0, protocol::PACKAGECODE_PERSONR, protocol::kOffline});
  EXPECT_NE(offline.find("&lt;Tom&gt;"), std::string::npos);
  int commands = 0;
  adapter.Listen(ChatroomEvent::COMMAND, [&](base::Event&) { ++commands; });
  // A command leaves no line in the log and goes to the listeners instead.
  EXPECT_EQ(tell({StreamEvent::WORLDCHANNELCMD, 0, 0, protocol::PACKAGECODE_WORLDCMDC, world}), "");
  EXPECT_EQ(commands, 1);
}

}  // namespace
}  // namespace social
