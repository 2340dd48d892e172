/*
 * Fetches from a server in the same program that misbehaves as told, and checks that a request
 * ends in the right answer and in one only. Fetch hands out a shared record which the callbacks
 * fill, and Answered lets the time run until the answer is there. Time is moved by hand, so limits
 * of many seconds are tested quickly. The network itself does not follow that clock, so the tests
 * of silent servers wait for the requests to arrive before they move it.
 */
#include "platform/net/http.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <unistd.h>

#include <asio.hpp>

#include "base/codec/codec.h"
#include "tests/support/hand_time.h"
#include "tests/support/net/fault_server.h"
#include "tests/support/temporary.h"

// Stands before the system's own look-up for this program: a name server that never answers.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints,
                           addrinfo** result) {
  while (name && std::string_view(name) == "slow.test") pause();
  // RTLD_NEXT finds the definition after this one, which is the system's; a plain call by name
  // would come back here without end. pause returns after a handled signal, hence the loop above.
  static const auto real =
      reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(name, service, hints, result);
}

namespace platform::net {
namespace {

struct HttpTest : testing::Test {
  // What one fetch has told.
  struct Told {
    int answers = 0;
    Response response;
    std::int64_t received = -1, total = -1;
    std::string text() const { return std::string(response.bytes->view()); }
  };
  using Outcome = std::shared_ptr<Told>;

  Temporary temporary;
  HandTime time;
  storage::Files files{time, {temporary.path("content"), temporary.path("home")}};
  FaultServer server;
  std::unique_ptr<Http> http = OpenHttp(time, files);

