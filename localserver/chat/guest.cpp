#include "localserver/chat/guest.h"

#include <algorithm>

namespace localserver {

using protocol::Frame;

void Guest::Receive() {
  socket_.async_read_some(asio::buffer(piece_),
                          [this, keep = shared_from_this()](asio::error_code error, std::size_t n) {
                            if (error) return Gone();
                            received_.Room().Write(std::span(piece_).first(n));
                            TakeFrames() ? Receive() : Gone();
                          });
}

bool Guest::TakeFrames() {
  while (const auto frame = received_.Next()) {
    if (!last_ && !onFrame(*this, *frame)) return false;
  }
  // No client builds longer ones.
  const bool fits = received_.Room().size() <= protocol::PACKAGMAXSIZE;
  return fits && !received_.tooLong() && !received_.broken();
}

// Who does not read what he is sent has to go, or it would fill the memory; two hundred may be in.
void Guest::Send(const Frame& frame) {
  const std::size_t mostWaiting = isOwn ? 4 << 20 : 256 << 10;
  base::Bytes bytes;
  if (!BuildFrame(bytes, frame) || last_) return;
  waiting_ += bytes.view();
  waiting_.size() > mostWaiting ? Gone() : SendNext();
}

void Guest::SendNext() {
  if (!sending_.empty() || held_) return;
  if (waiting_.empty()) return last_ ? HangUpPolitely() : void();
  const std::size_t size = split_ ? std::min(split_, waiting_.size()) : waiting_.size();
  sending_ = waiting_.substr(0, size);
  waiting_.erase(0, size);
  asio::async_write(socket_, asio::buffer(sending_),
                    [this, keep = shared_from_this()](asio::error_code error, std::size_t) {
                      sending_.clear();
                      if (!error) SendNext();  // a broken connection is noticed by reading
                    });
}

void Guest::Hold(bool on) {
  held_ = on;
  SendNext();
}

void Guest::Close() {
  asio::error_code ignored;
  socket_.shutdown(asio::ip::tcp::socket::shutdown_both, ignored);
  socket_.close(ignored);
}

void Guest::CloseWhenSent() {
  last_ = true;
  SendNext();
}

// He reads to the end, and then hangs up too: a connection that is simply closed may lose its last
// words.
void Guest::HangUpPolitely() {
  asio::error_code ignored;
  socket_.shutdown(asio::ip::tcp::socket::shutdown_send, ignored);
}

void Guest::Gone() {
  if (onGone) onGone(*this);
}

}  // namespace localserver
