// guest.h
// One connection to the chat. Private to `ChatServer`, whose thread it belongs to.
#pragma once

#include <array>
#include <asio.hpp>
#include <functional>
#include <memory>
#include <string>

#include "protocol/frames.h"

namespace localserver {

class Guest : public std::enable_shared_from_this<Guest> {
 public:
  Guest(asio::ip::tcp::socket socket, bool isOwn) : isOwn(isOwn), socket_(std::move(socket)) {}

  const bool isOwn;  // the program that runs the server
  std::string uid;   // empty until he has signed in, and once he is sent away

  // False when he has to go.
  std::function<bool(Guest&, const protocol::Frame&)> onFrame;
  std::function<void(Guest&)> onGone;

  void Start() { Receive(); }
  void Send(const protocol::Frame& frame);
  void Close();          // tells nobody
  void CloseWhenSent();  // and hears nothing more from him

  void SplitInto(std::size_t bytes) { split_ = bytes; }
  void Hold(bool on);

 private:
  void Receive();
  bool TakeFrames();
  void SendNext();
  void HangUpPolitely();
  void Gone();

  asio::ip::tcp::socket socket_;
  std::array<std::uint8_t, 16 << 10> piece_;
  protocol::FrameCutter received_;
  std::string waiting_, sending_;
  std::size_t split_ = 0;
  bool held_ = false, last_ = false;
};

}  // namespace localserver
