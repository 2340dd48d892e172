/*
 * Runs a small HTTP server on the loopback address whose pages can answer properly or fail in a
 * chosen way. The constructor opens a port and starts one thread that accepts; every connection
 * then gets a thread of its own, which takes a request, answers it and goes on until one of the
 * two steps returns false. Pages and noted requests are shared between these threads and the test,
 * so mutex_ guards them. The destructor has to wake threads that are blocked in system calls
 * before it can join them.
 */
#include "tests/support/fault_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace {

int Listen(int& port) {
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  socklen_t size = sizeof address;
  // The port in `address` is still zero, so bind picks a free one; getsockname then overwrites
  // `address` with the port that was picked.
  if (bind(listener, plain, size) != 0 || listen(listener, 64) != 0 ||
      getsockname(listener, plain, &size) != 0) {
    throw std::runtime_error("no port for the test server");
  }
  port = ntohs(address.sin_port);
  return listener;
}

void Send(int socket, std::string_view text) {
  while (!text.empty()) {
    // The system may take just a part of the text, so the loop sends the rest. MSG_NOSIGNAL turns
    // a hung-up client into an error result instead of a SIGPIPE that would end the test program.
    const ssize_t sent = send(socket, text.data(), text.size(), MSG_NOSIGNAL);
    if (sent <= 0) return;
    text.remove_prefix(sent);
  }
}

// The name is matched with exactly this spelling and counts 16 characters, the space included. A
// head without it means a request without a body.
std::size_t BodySize(const std::string& head) {
  const std::size_t at = head.find("Content-Length: ");
  return at == std::string::npos ? 0 : std::stoul(head.substr(at + 16));
}

// Takes the next whole request out of what has come; false when the other side has hung up.
bool Receive(int socket, std::string& come, FaultServer::Request& request) {
  while (true) {
    const std::size_t end = come.find("\r\n\r\n");
    if (end != std::string::npos) {
      // The request is whole only when its body has come too; until then the loop reads on and
      // searches again from the start.
      const std::size_t size = end + 4 + BodySize(come.substr(0, end));
      if (come.size() >= size) {
        const std::size_t from = come.find(' ') + 1;
        const std::string target = come.substr(from, come.find(' ', from) - from);
        // Both minimums cover a target without a question mark. "/a?b=1" gives "/a" and "b=1";
        // "/a" gives "/a" and an empty query.
        const std::size_t query = std::min(target.find('?'), target.size());
        request = {target.substr(0, query), target.substr(std::min(query + 1, target.size())),
                   come.substr(end + 4, size - end - 4)};
        // Bytes after this request stay in `come` for the next call.
        come.erase(0, size);
        return true;
      }
    }
    char piece[4096];
    const ssize_t count = recv(socket, piece, sizeof piece, 0);
    if (count <= 0) return false;
    come.append(piece, count);
  }
}

}  // namespace

FaultServer::FaultServer() : listener_(Listen(port_)), accept_([this] { Accept(); }) {}

FaultServer::~FaultServer() {
  // Ends the accept call that the thread waits in. After the join no more sockets or talks are
  // added, so the lists below are complete.
  shutdown(listener_, SHUT_RDWR);
  accept_.join();
  {
    const std::lock_guard lock(mutex_);
    for (const int socket : sockets_) shutdown(socket, SHUT_RDWR);
  }
  // The lock is released by now, because a talk may still need it in Answer. Sockets are closed
  // after the joins, so no thread uses a number that the system has given away again.
  for (std::thread& talk : talks_) talk.join();
  for (const int socket : sockets_) close(socket);
  close(listener_);
}

std::string FaultServer::Url(std::string_view path) const {
  return "http://127.0.0.1:" + std::to_string(port_) + std::string(path);
}

// Takes a free port and gives it up at once, so the address is well formed but this server does
// not listen there.
std::string FaultServer::DeadUrl() {
  int port = 0;
  close(Listen(port));
  return "http://127.0.0.1:" + std::to_string(port) + "/";
}

void FaultServer::Serve(const std::string& path, std::string body, std::vector<Fault> faults) {
  const std::lock_guard lock(mutex_);
  pages_[path] = {std::move(body), std::move(faults)};
}

std::vector<FaultServer::Request> FaultServer::requests() const {
  const std::lock_guard lock(mutex_);
  return requests_;
}

// Counts all requests since the server began, not since this call. False when 20 seconds pass
// without enough of them.
bool FaultServer::WaitForRequests(std::size_t count) {
  std::unique_lock lock(mutex_);
  return asked_.wait_for(lock, std::chrono::seconds(20), [&] { return requests_.size() >= count; });
}

void FaultServer::Accept() {
  while (true) {
    const int socket = accept(listener_, nullptr, nullptr);
    if (socket < 0) return;
    const std::lock_guard lock(mutex_);
    sockets_.push_back(socket);
    talks_.emplace_back([this, socket] { Talk(socket); });
  }
}

void FaultServer::Talk(int socket) {
  std::string come;
  Request request;
  while (Receive(socket, come, request) && Answer(socket, request)) {
  }
  // Not closed here: the number stays in sockets_, and the destructor closes it once.
  shutdown(socket, SHUT_RDWR);
}

// False when the connection is to end.
bool FaultServer::Answer(int socket, const Request& request) {
  const Page page = Next(request.path);
  // An empty list of faults means 404, and that is what Next gives for an unknown path.
  const Fault fault = page.faults.empty() ? Fault::None : page.faults.front();
  const char* status = page.faults.empty()           ? "404 Not Found"
                       : fault == Fault::ServerError ? "500 Internal Server Error"
                                                     : "200 OK";
  const std::string head = std::string("HTTP/1.1 ") + status +
                           "\r\nContent-Length: " + std::to_string(page.body.size()) + "\r\n\r\n";
  // The head promises the whole body, so a client that gets half of it (2 bytes of 5) knows that
  // more should come. Stall leaves it waiting, CutOff ends the connection.
  const std::string_view half = std::string_view(page.body).substr(0, page.body.size() / 2);
  {
    // Noted before anything is sent, so a client that has its answer finds its request in
    // requests().
    const std::lock_guard lock(mutex_);
    requests_.push_back(request);
    asked_.notify_all();
  }
  switch (fault) {
    case Fault::None:
    case Fault::ServerError:
      Send(socket, head + page.body);
      return true;
    case Fault::Silent:
      return true;  // waits for the next request
    case Fault::Stall:
      Send(socket, head + std::string(half));
      return true;
    case Fault::CutOff:
      Send(socket, head + std::string(half));
      return false;
    case Fault::HangUp:
      return false;
    case Fault::Garbage:
      Send(socket, "\x16\x03\x01 <html>sign in to the train's network</html>");
      return false;
    case Fault::Twice:
      // The second answer belongs to no request and lies in the connection when the client sends
      // its next one.
      Send(socket, head + page.body + head + page.body);
      return true;
  }
  return false;
}

FaultServer::Page FaultServer::Next(const std::string& path) {
  const std::lock_guard lock(mutex_);
  const auto found = pages_.find(path);
  if (found == pages_.end()) return {};
  const Page page = found->second;
  // The last fault stays for good: {HangUp, None} hangs up once and then answers properly each
  // time. The copy above still has the fault that this request gets.
  if (found->second.faults.size() > 1) found->second.faults.erase(found->second.faults.begin());
  return page;
}
