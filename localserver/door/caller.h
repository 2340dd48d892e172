// caller.h
// One connection to the game server: its requests are heard one after the other, each when the one
// before it has its answer. Private to `Door`, whose thread it belongs to.
#pragma once

#include <array>
#include <asio.hpp>
#include <functional>
#include <memory>
#include <string>

#include "localserver/door/request.h"

namespace localserver {

class Caller : public std::enable_shared_from_this<Caller> {
 public:
  Caller(asio::ip::tcp::socket socket, bool isOwn);

  const bool isOwn;             // the program that runs the server
  bool isPlayer = false;        // has signed in
  bool isSilent = false;        // waits for an answer that will not come
  bool isServed = false;        // his answer comes in a moment
  std::shared_ptr<void> visit;  // what he asks, until it is answered: it goes with him

  // With its head alone: the status by which it is refused; 0: what follows may come.
  std::function<int(const Request&)> onHead;
  std::function<void(Caller&, Request)> onRequest;
  std::function<void(Caller&)> onGone;

  void Start() { Listen(); }
  bool isHere() const { return socket_.is_open(); }
  std::size_t bytes() const { return bytes_; }  // that he sends, or does not read
  void Answer(Response response);
  void Close();  // tells nobody

 private:
  void Listen();
  void TakeHead(std::size_t size);
  void TakeBody();
  void End(Response::End end);
  void AwaitEnd();
  void Limit(std::chrono::seconds time);
  void Gone();
  template <class Call>
  auto WhileHere(Call call);

  asio::ip::tcp::socket socket_;
  asio::steady_timer limit_;
  std::string heard_, sending_;
  std::array<char, 4096> rest_;  // what nobody wants to know
  Request request_;
  std::size_t bytes_ = 0;
  bool isLast_ = false;  // of his requests
};

}  // namespace localserver
