/*
 * Takes one HTTP connection through its requests: Listen reads a head, TakeHead has it judged,
 * TakeBody hands the whole request to onRequest, and Answer writes the response, after which End
 * listens again or lets the connection run out. One timer serves all stages. Failures and timeouts
 * end in Gone, which only reports; closing is left to whoever set onGone.
 */
#include "localserver/door/caller.h"

namespace localserver {

using namespace std::chrono_literals;

// Longer than clients keep a connection for their next request: who is hung up on while he asks
// does not know whether he was heard.
constexpr auto kLongestPause = 150s;
// kLongestAnswer is the time for sending an answer, not for finding it.
constexpr auto kLongestBody = 10s, kLongestAnswer = 60s, kLongestEnd = 1s;
constexpr std::size_t kLargestHead = 8 << 10;  // bytes

Caller::Caller(asio::ip::tcp::socket socket, bool isOwn)
    : isOwn(isOwn), socket_(std::move(socket)), limit_(socket_.get_executor()) {}

template <class Call>
auto Caller::WhileHere(Call call) {
  // `keep` holds the caller while an operation is pending. After Close the handler returns at
  // once, so onGone is not called for it.
  return [this, keep = shared_from_this(), call](asio::error_code error, std::size_t size) {
    if (!isHere()) return;
    error ? Gone() : call(size);
  };
}

void Caller::Limit(std::chrono::seconds time) {
  // A new time cancels the old wait, whose handler then gets an error and does nothing.
  limit_.expires_after(time);
  limit_.async_wait([this, keep = shared_from_this()](asio::error_code error) {
    if (!error) Gone();
  });
}

void Caller::Listen() {
  Limit(kLongestPause);
  // Completes without reading when heard_ already holds a whole head, left over from the request
  // before.
  asio::async_read_until(socket_, asio::dynamic_buffer(heard_, kLargestHead), "\r\n\r\n",
                         WhileHere([this](std::size_t size) { TakeHead(size); }));
}

void Caller::TakeHead(std::size_t size) {
  auto request = ReadHead(std::string_view(heard_).substr(0, size));
  heard_.erase(0, size);
  // A refusal is sent before the rest of the body is read; a head that cannot be read gets 400.
  const int refusal = request ? onHead(*request) : 400;
  if (refusal) return Answer({.status = refusal, .end = Response::End::HangUp});
  request_ = std::move(*request);
  bytes_ = request_.size;
  // Part of the body may have come with the head: of 100 bytes with 30 here, 70 are still to be
  // read.
  if (heard_.size() >= request_.size) return TakeBody();
  Limit(kLongestBody);
  asio::async_read(socket_, asio::dynamic_buffer(heard_),
                   asio::transfer_exactly(request_.size - heard_.size()),
                   WhileHere([this](std::size_t) { TakeBody(); }));
}

void Caller::TakeBody() {
  limit_.cancel();
  isLast_ = request_.isLast;
  // What follows the body belongs to the next request and goes back into heard_.
  std::string rest = heard_.substr(request_.size);
  heard_.resize(request_.size);
  request_.body = std::exchange(heard_, std::move(rest));
  onRequest(*this, std::move(request_));
}

void Caller::Answer(Response response) {
  using enum Response::End;
  if (!isHere()) return;
  if (isLast_ && response.end == Stay) response.end = HangUp;
  Limit(kLongestAnswer);
  isPlayer = isPlayer || response.isToPlayer;
  // The buffer must live until the write is done, hence a member.
  sending_ = response.Write();
  bytes_ = sending_.size();
  asio::async_write(socket_, asio::buffer(sending_),
                    WhileHere([this, end = response.end](std::size_t) {
                      sending_ = {};
                      bytes_ = 0;
                      End(end);
                    }));
}

void Caller::End(Response::End end) {
  if (end == Response::End::Stay) return Listen();
  // Silence waits without a limit until the client goes.
  if (end == Response::End::Silence) return limit_.cancel(), AwaitEnd();
  // He reads to the end, and then hangs up too: a connection that is simply closed may lose its
  // last words.
  asio::error_code ignored;
  socket_.shutdown(asio::ip::tcp::socket::shutdown_send, ignored);
  Limit(kLongestEnd);
  AwaitEnd();
}

// What he still says was refused.
void Caller::AwaitEnd() {
  socket_.async_read_some(asio::buffer(rest_), WhileHere([this](std::size_t) { AwaitEnd(); }));
}

void Caller::Close() {
  asio::error_code ignored;
  // Also lets go of the reference that the timer's handler holds.
  limit_.cancel();
  socket_.shutdown(asio::ip::tcp::socket::shutdown_both, ignored);
  socket_.close(ignored);
}

void Caller::Gone() {
  if (onGone) onGone(*this);
}

}  // namespace localserver