  Outcome Fetch(Request request) {
    // The callbacks share the record with the caller, so it is still there when a test has dropped
    // its own hold and an answer comes late.
    auto told = std::make_shared<Told>();
    http->Fetch(
        std::move(request),
        [told](const Response& response) {
          ++told->answers;
          told->response = response;
        },
        [told](std::int64_t received, std::int64_t total) {
          EXPECT_EQ(told->answers, 0);
          told->received = received;
          told->total = total;
        });
    EXPECT_EQ(told->answers, 0) << "inside the call";
    return told;
  }
  Outcome Get(const std::string& path) { return Fetch(Request{.address = server.Url(path)}); }
  bool Answered(const Outcome& told) {
    return time.Until([&] { return told->answers > 0; });
  }
};

TEST_F(HttpTest, GetsPostsAndReadsFiles) {
  server.Serve("/hello", "hello");
  const Outcome got = Get("/hello?k=0.5");
  ASSERT_TRUE(Answered(got));
  ASSERT_TRUE(got->response.ok) << got->response.error;
  EXPECT_EQ(got->text(), "hello");
  EXPECT_EQ(got->received, 5);
  EXPECT_EQ(got->total, 5);

  ASSERT_TRUE(Answered(Fetch({.address = server.Url("/hello"),
                              .method = Method::Post,
                              .form = {{"uid", "1 2"}, {"info", "a&b=猫~"}}})));
  EXPECT_EQ(server.requests().front().query, "k=0.5");
  // Separators inside a value are escaped, so that it stays one value: & becomes %26, = becomes
  // %3D and 猫 its three UTF-8 bytes, while ~ may stand as it is.
  EXPECT_EQ(server.requests().back().body, "uid=1%202&info=a%26b%3D%E7%8C%AB~");

  for (const auto& [path, query] :
       {std::pair{"/hello", "uid=1%202"}, {"/hello?k=1", "k=1&uid=1%202"}}) {
    // Without Post the form goes into the query, begun with ? or, where the address has one
    // already, joined by &.
    ASSERT_TRUE(Answered(Fetch({.address = server.Url(path), .form = {{"uid", "1 2"}}})));
    EXPECT_EQ(server.requests().back().query, query);
  }

  server.Serve("/a%20%E7%8C%AB", "cat");
  // What is escaped already must not be escaped again: %20 would become %2520 and miss the served
  // path.
  for (const char* path : {"/a 猫", "/a%20猫"}) {
    const Outcome cat = Get(path);
    ASSERT_TRUE(Answered(cat));
    EXPECT_EQ(cat->text(), "cat");
  }
  base::Bytes packed(std::string(1000, 'x'));
  base::Deflate(packed);
  server.Serve("/packed", std::string(packed.view()), {Fault::None},
               "200 OK\r\nContent-Encoding: deflate");
  const Outcome unpacked = Get("/packed");
  ASSERT_TRUE(Answered(unpacked));
  EXPECT_EQ(unpacked->text(), std::string(1000, 'x')) << "though nobody has asked for it";
  server.Redirect("/moved", "/hello");
  const Outcome moved = Get("/moved");
  ASSERT_TRUE(Answered(moved));
  EXPECT_EQ(moved->text(), "hello");

  storage::Folder(temporary.path("content")).Write("res/a", "file");
  for (const std::string& address : {std::string("res/a"), files.application().Url("res/a")}) {
    const Outcome read = Fetch({.address = address});
    ASSERT_TRUE(Answered(read));
    EXPECT_EQ(read->text(), "file");
  }
}

TEST_F(HttpTest, EveryFailureIsOneAnswerWithAText) {
  server.Serve("/500", "sorry", {Fault::ServerError});
  server.Serve("/cut", "0123456789", {Fault::CutOff});
  server.Serve("/hangup", "", {Fault::HangUp});
  server.Serve("/garbage", "", {Fault::Garbage});
  server.Serve("/large", std::string(5000, 'x'));
  server.Redirect("/circle", "/circle");
  // The secret is really there, so the fetch has to fail because a server may not lead to a local
  // file, not because nothing is found.
  server.Redirect("/file", storage::FileUrl(temporary.path("secret")));
  storage::Folder(temporary.path("")).Write("secret", "mine");
  const std::vector<Request> requests = {
      {.address = server.Url("/circle")},
      {.address = server.Url("/file")},
      {.address = server.Url("/missing")},
      {.address = server.Url("/500")},
      {.address = server.Url("/cut")},
      {.address = server.Url("/hangup")},
      {.address = server.Url("/garbage")},
      {.address = server.Url("/large"), .maxBytes = 4999},
      {.address = FaultServer::DeadUrl()},
      {.address = "http://no such address"},
      {.address = "ftp://127.0.0.1/x"},
      {.address = "../outside"},
      {.address = ""},
      {.address = "res/missing"},
  };
  std::vector<Outcome> outcomes;
  for (const Request& request : requests) outcomes.push_back(Fetch(request));
  for (std::size_t i = 0; i < requests.size(); ++i) {
    ASSERT_TRUE(Answered(outcomes[i])) << requests[i].address;
    EXPECT_FALSE(outcomes[i]->response.ok) << requests[i].address;
    EXPECT_NE(outcomes[i]->response.error, "") << requests[i].address;
  }
  // A limit left running after an answer would come due here and show as a second one.
  time.Advance(100'000);
  for (const Outcome& outcome : outcomes) EXPECT_EQ(outcome->answers, 1);
}

TEST_F(HttpTest, SilenceEndsByTheClock) {
  server.Serve("/silent", "", {Fault::Silent});
  server.Serve("/stall", "0123456789", {Fault::Stall});
  const Outcome silent = Get("/silent");
  const Outcome stalled = Get("/stall");
  const Outcome short_ = Fetch({.address = server.Url("/stall"), .totalMs = 3000});
  const Outcome slow = Fetch({.address = server.Url("/stall"), .idleMs = 0, .leastSpeed = 1});
  ASSERT_TRUE(server.WaitForRequests(4));
  // The five bytes must be in before the clock moves, or the limits would run out on fetches that
  // have not heard anything yet.
  ASSERT_TRUE(time.Until(
      [&] { return stalled->received == 5 && short_->received == 5 && slow->received == 5; }));

  // The clock stands at 3010, 9990, 10,010, 30,010 and 60,010 ms after the steps below. So the
  // fetch without a single byte ends at about 10 seconds, while the one that got half is still
  // waiting then and ends by 30.
  time.Advance(3010);
  EXPECT_EQ(short_->answers, 1);
  time.Advance(6980);
  EXPECT_EQ(silent->answers, 0);
  time.Advance(20);
  EXPECT_EQ(silent->answers, 1);
  EXPECT_EQ(silent->response.error, kTimeOut);
  EXPECT_EQ(stalled->answers, 0);
  time.Advance(20'000);
  EXPECT_EQ(stalled->answers, 1);
  EXPECT_EQ(stalled->response.error, kTimeOut);
  time.Advance(30'000);
  EXPECT_EQ(slow->answers, 1);
  EXPECT_EQ(slow->response.error, kTimeOut);
}

TEST_F(HttpTest, AProgramThatStoodStillHearsWhatCameMeanwhile) {
  server.Serve("/empty", "");
  const Outcome got = Get("/empty");
  ASSERT_TRUE(server.WaitForRequests(1));
  // The clock leaps past the 10 seconds of silence allowed, but the answer may be lying in the
  // socket already; it has to count before the limit does.
  time.Stall(60'000);  // in the background
  time.RunDue();
  ASSERT_TRUE(Answered(got));
  EXPECT_TRUE(got->response.ok) << got->response.error;
}

TEST_F(HttpTest, ANameThatIsNeverFoundHoldsUpNobody) {
  const Outcome slow = Fetch({.address = "http://slow.test/"});
  time.Advance(10'010);
  EXPECT_EQ(slow->answers, 1);
  EXPECT_EQ(slow->response.error, kTimeOut);

  // The look-up of slow.test still blocks its thread here, so this fetch shows that others do not
  // queue behind it.
  server.Serve("/hello", "hello");
  EXPECT_TRUE(Answered(Get("/hello")));
  Fetch({.address = "http://slow.test/"});
  http.reset();  // ends at once, too
}

TEST_F(HttpTest, AFormIsSentOnToItsOwnServerOnly) {
  FaultServer other;
  for (FaultServer* each : {&server, &other}) each->Serve("/in", "welcome");
  // 307 and 308 repeat the method and body, so a form follows them to the same server only. 303
  // turns the post into a get without the form, which may go to another server.
  server.Redirect("/moved", "/in", "307 Temporary Redirect");
  server.Redirect("/away", other.Url("/in"), "308 Permanent Redirect");
  server.Redirect("/done", other.Url("/in"), "303 See Other");
  server.Redirect("/circle", "/circle", "307 Temporary Redirect");
  const auto post = [&](const std::string& path) {
    const Outcome told = Fetch(
        {.address = server.Url(path), .method = Method::Post, .form = {{"pwd", "swordfish"}}});
    EXPECT_TRUE(Answered(told)) << path;
    return told->response.ok ? told->text() : "failed";
  };
  EXPECT_EQ(post("/moved"), "welcome");
  EXPECT_EQ(server.requests().back().body, "pwd=swordfish");
  EXPECT_EQ(post("/away"), "failed");
  EXPECT_TRUE(other.requests().empty());
  EXPECT_EQ(post("/done"), "welcome");
  EXPECT_EQ(other.requests().back().body, "");
  EXPECT_EQ(post("/circle"), "failed");
}

TEST_F(HttpTest, APostIsNeverSentTwice) {
  // The faults are taken one per request. The third is there so that a second sending would
  // succeed and be noticed: ok would be true and three requests counted.
  server.Serve("/buy", "ok", {Fault::None, Fault::HangUp, Fault::None});
  const Request buy{.address = server.Url("/buy"), .method = Method::Post, .body = "one sword"};
  ASSERT_TRUE(Answered(Fetch(buy)));
  const Outcome lost = Fetch(buy);  // on the kept connection, which dies before the answer
  ASSERT_TRUE(Answered(lost));
  EXPECT_FALSE(lost->response.ok);
  EXPECT_EQ(server.requests().size(), 2u);
}

// The system keeps what was sent for as long as the other side has no room: so does it in a tunnel.
TEST_F(HttpTest, WhatWasGivenUpInATunnelStaysThere) {
  using asio::ip::tcp;
  asio::io_context context;
  // The buffer size has to be set before listening, as accepted connections take it over from the
  // listener. With so little room here, much of the order stays on the sender's side.
  tcp::acceptor shop(context, tcp::v4());
  shop.set_option(asio::socket_base::receive_buffer_size(1));  // the least that there is
  shop.bind({asio::ip::address_v4::loopback(), 0});
  shop.listen();
  const std::string order(50'000, 'x');
  const Outcome bought =
      Fetch({.address = "http://127.0.0.1:" + std::to_string(shop.local_endpoint().port()),
             .method = Method::Post,
             .body = order});
  tcp::socket line = shop.accept();
  std::string heard;
  asio::read_until(line, asio::dynamic_buffer(heard), "\r\n\r\nx");
  ASSERT_LT(heard.size(), order.size());
  time.Advance(10'010);
  EXPECT_EQ(bought->response.error, kTimeOut);
  http.reset();  // all is closed

  asio::error_code end;
  // The rest is read to the end or to a reset; either will do, so the error goes unchecked. Had
  // the close left the order to the system, all 50,000 bytes would arrive now.
  asio::read(line, asio::dynamic_buffer(heard), end);
  EXPECT_LT(heard.size(), order.size());
}

TEST_F(HttpTest, ASecondAnswerReachesNobody) {
  server.Serve("/twice", "old", {Fault::Twice});
  server.Serve("/next", "new");
  ASSERT_TRUE(Answered(Get("/twice")));
  // If the connection were used again with the second answer still in it, this fetch would get
  // "old".
  const Outcome next = Get("/next");
  ASSERT_TRUE(Answered(next));
  EXPECT_EQ(next->text(), "new");
}

TEST_F(HttpTest, CancellingIsSilentAlsoFromItsOwnCallbacks) {
  server.Serve("/stall", "0123456789", {Fault::Stall});
  base::Handle<> handle;
  int answers = 0, reports = 0;
  handle = http->Fetch(
      {.address = server.Url("/stall")}, [&](auto&) { ++answers; },
      [&](auto, auto) {
        ++reports;
        handle.Cancel();
      });
  ASSERT_TRUE(time.Until([&] { return reports > 0; }));
  const Outcome dropped = Get("/stall");
  // Destroying Http gives up the dropped fetch without an answer.
  http.reset();
  time.Advance(100'000);
  EXPECT_EQ(answers, 0);
  EXPECT_EQ(reports, 1);
  EXPECT_EQ(dropped->answers, 0);
}

}  // namespace
}  // namespace platform::net
