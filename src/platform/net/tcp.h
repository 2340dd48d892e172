// tcp.h
// One TCP connection that can be made again and again. What happens is told by the four events,
// never inside a call.
//
//   tcp.onConnected = {this, &Stream::SignIn};
//   tcp.Connect("chat.example", 7000);
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "base/events/callback.h"
#include "base/text/bytes.h"
#include "base/time/time.h"

namespace platform::net {

class TcpClient {
 public:
  static constexpr double kConnectMs = 10'000;  // then the attempt has failed

  explicit TcpClient(base::Time& time);
  ~TcpClient();

  base::Callback<> onConnected;
  base::Callback<> onData;    // something can be read
  base::Callback<> onClosed;  // by the other side, after its last data
  base::Callback<const std::string&> onError;

  // Silently drops a connection or attempt under way and ends in onConnected or onError.
  void Connect(std::string host, int port);
  // Tells nothing, and drops what was not sent or read.
  void Close();
  bool connected() const;

  // Gathers bytes, which `Flush` sends in one piece. False, and dropped, while not connected.
  bool Write(std::span<const std::uint8_t> bytes);
  void Flush();
  // Appends what has come in. While more than 1 MiB waits here, the other side has to wait too.
  void ReadAll(base::Bytes& into);

 private:
  class Link;  // one attempt and the connection it makes
  void Fail(const std::string& text);

  base::Time& time_;
  std::shared_ptr<Link> link_;
};

}  // namespace platform::net
