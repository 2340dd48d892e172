// Players talk with each other, over the true server.
#include <gtest/gtest.h>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "common/encoding.h"
#include "core/server/game_server.h"
#include "localserver/chat/chat_server.h"
#include "protocol/request.h"
#include "tests/social/social_game.h"

namespace social {
namespace {

using base::Value;
using protocol::ChatCode;

// What the game server answers to a form.
Value Post(WholeGame& game, const std::string& address,
           std::vector<std::pair<std::string, std::string>> form) {
  std::optional<Value> reply;
  game.http->Fetch(
      {.address = game.server.address() + address,
       .method = platform::net::Method::Post,
       .form = std::move(form)},
      [&](const platform::net::Response& answer) { reply = common::PhpParse(*answer.bytes); }, {});
  // The callback runs later and writes into a local of this function, so the wait has to come
  // before the return.
  EXPECT_TRUE(game.Await([&] { return reply.has_value(); }));
  return reply.value_or(Value());
}
// Speaks for whoever owns the session: uid and mark come from it, not from the running game, so
// one test can act as several players. The payload must be something PhpStringify can write, since
// its result is dereferenced at once.
Value Call(WholeGame& game, const core::Session& who, protocol::Request request, Value payload) {
  return Post(game, "logic.php",
              {{"type", std::to_string(int(request))},
               {"uid", who.uid},
               {"mark", who.session},
               {"info", *common::PhpStringify(payload)}});
}

// Changes the name at the server, past the client of the running game. The reply is dropped; a
// test sees whether it worked by the name that others hear.
void Rename(WholeGame& game, const core::Session& who, const std::string& name) {
  Call(game, who, protocol::Request::CHANGE_NICKNAME,
       Value::Record({{"nickName", base::EncodeBase64(name)}}));
}
// The name doubles as maccode, so different names sign in with different codes. Uid and session
// are the first entries of their lists in the reply, and both must be filled in before Rename,
// which sends them.
core::Session SignIn(WholeGame& game, const std::string& name) {
  const Value reply = Post(game, "getsession.php", {{"maccode", name}});
  core::Session who;
  who.uid = reply["uid"][0].toText();
  who.session = reply["session"][0].toText();
  Rename(game, who, name);
  return who;
}

// Somebody else who plays: only his connection, and what he hears.
struct Friend {
  Friend(WholeGame& game, const std::string& name) : Friend(game, name, SignIn(game, name)) {}
  // With the session of somebody who is in already.
  Friend(WholeGame& game, const std::string& name, const core::Session& session)
      : game(game), who(session), stream(game.driver.time, *game.http, base::Random(2)) {
    // The listeners stand before Init, or the answer to the login could pass unheard. An event
    // type missing from this list leaves no trace in heard, and waiting for it with Hears would
    // fail.
    for (const auto type :
         {StreamEvent::LOGINRESPONSE, StreamEvent::WORLDCHANNEL, StreamEvent::GROUPCHANNEL,
          StreamEvent::PERSONCHANNEL, StreamEvent::GROUPRESPONSE, StreamEvent::PERSONRESPONSE,
          StreamEvent::WORLDRESPONSE, StreamEvent::RELOGIN, StreamEvent::CONNECTCLOSE}) {
      stream.Listen(type, [this](base::Event& event) {
        // One event makes one line, the type with its data right behind it: a loginresponse with
        // the number 0 reads loginresponse0, and a channel message reads groupchannel{...}.
        heard += event.type.text() + base::WriteJson(event.data).value() + "\n";
      });
    }
    stream.Init({.uid = who.uid,
                 .name = name,
                 .configURL = game.server.address() + "socket.xml",
                 .proof = base::Sha256Bytes(who.session)});
    EXPECT_TRUE(Hears("loginresponse0"));
  }
  // Once; what came before it is forgotten too.
  bool Hears(const std::string& what) {
    std::size_t at = 0;
    const bool came = game.Await([&] { return (at = heard.find(what)) != heard.npos; });
    if (came) heard.erase(0, at + what.size());
    return came;
  }
  // The result is what the stream says to the sending. A refusal by the server comes later, as a
  // response event, and is found with Hears.
  bool Says(const std::string& text, ChatCode code, const std::string& to = "") {
    return stream.SocketMessage(protocol::ChatPayload{.msg = text}.Write(), code, to);
  }

