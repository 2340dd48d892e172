// The chat's server against programs that behave badly; how players talk stands with their screens.
#include <asio.hpp>

#include "localserver/chat/chat_server.h"
#include "protocol/chat.h"
#include "protocol/frames.h"
#include "tests/localserver/other_program.h"
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

using asio::ip::tcp;
using base::Bytes;

// Talks to the chat server over bare sockets, so that the tests can send what no proper client
// would. FrameOf and LoginOf build the bytes, Join connects and writes them at once, and Hear
// takes one frame back and gives its code. Hear blocks until a frame or a hang-up comes, so a test
// may ask only for answers that are due, and in their order. Some tests use the fixture's server
// and its players; others set up a ChatServer of their own with a made-up look-up and a clock that
// stands still.
std::string FrameOf(protocol::ChatCode code, std::initializer_list<std::string_view> texts,
                    const std::string& more = "") {
  const auto payload = base::MakeRef<Bytes>();
  for (const std::string_view text : texts) protocol::WriteText(*payload, text);
  payload->Write(more);
  Bytes frame;
  protocol::BuildFrame(frame, {.code = code, .payload = payload});
  return std::string(frame.view());
}

// As one does who has signed in to the game with this token.
std::string LoginOf(const std::string& uid, const std::string& mark,
                    const std::string& name = "a") {
  // The token itself is not sent: the check is made from the uid, the name and the token's
  // SHA-256, so a change to one of them spoils it.
  const std::string check = protocol::LoginCheck(uid, name, base::Sha256Bytes(mark));
  return FrameOf(protocol::PACKAGECODE_LOGIN, {"7", uid, name, "0"}, check + std::string(1, '\0'));
}

struct ChatTest : ServerTest {
  asio::io_context context;

  tcp::socket Join(const std::string& words) { return Join(words, server->chat().port()); }
  tcp::socket Join(const std::string& words, int port) {
    tcp::socket socket(context);
    socket.connect({asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)});
    asio::write(socket, asio::buffer(words));
    return socket;
  }
  // The code of the next frame; -1 when the server has hung up.
  int Hear(tcp::socket& socket) {
    std::uint8_t head[12];
    asio::error_code error;
    asio::read(socket, asio::buffer(head), error);
    if (error) return -1;
    // Bytes 1 and 2 hold the length of the whole frame, high byte first, and the twelve bytes of
    // the head count in it: a length of 20 leaves 8 to read. The code is the last byte of the
    // head.
    std::vector<std::uint8_t> rest((head[1] << 8 | head[2]) - sizeof head);
    asio::read(socket, asio::buffer(rest), error);
    said.assign(rest.begin(), rest.end());
    return error ? -1 : head[11];
  }
  std::string said;  // the payload that was heard last

  // A player's words that bring him into the chat.
  std::string Enter(const char* device) {
    // Leaves the fixture signed in as this device, so a second Enter replaces uid and mark;
    // whoever needs the first ones must copy them before.
    Login({{"maccode", device}});
    return LoginOf(uid, mark);
  }
};

TEST_F(ChatTest, NobodyComesInAsAnother) {
  const std::string victim = Enter("v"), own = uid, mine = mark;
  // From here on `mark` is the second player's, while `own` and `mine` still belong to the victim.
  // The list below mixes the two.
  Enter("t");
  const std::string bad[] = {
      LoginOf(own, mark),    // with a token of his own
      LoginOf(own, ""),      //
      LoginOf("20001", ""),  // as somebody who is not there
      LoginOf("", mine),     //
      FrameOf(protocol::PACKAGECODE_LOGIN, {"-1"}),
      std::string("\x07\x7F\xFF\xFF\xFF and so on and on", 23),  // endless
      "POST / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n" + victim,     // a page's form
  };
  for (const std::string& words : bad) {
    tcp::socket socket = Join(words);
    EXPECT_EQ(Hear(socket), -1) << words;
  }
  // The first login is good and is answered; the second, on the same connection but for another
  // player, ends it.
  tcp::socket turncoat = Join(victim + LoginOf(uid, mark));
  EXPECT_EQ(Hear(turncoat), protocol::PACKAGECODE_LOGINR);
  EXPECT_EQ(Hear(turncoat), -1);

  tcp::socket silent = Join(FrameOf(protocol::PACKAGECODE_WORLD, {"hi"}));
  EXPECT_EQ(Hear(silent), protocol::PACKAGECODE_WORLDR) << "nobody speaks before he has come in";
}

// The words of a login say "a" of guild 7; both stand in the server's own books.
TEST_F(ChatTest, NamesAndGuildsComeFromTheServersBooks) {
  // The login is built with the name "a" and the guild "7", so either one coming back would show
  // that the client's words were believed.
  const std::string login = Enter("v");
  tcp::socket socket = Join(login);
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_LOGINR);
  // The player has joined no guild, so talk to the group is turned down in spite of the 7 in his
  // login.
  asio::write(socket, asio::buffer(FrameOf(protocol::PACKAGECODE_GROUP, {"hi"})));
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_GROUPR);
  // The name changes while the connection stays open, and the next line has to carry the new one
  // without another login.
  Call(100, ("{\"nickName\":\"" + base::EncodeBase64("阿福") + "\"}").c_str());
  asio::write(socket, asio::buffer(FrameOf(protocol::PACKAGECODE_WORLD, {"hi"})));
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_WORLDC);
  // The length is given because the text holds zero bytes, which would end it early: 1 + 6 for the
  // two characters + 1 + 2 + 1 = 11.
  EXPECT_EQ(said, uid + std::string("\0阿福\0hi\0", 11));
}

