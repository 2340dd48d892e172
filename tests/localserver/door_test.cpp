// Who may call the game server, and how it closes.
#include <asio.hpp>

#include "tests/localserver/other_program.h"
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
  // The door sends callers away until so many are left.
  static bool Shrinks(int port, std::size_t most) {
    const auto isFull = [&] { return ConnectionsAt(port).size() > most; };
    for (int i = 0; i < 100 && isFull(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    return !isFull();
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
  const std::vector<int> open = ConnectionsAt(caller.remote_endpoint().port());
  ASSERT_EQ(open.size(), 1u);
  int atOnce = 0;
  socklen_t size = sizeof atOnce;
  getsockopt(open[0], IPPROTO_TCP, TCP_NODELAY, &atOnce, &size);
  EXPECT_TRUE(atOnce);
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

// Each of these ended the game once, or took all of its threads, handles or time.
TEST_F(DoorTest, NoOtherProgramShutsThePlayerOut) {
  const std::string own = "Host: " + host() + "\r\n";
  const std::string ranges = [] {
    std::string all = "Range: bytes=0-0";
    for (int i = 1; i < 2600; ++i) all += ",1-1";
    return all + "\r\n";
  }();
  const auto form = [&](const std::string& fields, std::size_t size) {
    return "POST /reg.php HTTP/1.1\r\n" + own + "Content-Length: " + std::to_string(size) +
           "\r\n\r\n" + fields;
  };
  const std::string account = "username=a%40b.cc&password=abc123";
  const struct {
    const char* name;
    int connections;
    std::string words;
  } kAttacks[] = {
      {"idle", 1100, ""},
      {"a head without an end", 50, std::string(1 << 20, 'x')},
      {"thousands of ranges", 50, "GET /res/a.txt HTTP/1.1\r\n" + own + ranges + "\r\n"},
      {"a form that never comes whole", 540, form("a", 9)},
      {"passwords", 300, form(account, account.size())},
      {"thousands of fields", 50, form(std::string(1 << 20, '&'), 1 << 20)},
  };
  rlimit usual;
  getrlimit(RLIMIT_NOFILE, &usual);
  const rlimit few{700, usual.rlim_max};  // the door has places for some 500
  setrlimit(RLIMIT_NOFILE, &few);
  for (const auto& [name, connections, words] : kAttacks) {
    const OtherProgram other(std::stoi(server->address().substr(17)),
                             std::vector(connections, words));
    EXPECT_EQ(Login({{"maccode", "m"}})["login"].text(), "ok") << name;
    EXPECT_EQ(Call(1001, R"({"vi":0,"vk":"guideRemember.step1","vv":1})")["msg"].text(), "ok")
        << name;
  }
  setrlimit(RLIMIT_NOFILE, &usual);
}

// It would never have to make room for others.
TEST_F(DoorTest, NobodyPassesForTheGameItself) {
  constexpr std::size_t kStrangers = 250;
  const tcp::socket game = Connect();
  const int port = game.remote_endpoint().port();
  const OtherProgram other(port, std::vector<std::string>(400, ""), game.local_endpoint().port());
  EXPECT_EQ(Login({{"maccode", "m"}})["login"].text(), "ok") << "all of them are in before him";
  EXPECT_TRUE(Shrinks(port, kStrangers + 1));
}

// The game on this device needs it.
TEST_F(DoorTest, WhoNeverEndsFillsNoMemory) {
  const int port = std::stoi(server->address().substr(17));
  constexpr std::size_t kSize = 2 << 20, kMost = 64 << 20;
  const std::string form = "POST /reg.php HTTP/1.1\r\nHost: " + host() +
                           "\r\nContent-Length: " + std::to_string(kSize) + "\r\n\r\n" +
                           std::string(kSize - 1, 'x');
  const OtherProgram other(port, std::vector(60, form));
  EXPECT_TRUE(Shrinks(port, kMost / kSize));
  EXPECT_EQ(Login({{"maccode", "m"}})["login"].text(), "ok");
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
