// Who may call the game server, and how it closes.
#include <asio.hpp>
#include <filesystem>

#include "tests/localserver/server_fixture.h"

namespace localserver {
namespace {

using asio::ip::tcp;

struct DoorTest : ServerTest {
  asio::io_context context;

  tcp::socket Connect() {
    const std::string& address = server->address();
    tcp::socket socket(context);
    socket.connect({asio::ip::address_v4::loopback(),
                    static_cast<asio::ip::port_type>(std::stoi(address.substr(17)))});
    return socket;
  }
  // All that comes until the server hangs up.
  std::string Say(const std::string& words) {
    tcp::socket socket = Connect();
    asio::write(socket, asio::buffer(words));
    std::string answer;
    asio::error_code end;
    asio::read(socket, asio::dynamic_buffer(answer), end);
    return answer;
  }
  std::string host() const { return server->address().substr(7, server->address().size() - 8); }
};

// The body of its form is a request of its own, which gives nothing away.
TEST_F(DoorTest, NoPageOfTheWebIsServed) {
  const std::string inner = "GET /res/a.txt HTTP/1.1\r\nHost: " + host() + "\r\n\r\n";
  const auto post = [&](const std::string& path, const std::string& head) {
    return Say("POST " + path + " HTTP/1.1\r\n" + head +
               "Content-Type: text/plain\r\nContent-Length: " + std::to_string(inner.size()) +
               "\r\n\r\n" + inner);
  };
  const std::string own = "Host: " + host() + "\r\n";
  const std::pair<const char*, std::string> kForeign[] = {
      {"/reg.php", "Host: evil.example\r\n"},  // a name that leads to this device
      {"/reg.php", ""},
      {"/reg.php", own + "Origin: http://evil.example\r\n"},
      {"/reg.php", own + "Origin: null\r\n"},
      {"/reg.php", own + "Origin: http://127.0.0.1:1\r\n"},  // another program's page
      {"/getsession.php", own + "Sec-Fetch-Site: cross-site\r\n"},
      {"/nowhere", own},
      {"/reg.php", own + "Content-Type: multipart/form-data; boundary=x\r\n"},
  };
  for (const auto& [path, head] : kForeign) {
    const std::string answer = post(path, head);
    EXPECT_TRUE(answer.starts_with("HTTP/1.1 4")) << path << head << answer;
    EXPECT_EQ(answer.find("HTTP/1.1", 1), answer.npos)
        << "the second request was heard: " << answer;
  }
  EXPECT_TRUE(
      Say("GET /res/a.txt HTTP/1.1\r\nHost: evil.example:80\r\n\r\n").starts_with("HTTP/1.1 403"));

  // The page that sells diamonds is one of the server's own.
  const std::string shop = own + "Origin: http://" + host() + "\r\nSec-Fetch-Site: same-origin\r\n";
  EXPECT_TRUE(
      Say("GET /res/a.txt HTTP/1.1\r\nConnection: close\r\n" + shop + "\r\n").ends_with("a"));
}

// Else each of them waits 40 ms for the client to confirm what came before.
TEST_F(DoorTest, AnswersLeaveAtOnce) {
  tcp::socket caller = Connect();
  asio::write(caller, asio::buffer("GET /ok.txt HTTP/1.1\r\nHost: " + host() + "\r\n\r\n"));
  char answer[500];
  caller.read_some(asio::buffer(answer));
  int found = 0;
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
    const int handle = std::stoi(entry.path().filename());
    sockaddr_in other{};
    socklen_t size = sizeof other;
    if (getpeername(handle, reinterpret_cast<sockaddr*>(&other), &size) != 0) continue;
    if (other.sin_port != htons(caller.local_endpoint().port())) continue;
    int atOnce = 0;
    size = sizeof atOnce;
    getsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &atOnce, &size);
    EXPECT_TRUE(atOnce);
    ++found;
  }
  EXPECT_EQ(found, 1);
}

// Its bytes do not say who sends them.
TEST_F(DoorTest, AVoiceComesInOnceItIsPaidFor) {
  httplib::Client client(server->address().substr(0, server->address().size() - 1));
  const auto isKept = [&] {
    const auto answer = client.Post("/chat/save.php", "ID3 a voice", "application/octet-stream");
    return answer && base::ParseJson(answer->body)["returndata"]["sid"].isText();
  };
  Login({{"maccode", "m"}});
  EXPECT_FALSE(isKept());
  EXPECT_EQ(Call(1107, "{}")["msg"].text(), "ok");
  EXPECT_TRUE(isKept());
  EXPECT_FALSE(isKept()) << "one for each";
}

TEST_F(DoorTest, ClosesAtOnceWhateverIsOpen) {
  tcp::socket kept = Connect(), drips = Connect();
  asio::write(kept,
              asio::buffer("GET /ok.txt HTTP/1.1\r\nHost: localhost\r\n\r\n" + std::string()));
  char answer[500];
  kept.read_some(asio::buffer(answer));
  asio::write(drips, asio::buffer(
                         "POST /reg.php HTTP/1.1\r\nHost: localhost\r\nContent-Length: 9\r\n\r\na" +
                         std::string()));
  const auto begin = std::chrono::steady_clock::now();
  server.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
}

}  // namespace
}  // namespace localserver
