/*
 * Talks through TcpClient to a plain socket held by the test. The four callbacks write their names
 * into events, so one string shows which came, how often and in what order. Connect makes both
 * ends and lets the time run until the client knows of it; Read takes what has gathered on the
 * client's side.
 */
#include "platform/net/tcp.h"

#include <gtest/gtest.h>

#include <asio.hpp>
#include <thread>

#include "tests/support/hand_time.h"
#include "tests/support/net/fault_server.h"

namespace platform::net {
namespace {

using asio::ip::tcp;

// The other side of one connection, driven by the test's own thread.
struct TcpTest : testing::Test {
  asio::io_context context;
  tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  HandTime time;
  TcpClient client{time};
  std::string events;

  void SetUp() override {
    client.onConnected = [this] { events += "connected "; };
    client.onData = [this] { events += "data "; };
    client.onClosed = [this] { events += "closed "; };
    client.onError = [this](const std::string&) { events += "error "; };
  }
  tcp::socket Connect() {
    client.Connect("127.0.0.1", acceptor.local_endpoint().port());
    tcp::socket socket = acceptor.accept();
    EXPECT_TRUE(time.Until([&] { return client.connected(); }));
    return socket;
  }
  std::string Read() {
    base::Bytes bytes;
    client.ReadAll(bytes);
    return std::string(bytes.view());
  }
  static std::span<const std::uint8_t> Raw(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
  }
};

TEST_F(TcpTest, TalksBothWaysAndConnectsAgain) {
  EXPECT_FALSE(client.Write(Raw("lost")));
  for (int round = 0; round < 2; ++round) {
    events.clear();
    tcp::socket other = Connect();
    EXPECT_TRUE(client.Write(Raw("head")));
    EXPECT_TRUE(client.Write(Raw("login")));
    // One read_some must bring both writes, so they have to leave as one piece.
    client.Flush();
    char got[64];
    EXPECT_EQ(std::string(got, other.read_some(asio::buffer(got))), "headlogin");
    asio::write(other, asio::buffer("welcome", 7));
    ASSERT_TRUE(time.Until([&] { return events == "connected data "; })) << events;
    EXPECT_EQ(Read(), "welcome");
    asio::write(other, asio::buffer("bye", 3));
    other.shutdown(tcp::socket::shutdown_send);
    ASSERT_TRUE(time.Until([&] { return events == "connected data data closed "; })) << events;
    asio::error_code end;
    EXPECT_EQ(other.read_some(asio::buffer(got), end), 0u) << "it hangs up, too";
    // What came before the end can still be read after the client has told that it is closed.
    EXPECT_EQ(Read(), "bye");
    EXPECT_FALSE(client.connected());
  }
}

TEST_F(TcpTest, AnAttemptEndsInOneEvent) {
  const std::string dead = FaultServer::DeadUrl();
  // The port follows the last colon, and stoi stops at whatever is behind its digits.
  client.Connect("127.0.0.1", std::stoi(dead.substr(dead.rfind(':') + 1)));
  EXPECT_EQ(events, "");
  ASSERT_TRUE(time.Until([&] { return events == "error "; }));

  client.Connect("slow.test", 1);  // never found
  client.Connect("slow.test", 1);  // the first attempt is dropped silently
  // Both attempts began at the same moment, so 9990 ms is just before the limit of 10 seconds and
  // 10,010 just after. The dropped one would add a second error.
  time.Advance(9990);
  EXPECT_EQ(events, "error ");
  time.Advance(20);
  EXPECT_EQ(events, "error error ");
  time.Advance(100'000);
  EXPECT_EQ(events, "error error ");
  Connect();
  client.Close();
  time.workers.Settle();
  // Closing from the client's own side tells nothing: no "closed" follows.
  EXPECT_EQ(events, "error error connected ");
}

TEST_F(TcpTest, WhoDoesNotReadMakesTheOtherSideWait) {
  constexpr std::size_t kMuch = 64 << 20;  // more than the system keeps on the way
  tcp::socket other = Connect();
  std::atomic<std::size_t> sent = 0;
  std::thread sender([&] {
    const std::string piece(1 << 20, 'x');
    while (sent < kMuch) sent += asio::write(other, asio::buffer(piece));
    other.close();
  });
  // Until the first data nobody calls Read. From then on each call makes room for more, and it may
  // find at most 2 MiB of the 64 waiting in the client.
  ASSERT_TRUE(time.Until([&] { return events.ends_with("data "); }));
  std::size_t received = 0;
  ASSERT_TRUE(time.Until([&] {
    const std::size_t size = Read().size();
    EXPECT_LE(size, std::size_t{2 << 20});
    received += size;
    return events.ends_with("closed ");
  }));
  received += Read().size();
  sender.join();
  EXPECT_EQ(received, kMuch);
}

}  // namespace
}  // namespace platform::net