  // Founds a guild and lets this player in.
  void LiveWith(const core::Session& player) {
    using enum protocol::Request;
    Call(game, who, GUILD_CREATE, Value::Record({{"name", "面馆"}, {"pic", "1"}}));
    const Value own =
        Call(game, who, GETINFO_USER, Value::Record({{"p", Value::List({"0|gang"})}}));
    // The path in the reply follows the one asked for, 0|gang. The application below needs this
    // id, and must itself be there before the founder can answer it.
    const Value guild = own["returndata"]["0"]["gang"]["id"];
    Call(game, player, GUILD_APPLY, Value::Record({{"gang_id", guild}, {"apMsg", ""}}));
    Call(game, who, GUILD_ANSWER_APPLICATION, Value::Record({{"auid", player.uid}, {"dt", "0"}}));
  }

  WholeGame& game;
  const core::Session who;
  Stream stream;
  std::string heard;
};

// Joins the whole client with its chat: ComeIn connects it, Says sends through the client's own
// speech, and Reads looks for what arrived. A Friend beside it shows what the server passed on to
// others.
struct ChatGame : SocialGame {
  using SocialGame::SocialGame;

  Chat& chat = social.chat;
  // Grows through the whole test and is not cut like heard, so Reads also finds old lines; a check
  // for something new needs words that were not used before.
  std::string log;

  // What the log gets while its screen is closed.
  bool ComeIn() {
    game.facade.AddEventListener(
        core::ModuleConfige::safehouse, core::ConstSafeHouse::cmdTypeChatroomMsgUpdate,
        [this](core::NoticeEvent& event) { log += event.body["text"].textOr("?") + "\n"; });
    return ComeHome() && Await([this] { return chat.stream.IsActive(); });
  }
  bool Reads(const std::string& what) {
    return Await([&] { return log.find(what) != log.npos; });
  }
  // Waits out the time between two messages.
  bool Says(const std::string& text, int channel = ChatRoomRecord::MSGTYPE_WORLD) {
    Step(200);
    chat.record.inputType = channel;
    return chat.speech.SendMessage(text).sent;
  }
};

TEST(Chat, TheHubsTickerSpeaks) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  test.server.chat().Speak("今天红帽子特别多/wx");
  ASSERT_TRUE(test.Reads("今天红帽子特别多"));
  test.Step(20);
  test.Save("chat_ticker");
  EXPECT_TRUE(test.Shows("[世界] 阿杰: 今天红帽子特别多[微笑]"));
}

TEST(Chat, TwoPlayersTalkInAllChannels) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  Rename(test, test.game.session, "阿福");
  test.Update({"4|nickName|" + base::EncodeBase64("阿福")});
  Friend other(test, "糖葫芦");
  other.LiveWith(test.game.session);
  test.Heartbeat();  // by which he learns of it
  using enum ChatRoomRecord::Channel;

  // Three rewritings in one line: the angle brackets are escaped, 笨蛋 becomes two stars, and /wx
  // travels as it is until the receiving client turns it into a picture.
  ASSERT_TRUE(test.Says("大家好 <img> /wx 笨蛋"));
  EXPECT_TRUE(other.Hears("大家好 &lt;img&gt; /wx **"));
  EXPECT_TRUE(test.Reads("大家好 &lt;img&gt; <img src=\"class_face_smile\"></img> **"));
  // Says has waited out the gap, so it is the repeated text that is refused.
  EXPECT_FALSE(test.Says("大家好 <img> /wx 笨蛋"));  // once more
  ASSERT_TRUE(test.Says("街坊们", MSGTYPE_GROUP));
  EXPECT_FALSE(test.chat.speech.SendMessage("too fast").sent);
  EXPECT_TRUE(
      other.Hears("groupchannel{\"uid\":\"" + test.game.session.uid + "\",\"name\":\"阿福\""));
  EXPECT_TRUE(other.Says("我在", protocol::PACKAGECODE_GROUP));
  EXPECT_TRUE(test.Reads("糖葫芦</font></a></b>: 我在"));

