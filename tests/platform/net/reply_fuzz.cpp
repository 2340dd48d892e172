// A server, or whoever stands between, may answer anything: each fetch ends in one answer.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "platform/net/http.h"
#include "tests/support/fuzz.h"
#include "tests/support/hand_time.h"
#include "tests/support/temporary.h"

// Answers whoever comes with the same bytes and hangs up.
class Answers {
 public:
  Answers() : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {.s_addr = htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    // Port 0 lets the system choose a free one, which getsockname then tells for the address.
    bind(listener_, reinterpret_cast<sockaddr*>(&place), size);
    listen(listener_, 10);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size);
    address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port)) + "/";
    // The thread is never joined and keeps using this object, so it has to live as long as the
    // program; the one below is static.
    std::thread([this] { Serve(); }).detach();
  }

  std::string address;
  std::string bytes;  // changed between two fetches only

 private:
  void Serve() {
    while (true) {
      const int client = accept(listener_, nullptr, nullptr);
      char request[4096];
      recv(client, request, sizeof request, 0);
      send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      shutdown(client, SHUT_WR);
      // Closing with unread bytes would reset the connection and could take the reply away before
      // it is read, so the client's side is read to its end first.
      while (recv(client, request, sizeof request, 0) > 0) {
      }
      close(client);
    }
  }
  const int listener_;
};

FUZZ(input) {
  using namespace platform::net;
  static Answers server;
  static const Temporary temporary;
  static HandTime time;
  static platform::storage::Files files(time, {temporary.path("content"), temporary.path("home")});
  static const auto http = OpenHttp(time, files);
  // Redirect, length and chunks stand together, so that a patch can set one of them against the
  // others.
  const std::string sample =
      "HTTP/1.1 307 Moved\r\nLocation: /a?b\r\nContent-Length: 5\r\nTransfer-Encoding: chunked\r\n"
      "\r\n5\r\nhello\r\n0\r\n\r\n";
  for (const std::string& reply : {std::string(input), Patched(sample, input)}) {
    server.bytes = reply;
    int answers = 0;
    // The callback holds answers by reference, so the loop may not go on before the answer has
    // come.
    http->Fetch(
        {.address = server.address, .method = Method::Post, .body = "a", .maxBytes = 10'000},
        [&](const Response& response) {
          ++answers;
          // A failure has a text and a success has none.
          Require(response.ok == response.error.empty() && response.bytes->size() <= 10'000);
        });
    Require(time.Until([&] { return answers > 0; }) && answers == 1);
    time.Step();  // what is done with goes at the end of a frame
  }
}
