// listener.h
// A port of this device at which others knock: the game server's and its chat's. It belongs to the
// thread of its context.
#pragma once

#include <dirent.h>

#include <asio.hpp>
#include <functional>
#include <memory>
#include <set>
#include <vector>

namespace localserver {

class Listener {
 public:
  // `isOwn`: it is the very program that runs the server. The system says so: nobody can pretend
  // it.
  using Welcome = std::function<void(asio::ip::tcp::socket, bool isOwn)>;

  // `port`: 0 takes any free one. Throws when there is none.
  Listener(asio::io_context& context, int port, Welcome welcome);

  int port() const { return port_; }
  void Close();  // until it is opened again, at the same port
  void Open();

 private:
  void Accept();
  bool LetIn(std::vector<asio::ip::tcp::socket>& callers);
  std::set<asio::ip::tcp::endpoint> OwnCallers() const;

  asio::ip::tcp::acceptor acceptor_;
  asio::steady_timer pause_;
  const std::unique_ptr<DIR, int (*)(DIR*)> handles_{opendir("/proc/self/fd"), closedir};
  const Welcome welcome_;
  int port_;
};

// Runs the context until it is stopped. An error ends the call that it comes from, and no more.
void RunGuarded(asio::io_context& context, const char* who);

}  // namespace localserver
