#include "localserver/door/listener.h"

#include <cstdlib>

#include "base/events/guarded.h"

namespace localserver {

using asio::ip::tcp;

Listener::Listener(asio::io_context& context, int port, Welcome welcome)
    : acceptor_(context), pause_(context), welcome_(std::move(welcome)), port_(port) {
  Open();
}

void Listener::Open() {
  const tcp::endpoint place(asio::ip::address_v4::loopback(),
                            static_cast<asio::ip::port_type>(port_));
  acceptor_.open(place.protocol());
  acceptor_.set_option(tcp::acceptor::reuse_address(true));
  acceptor_.bind(place);
  acceptor_.listen();
  acceptor_.non_blocking(true);
  port_ = acceptor_.local_endpoint().port();
  Accept();
}

void Listener::Close() { acceptor_.close(); }

// A crowd comes in by and by, so that each of them has a moment to speak before others want his
// place. Nor may there be handles left for everybody.
void Listener::Accept() {
  static constexpr std::chrono::milliseconds kPause(10);
  acceptor_.async_accept([this](asio::error_code error, tcp::socket first) {
    if (error == asio::error::operation_aborted || !acceptor_.is_open()) return;
    std::vector<tcp::socket> callers;
    if (!error) callers.push_back(std::move(first));
    if (!error && LetIn(callers)) {
      Accept();
    } else {
      pause_.expires_after(kPause);
      pause_.async_wait([this](asio::error_code) {
        if (acceptor_.is_open()) Accept();
      });
    }
    const std::set<tcp::endpoint> own = OwnCallers();
    for (tcp::socket& caller : callers) {
      caller.set_option(tcp::no_delay(true), error);  // else answers wait 40 ms for the last one
      const tcp::endpoint there = caller.remote_endpoint(error);
      if (!error) welcome_(std::move(caller), own.contains(there));
    }
  });
}

// All who wait as well; false when there are too many.
bool Listener::LetIn(std::vector<tcp::socket>& callers) {
  constexpr std::size_t kMost = 100;
  asio::error_code error;
  while (callers.size() < kMost) {
    tcp::socket caller(acceptor_.get_executor());
    acceptor_.accept(caller, error);
    if (error) return true;
    callers.push_back(std::move(caller));
  }
  return false;
}

// From where this program's own handles have called here. The list of them stays open, since a
// crowd may have taken the last free one.
std::set<tcp::endpoint> Listener::OwnCallers() const {
  std::set<tcp::endpoint> callers;
  if (!handles_) return callers;
  const tcp::endpoint door = acceptor_.local_endpoint();
  rewinddir(handles_.get());
  while (const dirent* entry = readdir(handles_.get())) {
    const int handle = std::atoi(entry->d_name);
    tcp::endpoint here, there;
    socklen_t size = there.capacity();
    if (getpeername(handle, there.data(), &size) != 0 || there != door) continue;
    size = here.capacity();
    if (getsockname(handle, here.data(), &size) == 0) callers.insert(here);
  }
  return callers;
}

void RunGuarded(asio::io_context& context, const char* who) {
  const auto open = asio::make_work_guard(context);  // also while nobody is in
  while (!context.stopped()) base::Guarded(who, [&] { context.run(); });
}

}  // namespace localserver
