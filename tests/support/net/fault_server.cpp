/*
 * Answers HTTP on the loopback address, with one thread that accepts connections and one more for
 * each connection. A connection's thread cuts whole requests out of the stream, looks up the page
 * and its next fault, records the request and then sends the answer as the fault demands. Pages,
 * requests, sockets and threads are shared under one mutex, which is not held while sending or
 * receiving. Connections stay open between requests unless a fault ends them, and their sockets
 * are closed only when the server is destroyed.
 */
#include "tests/support/net/fault_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace {

// Port and address go in network byte order. Loopback keeps the server out of reach of other
// devices.
sockaddr_in Here(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}

// Binds to port 0, for which the system picks a free one, and then asks which it was. Tests can so
// run side by side.
int Listen(int& port) {
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address = Here(0);
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  socklen_t size = sizeof address;
  if (bind(listener, plain, size) != 0 || listen(listener, 64) != 0 ||
      getsockname(listener, plain, &size) != 0) {
    throw std::runtime_error("no port for the test server");
  }
  port = ntohs(address.sin_port);
  return listener;
}

// One call may take only part of the text, so it goes on with the rest. A peer that has hung up
// ends it quietly: MSG_NOSIGNAL turns the signal into an error.
void Send(int socket, std::string_view text) {
  while (!text.empty()) {
    const ssize_t sent = send(socket, text.data(), text.size(), MSG_NOSIGNAL);
    if (sent <= 0) return;
    text.remove_prefix(sent);
  }
}

// The name is matched exactly as written here, 16 characters with its blank. Without it the
// message has no body.
std::size_t BodySize(const std::string& head) {
  const std::size_t at = head.find("Content-Length: ");
  return at == std::string::npos ? 0 : std::stoul(head.substr(at + 16));
}

// Takes the next whole message, head and body, out of what has come; false when the other side has
// hung up.
bool Receive(int socket, std::string& come, std::string& message) {
  while (true) {
    const std::size_t end = come.find("\r\n\r\n");
    if (end != std::string::npos) {
      // 60 bytes of head, the blank line's 4 and a body of 10 make 74. What lies beyond stays in
      // `come` for the next call, as two requests may arrive together.
      const std::size_t size = end + 4 + BodySize(come.substr(0, end));
      if (come.size() >= size) {
        message = come.substr(0, size);
        come.erase(0, size);
        return true;
      }
    }
    char piece[4096];
    const ssize_t count = recv(socket, piece, sizeof piece, 0);
    // A message that is cut short is dropped. This is also how a waiting thread ends when the
    // destructor shuts its socket down.
    if (count <= 0) return false;
    come.append(piece, count);
  }
}

FaultServer::Request Parse(const std::string& message) {
  const std::size_t from = message.find(' ') + 1;
  const std::string target = message.substr(from, message.find(' ', from) - from);
  // "/list?k=0.5" gives "/list" and "k=0.5". Without a question mark both positions are held at
  // the end, so the query is empty and `substr` does not throw.
  const std::size_t query = std::min(target.find('?'), target.size());
  return {target.substr(0, query), target.substr(std::min(query + 1, target.size())),
          message.substr(message.find("\r\n\r\n") + 4)};
}

// What another server on this device answers; "" when it does not.
std::string Ask(int port, const std::string& message) {
  const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const sockaddr_in address = Here(port);
  std::string come, answer;
  // A new connection for each request, which passes on unchanged. A failed connection or a broken
  // answer leaves "", which the caller turns into a 404.
  if (connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
    Send(socket, message);
    Receive(socket, come, answer);
  }
  close(socket);
  return answer;
}

// `status` may bring header lines of its own after the first; `Redirect` relies on this.
std::string Whole(std::string_view status, std::string_view body) {
  return "HTTP/1.1 " + std::string(status) + "\r\nContent-Length: " + std::to_string(body.size()) +
         "\r\n\r\n" + std::string(body);
}

// The head and half of the body.
std::string Half(const std::string& answer) {
  // The head still promises the full length, so the client can tell that something is missing: of
  // "[1,2]" it gets "[1". An empty body leaves nothing to cut.
  const std::size_t head = answer.find("\r\n\r\n") + 4;
  return answer.substr(0, head + (answer.size() - head) / 2);
}

}  // namespace

// The accepting thread is the last member, so all that it uses exists before it starts.
FaultServer::FaultServer() : listener_(Listen(port_)), accept_([this] { Accept(); }) {}

FaultServer::~FaultServer() {
  // Wakes the thread that waits in `accept`. Once it is joined, no socket or thread can be added
  // to the lists below.
  shutdown(listener_, SHUT_RDWR);
  accept_.join();
  {
    // Let go before the joins: the threads still need the mutex to finish their answers and would
    // otherwise wait forever.
    const std::lock_guard lock(mutex_);
    for (const int socket : sockets_) shutdown(socket, SHUT_RDWR);
  }
  for (std::thread& talk : talks_) talk.join();
  // Only after all threads have ended, as the system may give a closed number to another
  // connection at once.
  for (const int socket : sockets_) close(socket);
  close(listener_);
}