TEST_F(ChatTest, WhoTalksWithoutAPauseIsNotPassedOn) {
  tcp::socket socket = Join(Enter("v"));
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_LOGINR);
  asio::write(socket, asio::buffer(FrameOf(protocol::PACKAGECODE_WORLD, {std::string(201, 'x')})));
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_WORLDR) << "no client lets him write as much";
  std::string lines;
  for (int i = 0; i < 100; ++i) lines += FrameOf(protocol::PACKAGECODE_WORLD, {"hi"});
  asio::write(socket, asio::buffer(lines));
  int heard = 0;
  // Reads exactly one answer for each of the 100 lines and counts those passed on; the others get
  // a different code. Between 5 and 10 may pass in one burst.
  for (int i = 0; i < 100; ++i) heard += Hear(socket) == protocol::PACKAGECODE_WORLDC;
  EXPECT_GE(heard, 5);
  EXPECT_LE(heard, 10);
}

TEST_F(ChatTest, NoOtherProgramShutsThePlayerOut) {
  ChatServer chat({.epochMs = [] { return std::int64_t(0); },
                   .lookUp =
                       [](const std::string& uid) {
                         return ChatServer::Player{.name = uid,
                                                   .proof = base::Sha256Bytes("m" + uid)};
                       }});
  std::vector<std::string> guests;
  // The guests are 10001 to 10250, so the player 20001, who comes after them, is none of them.
  for (int i = 0; i < 250; ++i) {
    const std::string uid = std::to_string(10'001 + i);
    guests.push_back(LoginOf(uid, "m" + uid));
  }
  const std::pair<const char*, std::vector<std::string>> kCrowds[] = {
      {"silent", std::vector<std::string>(1100)},
      {"one who signs in again and again, and never hangs up", std::vector(400, guests[0])},
      {"more guests than there are places", guests},
  };
  for (const auto& [name, words] : kCrowds) {
    // The crowd lives until the end of the round, so the player signs in and speaks while it is
    // still there.
    const OtherProgram crowd(chat.port(), words);
    tcp::socket socket = Join(LoginOf("20001", "m20001"), chat.port());
    EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_LOGINR) << name;
    // He writes to himself, which shows that his place works in both directions without a second
    // player.
    asio::write(socket, asio::buffer(FrameOf(protocol::PACKAGECODE_PERSON, {"20001", "hi"})));
    EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_PERSONC) << name;
    // 1100 silent callers must not mean 1100 open connections; the bound is checked while the
    // crowd is still trying.
    EXPECT_LE(ConnectionsAt(chat.port()).size(), 310u) << name;
  }
}

// The game on this device needs it.
TEST_F(ChatTest, WhoDoesNotReadOrEndFillsNoMemory) {
  ChatServer chat({.neighbours = {{.uid = "1", .name = "n"}},
                   .epochMs = [] { return std::int64_t(0); },
                   .lookUp =
                       [](const std::string&) {
                         return ChatServer::Player{.name = "a", .proof = base::Sha256Bytes("m")};
                       }});
  tcp::socket own = Join(LoginOf("10001", "m"), chat.port());
  EXPECT_EQ(Hear(own), protocol::PACKAGECODE_LOGINR);
  const std::string endless = "\7" + std::string("\0\x0F\0\0", 4) + std::string(100'000, 'x');
  // Two kinds of bad guest, both signed in: one who reads nothing, and one who goes on sending
  // after his login.
  const OtherProgram others(chat.port(), {LoginOf("10002", "m"), LoginOf("10003", "m") + endless});
  chat.Hold(true);
  // One connection is the player's own, so more than one means that a guest is still there.
  const auto isCrowded = [&] { return ConnectionsAt(chat.port()).size() > 1; };
  // At least 10 and at most 50 lines of 60,000 bytes, so 600,000 to 3,000,000 for somebody who
  // doesn't read. The loop ends as soon as only the player is left.
  for (int i = 0; i < 50 && (i < 10 || isCrowded()); ++i) chat.Speak(std::string(60'000, 'x'));
  EXPECT_FALSE(isCrowded());
  chat.Hold(false);
  EXPECT_EQ(Hear(own), protocol::PACKAGECODE_WORLDC) << "he stays, whatever the others do";
}

TEST_F(ChatTest, ASecondSignInTakesThePlace) {
  const std::string login = Enter("v");
  tcp::socket first = Join(login);
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_LOGINR);
  asio::write(first, asio::buffer(login));  // the same one again is no second sign-in
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_LOGINR);
  // The same words on another connection do count as a new sign-in: the newcomer is answered, and
  // the first one is told why before he is cut off.
  tcp::socket second = Join(login);
  EXPECT_EQ(Hear(second), protocol::PACKAGECODE_LOGINR);
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_RELOGIN);
  EXPECT_EQ(Hear(first), -1);
}

}  // namespace
}  // namespace localserver