  test.chat.adapter.talkTargetID = other.who.uid;
  ASSERT_TRUE(test.Says("悄悄话", MSGTYPE_PERSON));
  EXPECT_TRUE(other.Hears("悄悄话"));
  EXPECT_TRUE(test.Reads("你</font></a></b> 对"));
  EXPECT_TRUE(other.Says("嘘", protocol::PACKAGECODE_PERSON, test.game.session.uid));
  EXPECT_TRUE(test.Reads("嘘"));

  test.chat.adapter.talkTargetID = "101";  // an invented neighbour
  ASSERT_TRUE(test.Says("在吗", MSGTYPE_PERSON));
  EXPECT_TRUE(test.Reads("阿杰</font></a></b> 对"));
}

TEST(Chat, ATypedLineComesBack) {
  ChatGame test({.newcomer = R"({"0":{"guideRemember":{"first":1}},"4":{"nickName":"5aSc"}})"});
  ASSERT_TRUE(test.ComeIn());
  Friend other(test, "糖葫芦");
  ASSERT_TRUE(test.Tap("chatSpr") && test.Until([&] { return test.Shows("input"); }, 0.1));
  ASSERT_TRUE(test.Tap("input"));
  test.driver.Type("楼上的，吃面吗？/cl");
  test.driver.Key(platform::app::key::kEnter);
  EXPECT_TRUE(other.Hears("楼上的，吃面吗？/cl"));
  other.Says("来了来了/wx", protocol::PACKAGECODE_WORLD);
  // Both have come back when the other one hears himself.
  EXPECT_TRUE(other.Hears("来了来了"));
  const auto shows = [&](const char* part) {
    // The chat screen is open now, so the check goes to the record and not to the log, which
    // listens for what comes while it is closed.
    const auto& lines = test.chat.record.lines(ChatRoomRecord::MSGTYPE_WORLD);
    return std::ranges::any_of(
        lines, [&](const auto& line) { return line->markup.find(part) != std::string::npos; });
  };
  EXPECT_TRUE(test.Await([&] { return shows("吃面吗？") && shows("来了来了"); }));
  test.Step(3);
  test.Save("chat_talk");
}

TEST(Chat, WhoIsBlockedFallsSilent) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  const auto command = [&](core::Text type) {
    test.game.facade.DispatchEvent(
        core::ModuleConfige::chatroom, core::ConstChatRoom::cmdChatroom,
        base::Value::Record({{"type", type}, {"uid", "101"}, {"name", "阿<b>杰"}}));
    test.Step(30);
  };
  // The hub speaks first and the player after it. Once the player's line is in the log, the hub's
  // would be there too, so its absence means blocked and not late.
  const auto hears = [&](const std::string& text) {
    test.server.chat().Speak(text);
    test.Says("然后" + text);
    EXPECT_TRUE(test.Reads("然后" + text));
    // The colon and blank before the text keep the player's own line from matching: it has 然后
    // between them.
    return test.log.find(": " + text) != std::string::npos;
  };
  using namespace core::ConstChatRoom;
  test.game.SetState(core::STATE_CHARROOM);
  test.Step(30);
  // An answer that is lost on its way can be asked for again.
  const auto loseAnswer = [&] {
    test.server.FailNext("1202", localserver::LocalServer::Failure::CutOff);
  };
  loseAnswer();
  // The expected state for each round: the answer to the first request is lost, so 101 is still
  // not blocked; the second request gets through and blocks him.
  for (const bool blocked : {false, true}) {
    command(eventType_black);
    EXPECT_NE(test.message().find("阿&lt;b>杰"), std::string::npos);
    test.Tap("btn_y");
    test.Step(30);
    EXPECT_TRUE(test.Until([&] { return test.chat.users.IsBlack("101") == blocked; }));
  }
  command(cmdTypeClose);
  EXPECT_EQ(test.game.facade.curState(), core::STATE_HOUSE);
  EXPECT_FALSE(hears("听得到吗"));
  loseAnswer();
  // The first of the two loses its answer again, the second one lifts the block.
  for (int i = 0; i < 2; ++i) command(eventType_black_cancel);
  EXPECT_TRUE(hears("我又来了"));
}

