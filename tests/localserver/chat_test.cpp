// The chat's server against programs that behave badly; how players talk stands with their screens.
#include <asio.hpp>

#include "localserver/chat/chat_server.h"
#include "protocol/chat.h"
#include "protocol/frames.h"
#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

using asio::ip::tcp;
using base::Bytes;

std::string FrameOf(protocol::ChatCode code, std::initializer_list<std::string_view> texts,
                    const std::string& more = "") {
  const auto payload = base::MakeRef<Bytes>();
  for (const std::string_view text : texts) protocol::WriteText(*payload, text);
  payload->Write(more);
  Bytes frame;
  protocol::BuildFrame(frame, {.code = code, .payload = payload});
  return std::string(frame.view());
}

std::string LoginOf(const std::string& uid, const std::string& name, const std::string& check) {
  return FrameOf(protocol::PACKAGECODE_LOGIN, {"-1", uid, name, "0"}, check + std::string(1, '\0'));
}

struct ChatTest : ServerTest {
  asio::io_context context;

  tcp::socket Join(const std::string& words) {
    tcp::socket socket(context);
    socket.connect({asio::ip::address_v4::loopback(),
                    static_cast<asio::ip::port_type>(server->chat().port())});
    asio::write(socket, asio::buffer(words));
    return socket;
  }
  // The code of the next frame; -1 when the server has hung up.
  static int Hear(tcp::socket& socket) {
    std::uint8_t head[12];
    asio::error_code error;
    asio::read(socket, asio::buffer(head), error);
    if (error) return -1;
    std::vector<std::uint8_t> rest((head[1] << 8 | head[2]) - sizeof head);
    asio::read(socket, asio::buffer(rest), error);
    return error ? -1 : head[11];
  }
};

TEST_F(ChatTest, WhoBehavesBadlyIsShownOut) {
  const std::string check = protocol::LoginCheck("7", "a"), good = LoginOf("7", "a", check);
  const std::string bad[] = {
      LoginOf("7", "b", check),                                  // another one's name
      LoginOf("7", "a", ""),                                     //
      LoginOf("", "a", protocol::LoginCheck("", "a")),           //
      FrameOf(protocol::PACKAGECODE_LOGIN, {"-1"}),              //
      std::string("\x07\x7F\xFF\xFF\xFF and so on and on", 23),  // endless
  };
  for (const std::string& words : bad) {
    tcp::socket socket = Join(words);
    EXPECT_EQ(Hear(socket), -1);
  }
  tcp::socket turncoat = Join(good + LoginOf("8", "a", protocol::LoginCheck("8", "a")));
  EXPECT_EQ(Hear(turncoat), protocol::PACKAGECODE_LOGINR);
  EXPECT_EQ(Hear(turncoat), -1);

  // Nobody speaks before he has said who he is, and what is no frame is passed over.
  tcp::socket socket = Join(FrameOf(protocol::PACKAGECODE_WORLD, {"hi"}));
  EXPECT_EQ(Hear(socket), protocol::PACKAGECODE_WORLDR);
  asio::write(socket, asio::buffer("GET / HTTP/1.1", 14));
  tcp::socket other = Join(good);
  EXPECT_EQ(Hear(other), protocol::PACKAGECODE_LOGINR);
}

TEST_F(ChatTest, ASecondSignInTakesThePlace) {
  const std::string login = LoginOf("7", "a", protocol::LoginCheck("7", "a"));
  tcp::socket first = Join(login);
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_LOGINR);
  asio::write(first, asio::buffer(login));  // the same one again is no second sign-in
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_LOGINR);
  tcp::socket second = Join(login);
  EXPECT_EQ(Hear(second), protocol::PACKAGECODE_LOGINR);
  EXPECT_EQ(Hear(first), protocol::PACKAGECODE_RELOGIN);
  EXPECT_EQ(Hear(first), -1);
}

}  // namespace
}  // namespace localserver
