// The chat's connection, against a server that a test plays by hand.
#include "social/chat/stream.h"

#include <gtest/gtest.h>

#include <asio.hpp>
#include <optional>
#include <thread>

#include "base/codec/json.h"
#include "tests/support/hand_time.h"
#include "tests/support/net/scripted_http.h"

namespace social {
namespace {

using asio::ip::tcp;
using base::Bytes;
using protocol::Frame;

// Set in the packageID of a later sign-in beside the running count, so 4 | kAgain is frame 4 and
// not a count that began again at 1.
constexpr std::uint32_t kAgain = protocol::kAgain;

// Each test plays both ends in one thread. The stream under test runs on hand-driven time and
// scripted HTTP, while the server side is a real loopback socket with blocking calls. The order of
// the members matters: the acceptor needs the context, the port is read from the acceptor, and the
// stream is built from time and http.
struct StreamTest : testing::Test {
  asio::io_context context;
  // Port 0 lets the system choose a free one, which the scripted configuration then passes on to
  // the stream.
  tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  const std::string port = std::to_string(acceptor.local_endpoint().port());
  HandTime time;
  ScriptedHttp http;
  Stream stream{time, http, base::Random(1)};
  std::optional<tcp::socket> server;
  protocol::FrameCutter received;
  std::string heard;  // "worldchannel{…} "

