#include "localserver/door/listener.h"

#include <cstdlib>
#include <filesystem>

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
  port_ = acceptor_.local_endpoint().port();
  Accept();
}

void Listener::Close() { acceptor_.close(); }

// There may be no handles left for a moment.
void Listener::Accept() {
  static constexpr std::chrono::milliseconds kPause(100);
  acceptor_.async_accept([this](asio::error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted || !acceptor_.is_open()) return;
    if (error) {
      pause_.expires_after(kPause);
      return pause_.async_wait([this](asio::error_code) {
        if (acceptor_.is_open()) Accept();
      });
    }
    Accept();
    socket.set_option(tcp::no_delay(true), error);  // else answers wait 40 ms for what came before
    welcome_(std::move(socket));
  });
}

// Then the other end is one of this program's own handles.
bool IsOwnProgram(const tcp::socket& socket) {
  asio::error_code error;
  const tcp::endpoint there = socket.remote_endpoint(error), here = socket.local_endpoint(error);
  if (error) return false;
  const auto is = [](const tcp::endpoint& place, int handle, auto nameOf) {
    tcp::endpoint name;
    socklen_t size = name.capacity();
    return nameOf(handle, name.data(), &size) == 0 && name == place;
  };
  for (std::filesystem::directory_iterator entry("/proc/self/fd", error), end;
       !error && entry != end; entry.increment(error)) {
    const int handle = std::atoi(entry->path().filename().c_str());
    if (is(there, handle, getsockname) && is(here, handle, getpeername)) return true;
  }
  return false;
}

void RunGuarded(asio::io_context& context, const char* who) {
  const auto open = asio::make_work_guard(context);  // also while nobody is in
  while (!context.stopped()) base::Guarded(who, [&] { context.run(); });
}

}  // namespace localserver