TEST(Chat, TheServerRefusesWhatCannotBePassedOn) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  Friend one(test, "a");
  one.Says("hi", protocol::PACKAGECODE_GROUP);
  EXPECT_TRUE(one.Hears("groupresponse1"));
  one.Says("hi", protocol::PACKAGECODE_PERSON, "9999");
  EXPECT_TRUE(one.Hears("personresponse6"));
  one.Says(std::string(5000, 'x'), protocol::PACKAGECODE_WORLD);
  EXPECT_TRUE(one.Hears("worldresponse1"));
  one.Says("to myself", protocol::PACKAGECODE_PERSON, one.who.uid);
  EXPECT_TRUE(one.Hears("to myself"));
  // Pieces of any size make the same words.
  auto& server = test.server.chat();
  server.SplitInto(1);
  server.Speak("in crumbs");
  EXPECT_TRUE(one.Hears("in crumbs"));
  server.SplitInto(0);
  server.Hold(true);
  server.Speak("first");
  server.Speak("second");
  server.Hold(false);
  // Hears cuts away everything up to its match, so had second come before first, it would be gone
  // and the next check would fail.
  EXPECT_TRUE(one.Hears("first"));
  EXPECT_TRUE(one.Hears("second"));
}

TEST(Chat, ComesBackWithTheServerAndChangesItsName) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  auto& server = test.server.chat();
  server.Leave();
  ASSERT_TRUE(test.Await([&] { return !test.chat.stream.IsActive(); }));
  EXPECT_FALSE(test.Says("hi"));
  server.ComeBack();
  test.chat.stream.ResetAccount(test.game.session.uid, "阿福");  // what wants to be told now
  ASSERT_TRUE(test.Await([&] { return test.chat.stream.IsActive(); }));

  Friend other(test, "a");
  Rename(test, test.game.session, "阿寿");
  ASSERT_TRUE(test.Says("新名字"));
  EXPECT_TRUE(other.Hears("阿寿"));
}

// Of two programs with one player, the later one talks.
TEST(Chat, ASecondSignInShutsTheFirstOneOut) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  Friend second(test, "again", test.game.session);
  ASSERT_TRUE(test.Await([&] { return !test.chat.stream.IsActive(); }));
  // Time for the first one to sign in again and push the second out; the checks below show that it
  // does not.
  test.driver.Advance(30'000);
  EXPECT_FALSE(test.Says("hi"));
  EXPECT_TRUE(second.Says("hi", protocol::PACKAGECODE_WORLD));
  EXPECT_TRUE(second.Hears("hi"));
}

// Nothing of him is left for the one who signs in next.
TEST(Chat, WhoSignsOutIsGone) {
  ChatGame test;
  ASSERT_TRUE(test.ComeIn());
  // Two traces of this player, an entry for 101 and a talk target, which the last two checks
  // expect to be gone.
  test.Update({"5|goout|{\"u101\":{\"nickName\":\"\",\"headPic\":3}}"});
  test.chat.adapter.talkTargetID = "101";
  Friend other(test, "a");
  const std::string uid = test.game.session.uid;
  test.game.RestartGame();
  const auto answer = [&] {
    // Emptied first so that heard holds just the answer to this message, which the loop compares
    // whole, with its line end.
    other.heard.clear();
    other.Says("hi", protocol::PACKAGECODE_PERSON, uid);
    test.Await([&] { return !other.heard.empty(); });
    return other.heard;
  };
  // While the old connection still counts, the message gets another answer and is sent again. The
  // bound ends the loop if that never changes, and the check after it tells the two endings apart.
  for (int i = 0; i < 100'000 && answer() != "personresponse6\n";) ++i;  // until the server notices
  EXPECT_EQ(other.heard, "personresponse6\n");

  ASSERT_TRUE(test.Until([&] { return test.Shows(WholeGame::kQuickStart); }));
  ASSERT_TRUE(test.Tap(WholeGame::kQuickStart));
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }));
  ASSERT_TRUE(test.Await([&] { return test.chat.stream.IsActive(); }));
  EXPECT_FALSE(test.chat.users.IsBlack("101"));
  EXPECT_EQ(test.chat.adapter.talkTargetID, "");
}

}  // namespace
}  // namespace social