  void SetUp() override {
    // The events gather in one string, so a test can compare their order and content at once, and
    // an unexpected one spoils the comparison. An event without data is written as null, as in
    // "connectclosenull ".
    for (const auto type :
         {StreamEvent::LOGINRESPONSE, StreamEvent::WORLDCHANNEL, StreamEvent::PERSONCHANNEL,
          StreamEvent::MAP_ADDPLAER, StreamEvent::MAP_MOVE, StreamEvent::VIPCHANGE,
          StreamEvent::URL_DATA, StreamEvent::RELOGIN, StreamEvent::CONNECTCLOSE}) {
      stream.Listen(type, [this](base::Event& event) {
        heard += event.type.text() + base::WriteJson(event.data).value() + " ";
      });
    }
  }
  void Init(const std::string& head = "") {
    stream.Init({.uid = "1024", .name = "阿福", .configURL = "http://s/socket.xml"});
    http.last().Reply("<any><domain>127.0.0.1</domain><port>" + port + "</port><tgwhead>" + head +
                      "</tgwhead></any>");
  }
  // Lets the stream come in; it says its name first.
  Frame Join() {
    // No head here: its bytes would come before the first frame, and Read() hands all it gets to
    // the frame cutter.
    Init();
    return Accept();
  }
  // Blocks until a connection arrives, and hand time stands still meanwhile. A test must therefore
  // have answered the configuration or advanced past the waiting time before it calls this.
  Frame Accept() {
    // Half a frame left from an earlier connection would be taken for the start of this one's
    // first frame.
    received.Clear();
    server = acceptor.accept();
    EXPECT_TRUE(time.Until([this] { return stream.IsActive(); }));
    return Read();
  }
  // Blocks until a whole frame is there, so call it only when one is due. Bytes beyond that frame
  // stay in received, and the next call looks there before it reads the socket.
  Frame Read() {
    std::array<std::uint8_t, 1000> piece;
    while (true) {
      if (auto frame = received.Next()) return *frame;
      received.Room().Write(std::span(piece).first(server->read_some(asio::buffer(piece))));
    }
  }
  void Say(std::uint32_t code, std::string_view payload, std::uint32_t packageID = 0) {
    Bytes bytes;
    protocol::BuildFrame(bytes, {.packageID = packageID,
                                 .seconds = 60,
                                 .code = code,
                                 .payload = base::MakeRef<Bytes>(payload)});
    asio::write(*server, asio::buffer(bytes.data(), bytes.size()));
  }
  bool Hears(const std::string& what) {
    return time.Until([&] { return heard.find(what) != heard.npos; });
  }
};

TEST_F(StreamTest, SignsInAndCountsItsFrames) {
  EXPECT_FALSE(stream.SocketMessage("early", protocol::PACKAGECODE_WORLD));
  const Frame login = Join();
  EXPECT_EQ(login.code, protocol::PACKAGECODE_LOGIN);
  EXPECT_EQ(login.packageID, 1u);
  std::string texts;
  // ReadText moves the payload's reading place on, so left() below counts only the bytes after
  // these four texts.
  for (int i = 0; i < 4; ++i) texts += protocol::ReadText(*login.payload).value_or("?") + "|";
  EXPECT_EQ(texts, "-1|1024|阿福|0|");
  EXPECT_EQ(login.payload->left(), 6u);

  time.Advance(Stream::SOCKETHEARTTIME);
  const Frame heart = Read();
  EXPECT_EQ(heart.code, protocol::PACKAGECODE_HEART);
  EXPECT_EQ(heart.packageID, 2u);
  EXPECT_FALSE(stream.SocketMessage("", protocol::PACKAGECODE_WORLD));
  EXPECT_FALSE(stream.SocketMessage("hi", protocol::PACKAGECODE_PERSON));
  EXPECT_TRUE(stream.SocketMessage("hi", protocol::PACKAGECODE_PERSON, "7"));
  // The length is given because a view made from the bare literal would end at its first zero. The
  // target comes first, then the text, each closed by a zero.
  EXPECT_EQ(Read().payload->view(), std::string_view("7\0hi\0", 5));
  EXPECT_TRUE(stream.ResetAccount("1024", "阿寿", "5"));
  // The count goes on when the account changes; only the mark is added.
  EXPECT_EQ(Read().packageID, 5u | kAgain);
  EXPECT_TRUE(stream.MapSendMove({1, 2, 3, 4, 5, 6}));
  const Frame move = Read();
  // Moves stand outside the count and carry 0. Their six numbers take four bytes each, hence 24.
  EXPECT_EQ(move.packageID, 0u);
  EXPECT_EQ(move.payload->size(), 24u);
}

TEST_F(StreamTest, AsksAgainWhereTheServerIsWhenSomebodyWantsToSpeak) {
  stream.Init({.uid = "1024", .name = "阿福", .configURL = "http://s/socket.xml"});
  for (int i = 0; i < 3; ++i) stream.SocketMessage("early", protocol::PACKAGECODE_WORLD);
  EXPECT_EQ(http.asked.size(), 1u) << "it is on its way";
  http.last().Fail("lost");
  // This message is lost, but it sets off the second question, which the next line counts. While a
  // question was still open, the three early ones set off none.
  EXPECT_FALSE(stream.SocketMessage("hi", protocol::PACKAGECODE_WORLD));
  EXPECT_EQ(http.asked.size(), 2u);
  http.last().Reply("<any><domain>127.0.0.1</domain><port>" + port + "</port></any>");
  EXPECT_EQ(Accept().packageID, 1u);
  stream.Release();
  stream.SocketMessage("bye", protocol::PACKAGECODE_WORLD);
  EXPECT_EQ(http.asked.size(), 2u) << "nobody is signed in";
}

TEST_F(StreamTest, SaysTheServersHeadFirst) {
  // The configuration holds backslashes and letters, not control characters; the stream must turn
  // them into real line ends. That makes seven bytes, and the eighth already belongs to what
  // follows the head.
  Init("GET\\r\\n\\r\\n");
  server = acceptor.accept();
  ASSERT_TRUE(time.Until([this] { return stream.IsActive(); }));
  char first[8];
  asio::read(*server, asio::buffer(first));
  EXPECT_EQ(std::string_view(first, 8), "GET\r\n\r\n\x06");
}

TEST_F(StreamTest, TellsWhatItHears) {
  Join();
  // Each number equals its place, so two fields read in the wrong order would show in the expected
  // text.
  const auto floats = [](int count) {
    Bytes bytes;
    for (int i = 0; i < count; ++i) bytes.WriteF32(float(i));
    return std::string(bytes.view());
  };
  using namespace std::string_literals;
  // The s suffix keeps the zeros inside the payloads. The 0x85 at the top of the first chat line's
  // id comes out as vip 5, while id 0 gives no vip at all. The level byte 0xC8 is read unsigned as
  // 200, the vip byte 0xFF signed as -1. The "hi" without its closing zero only costs the event
  // its msg. "\xC8" stands apart from "b", which would otherwise count as a further hex digit.
  const std::tuple<int, std::string, std::uint32_t> said[] = {
      {protocol::PACKAGECODE_LOGINR, "\0\0\0\0"s, 0},
      {protocol::PACKAGECODE_LOGINR, "\0\0\0"s, 0},  // ends within its number
      {protocol::PACKAGECODE_WORLDC, "7\0a\0hi\0"s, 0x85000000},
      {protocol::PACKAGECODE_PERSONC, "7\0a\0"s + "8\0b\0hi"s, 0},
      {99, "x", 0},  // nobody knows this word
      {protocol::PACKAGECODE_MOVEC, "", 0},
      {protocol::PACKAGECODE_MOVEC, "7\0"s + floats(6), 0},
      {protocol::PACKAGECODE_ADDPLAYERC,
       "7\0a\0\xC8"s + "b\0"s + floats(7) + "act\0"s + floats(1) + "g\0"s, 0},
      {protocol::PACKAGECODE_SETVIPC, "7\0\xFF"s, 0},
      {protocol::PACKAGECODE_URLC, "\0\0\0\2ab"s, 0},
      {protocol::PACKAGECODE_RELOGIN, "\0\0\0\1"s, 0},  // of no concern
      {protocol::PACKAGECODE_LOGINR, "\0\0\0\2"s, 0},
  };
  for (const auto& [code, payload, id] : said) Say(code, payload, id);
  // The last frame serves as an end mark: frames arrive in order, so once 2 is heard, those before
  // it have been dealt with.
  ASSERT_TRUE(Hears("loginresponse2"));
  EXPECT_EQ(
      heard,
      R"(loginresponse0 worldchannel{"uid":"7","name":"a","msg":"hi","vip":5} )"
      R"(personchannel{"suid":"7","sname":"a","tuid":"8","tname":"b"} )"
      R"(move{"playerID":"7","posX":0,"posY":1,"posZ":2,"targetX":3,"targetY":4,"targetZ":5} )"
      R"(addplayer{"playerID":"7","playerName":"a","level":200,"bodyID":"b","posX":0,)"
      R"("posY":1,"posZ":2,"targetX":3,"targetY":4,"targetZ":5,"speed":6,"actionID":"act",)"
      R"("angle":0,"groupID":"g"} )"
      R"(vipchange{"playerID":"7","vip":-1} urldata{"url":"ab"} loginresponse2 )");
}

TEST_F(StreamTest, ComesBackAfterALoss) {
  Join();
  server->close();
  ASSERT_TRUE(Hears("connectclose"));
  EXPECT_FALSE(stream.SocketMessage("lost", protocol::PACKAGECODE_WORLD));
  // The wait is 10 to 20 s. This stops 10 ms short of the shortest, and the next advance completes
  // 20 s, the longest.
  time.Advance(9'990);
  EXPECT_EQ(time.timers.count(), 2);  // the heartbeat, and the attempt that waits
  time.Advance(10'010);
  EXPECT_EQ(Accept().packageID, 4u | kAgain);
  EXPECT_EQ(heard, "connectclosenull ");

  // A few attempts, and no more until the next heartbeat. An attempt that nobody answers may take
  // up to 10 s beside the 10 to 20 between two.
  acceptor.close();
  server->close();
  ASSERT_TRUE(time.Until([this] { return !stream.IsActive(); }));
  // Gives up after 200 seconds, which is beyond both limits checked below, so a count that never
  // comes fails the test instead of hanging it.
  const auto secondsUntil = [this](int timers) {
    int seconds = 0;
    for (; time.timers.count() != timers && seconds < 200; ++seconds) time.Advance(1000);
    return seconds;
  };
  // One timer left means that only the heartbeat remains. The limits allow four rounds: at least
  // 10 s each, at most 20 s of waiting plus 10 s for the attempt, so 40 to 120 s.
  const int trying = secondsUntil(1);
  EXPECT_TRUE(trying >= 4 * 10 && trying <= 4 * 30) << trying;
  EXPECT_LT(secondsUntil(2), 180);
}

TEST_F(StreamTest, StaysOutWhenThePlayerIsInElsewhere) {
  Join();
  Say(protocol::PACKAGECODE_RELOGIN, std::string_view("\x80\0\0\0", 4));
  ASSERT_TRUE(Hears("relogin"));
  server->close();
  ASSERT_TRUE(Hears("connectclose"));
  // Long enough for heartbeats that would otherwise start new attempts; the single timer below
  // shows that none is waiting. Only the new Init() in Join() brings the stream back.
  time.Advance(2 * Stream::SOCKETHEARTTIME);
  EXPECT_FALSE(stream.ResetAccount("1024", "b"));
  EXPECT_EQ(time.timers.count(), 1);
  Join();
}

TEST_F(StreamTest, AListenerMayStartItAnew) {
  Join();
  // Joins the listener from SetUp and does not replace it, so the event is still written to heard.
  stream.Listen(StreamEvent::LOGINRESPONSE, [this](base::Event&) { Init(); });
  Bytes two, frame;
  for (int i = 0; i < 2; ++i) {
    protocol::BuildFrame(frame, {.code = protocol::PACKAGECODE_LOGINR,
                                 .payload = base::MakeRef<Bytes>(std::string(4, '\0'))});
    two.Write(frame.view());
  }
  // Both frames go out in one write, so the second may already be in the stream's hands when the
  // first one's listener calls Init(). It must be dropped with the old connection: heard holds one
  // response, and the new count starts at 1 without kAgain.
  asio::write(*server, asio::buffer(two.data(), two.size()));
  ASSERT_TRUE(Hears("loginresponse"));
  EXPECT_EQ(Accept().packageID, 1u);
  EXPECT_EQ(heard, "loginresponse0 ");
}

TEST_F(StreamTest, AnEndlessFrameEndsTheConnection) {
  Join();
  const std::string endless("\x07\x00\x20\x00\x00 and so on", 15);
  asio::write(*server, asio::buffer(endless));
  ASSERT_TRUE(Hears("connectclose"));
  time.Advance(20'000);
  Accept();
  // What was left of the broken frame must not run into the new connection's first one.
  Say(protocol::PACKAGECODE_LOGINR, std::string_view("\0\0\0\0", 4));
  EXPECT_TRUE(Hears("loginresponse0"));
}

TEST_F(StreamTest, AFloodLeavesMostOfEachFrameToTheGame) {
  Join();
  constexpr int kLines = 100;
  int lines = 0;
  stream.Listen(StreamEvent::WORLDCHANNEL, [&](base::Event&) {
    ++lines;
    time.Stall(1);  // as long as it takes to show one
  });
  for (int i = 0; i < kLines; ++i)
    Say(protocol::PACKAGECODE_WORLDC, std::string_view("7\0a\0m\0", 6));
  ASSERT_TRUE(time.Until([&] { return lines > 0; }));
  // Showing a line costs 1 of hand time, so a stream that emptied its queue in one go would reach
  // 100 here.
  EXPECT_LT(lines, 10);
  // The last of them may still be on their way.
  for (int frames = 0; frames < 1'000'000 && lines < kLines; ++frames) {
    const int before = lines;
    time.Step();
    ASSERT_LT(lines - before, 20);
    std::this_thread::yield();
  }
  EXPECT_EQ(lines, kLines) << "none is lost";
}

TEST_F(StreamTest, WithoutAServerNothingIsSent) {
  // The empty entry stands for a request that fails; the other two are answers that name no
  // server. Afterwards no timer may run, neither a heartbeat nor a new attempt.
  for (const char* config : {"", "no xml", "<a>"}) {
    stream.Init({.uid = "1", .name = "a", .configURL = "http://s/socket.xml"});
    *config ? http.last().Reply(config) : http.last().Fail("gone");
    EXPECT_FALSE(stream.SocketMessage("hi", protocol::PACKAGECODE_WORLD));
    EXPECT_EQ(time.timers.count(), 0);
  }
  Init();
  Init();  // the first question is dropped
  EXPECT_TRUE(http.running().empty());
}

}  // namespace
}  // namespace social