std::string FaultServer::Url(std::string_view path) const {
  return "http://127.0.0.1:" + std::to_string(port_) + std::string(path);
}

std::string FaultServer::DeadUrl() {
  int port = 0;
  // Takes a port and releases it at once, so a connection there finds no listener.
  close(Listen(port));
  return "http://127.0.0.1:" + std::to_string(port) + "/";
}

// Replaces the page with its remaining faults, so the new list starts from its beginning.
void FaultServer::Serve(const std::string& path, std::string body, std::vector<Fault> faults,
                        const std::string& status) {
  const std::lock_guard lock(mutex_);
  pages_[path] = {Whole(status, body), std::move(faults)};
}

void FaultServer::Redirect(const std::string& path, const std::string& address,
                           const std::string& status) {
  const std::lock_guard lock(mutex_);
  pages_[path] = {Whole(status + "\r\nLocation: " + address, "moved"), {}};
}

void FaultServer::Spoil(const std::string& path, std::vector<Fault> faults) {
  const std::lock_guard lock(mutex_);
  // Keeps the page's answer. For a path not served here it makes a page with an empty answer, so
  // the server behind is still asked and only its answer is spoiled.
  pages_[path].faults = std::move(faults);
}

std::vector<FaultServer::Request> FaultServer::requests() const {
  // Gives a copy, as other threads may add to the list at any time.
  const std::lock_guard lock(mutex_);
  return requests_;
}

bool FaultServer::WaitForRequests(std::size_t count) {
  std::unique_lock lock(mutex_);
  // Counts from the start of the server, not from this call, so requests that came before are
  // included.
  return asked_.wait_for(lock, std::chrono::seconds(20), [&] { return requests_.size() >= count; });
}

void FaultServer::Accept() {
  while (true) {
    const int socket = accept(listener_, nullptr, nullptr);
    if (socket < 0) return;
    // Socket and thread are entered under one lock; the new thread may run at once but waits for
    // it in `Next`.
    const std::lock_guard lock(mutex_);
    sockets_.push_back(socket);
    talks_.emplace_back([this, socket] { Talk(socket); });
  }
}

void FaultServer::Talk(int socket) {
  std::string come, message;
  while (Receive(socket, come, message) && Answer(socket, message)) {
  }
  // Shut down but not closed, since the number is still in `sockets_` for the destructor.
  shutdown(socket, SHUT_RDWR);
}

// False when the connection is to end.
bool FaultServer::Answer(int socket, const std::string& message) {
  const Request request = Parse(message);
  // Uses up one fault, even when the page is answered from elsewhere.
  const Page page = Next(request.path);
  const Fault fault = page.faults.empty() ? Fault::None : page.faults.front();
  std::string answer = page.answer;
  // The page served here comes first, then the server behind, then 404. Asking is done without the
  // lock, so a slow server does not hold up other connections.
  if (answer.empty() && behind_) answer = Ask(behind_, message);
  if (answer.empty()) answer = Whole("404 Not Found", "");
  {
    // Before anything is sent, so a test that has its answer also finds the request in the list.
    const std::lock_guard lock(mutex_);
    requests_.push_back(request);
    asked_.notify_all();
  }
  switch (fault) {
    case Fault::None:
      Send(socket, answer);
      return true;
    case Fault::ServerError:
      Send(socket, Whole("500 Internal Server Error", "sorry"));
      return true;
    case Fault::Stall:
      // The connection stays open after the half, so the client has to give up by itself.
      Send(socket, Half(answer));
      [[fallthrough]];
    case Fault::Silent:
      if (onSilence) onSilence();
      return true;  // and waits for the next request
    case Fault::CutOff:
      // Here the client sees the connection end before the promised length is reached.
      Send(socket, Half(answer));
      return false;
    case Fault::HangUp:
      return false;
    case Fault::Garbage:
      Send(socket, "\x16\x03\x01 <html>sign in to the train's network</html>");
      return false;
    case Fault::Twice:
      // The second copy stays in the connection, where a client that keeps it open may take it for
      // the answer to its next request.
      Send(socket, answer + answer);
      return true;
  }
  return false;
}

FaultServer::Page FaultServer::Next(const std::string& path) {
  const std::lock_guard lock(mutex_);
  const auto found = pages_.find(path);
  if (found == pages_.end()) return {};
  // Copied before the fault is removed, so the caller finds its own in front. The last one stays:
  // {CutOff, None} spoils one request and leaves all later ones whole. The count belongs to the
  // path, whichever connection asks.
  const Page page = found->second;
  std::vector<Fault>& faults = found->second.faults;
  if (faults.size() > 1) faults.erase(faults.begin());
  return page;
}
