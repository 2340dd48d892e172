/*
 * Gathers stamped lines in one buffer and writes them to a TCP socket, which the first line opens;
 * after a close or an error it stays ended and only `reader` gets lines.
 */
#include "core/debug/trace_debug.h"

namespace core {

TraceDebug::TraceDebug(base::Time& time, std::string host, int port)
    : time_(time),
      host_(std::move(host)),
      port_(port),
      socket_(time),
      state_(host_.empty() ? kEnded : kNew) {
  socket_.onConnected = {this, [this] {
                           state_ = kConnected;
                           Send();
                         }};
  socket_.onClosed = {this, &TraceDebug::End};
  socket_.onError = {this, [this](const std::string&) { End(); }};
}

void TraceDebug::Print(const std::string& line) {
  if (reader) reader(line);
  if (state_ == kEnded) return;
  // An empty line leaves just the stamp and one space.
  pending_ += std::to_string(time_.clock.epochMs()) + " " + (line.empty() ? "" : line + " ") + "\n";
  if (state_ == kConnected) return Send();
  if (state_ == kConnecting) return;
  // Set before `Connect`, so that an error reported inside that call would leave `kEnded`
  // standing.
  state_ = kConnecting;
  socket_.Connect(host_, port_);
}

void TraceDebug::Send() {
  const auto* bytes = reinterpret_cast<const std::uint8_t*>(pending_.data());
  socket_.Write({bytes, pending_.size()});
  socket_.Flush();
  pending_.clear();
}

// For the rest of the run.
void TraceDebug::End() {
  state_ = kEnded;
  pending_ = {};
  socket_.Close();
}

}  // namespace core
